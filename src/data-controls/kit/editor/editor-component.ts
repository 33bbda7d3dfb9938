import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  type ComponentRef,
  computed,
  effect,
  inject,
  inputBinding,
  isSignal,
  type OnDestroy,
  output,
  outputBinding,
  reflectComponentType,
  signal,
  type Type,
  untracked,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { type AbstractControl, FormControl, type ValidatorFn } from '@angular/forms';
import { formatDate } from '../../../app/base/helpers/date-formats';
import type { DateValue } from '../../../app/base/helpers/date-helpers';
import { ValidationErrorHandler } from '../../../app/shared/forms/validation-error-handler';
import { AttributesDirective } from '../attributes-directive';
import { InfoButtonComponent } from '../info-button-component';
import type { KitEvent } from '../kit-event';
import { ThrottledValue } from '../throttled-value';
import { editorKinds } from './editor-kinds';
import type { EditorPart } from './editor-part';
import { EditorSettings } from './editor-settings';
import { findChosen } from './find-chosen';
import { isSameValue } from './is-same-value';

let editors = 0;

/** A form control with its label, its error and one of nineteen kinds of editor. What is typed reaches the control once a second. */
@Component({
  selector: 'kpt-editor',
  imports: [AttributesDirective, InfoButtonComponent, NgTemplateOutlet],
  templateUrl: './editor-component.html',
  host: { '(focusout)': 'typed.flush()', '(keydown.enter)': 'typed.flush()' },
})
export class EditorComponent extends EditorSettings implements OnDestroy {
  readonly valueChanged = output<unknown>();
  readonly dataFieldChange = output<unknown>();
  readonly emitObjectChange = output<unknown>();
  readonly focusedIn = output<KitEvent>();
  readonly focusedOut = output<unknown>();
  readonly selectionChanged = output<KitEvent>();
  readonly itemDeleting = output<KitEvent>();
  readonly itemDeleted = output<KitEvent>();
  readonly emitObjectReordered = output<KitEvent>();
  readonly emitItemReordered = output<readonly unknown[]>();
  readonly emitOpened = output<KitEvent>();
  readonly emitClosed = output<KitEvent>();
  readonly enterKeyChange = output<KitEvent>();
  readonly keyPressEvent = output<KitEvent>();
  readonly contentReadyEvent = output<KitEvent>();
  readonly initialized = output<KitEvent>();
  readonly customItemCreated = output<KitEvent>();

  protected readonly messageId = `editor-${String(++editors)}-message`;
  protected readonly isCheckBox = computed(() => this.editorType() === 'dx-check-box');

  /** What the editor shows. While somebody types, it is newer than the control's value. */
  private readonly currentEditorValue = signal<unknown>(null);
  /** The control to write to. When the host sets another one, what was typed is first written to the old one. */
  private bound: AbstractControl<unknown> = this.control();
  /** The control's value as last written or read here: any other value was set by the host. */
  private known: unknown;
  private isWriting = false;
  /** Goes up with each event of the controls, so that the signals below are computed again. */
  private readonly formChanges = signal(0);
  private readonly isDisabled = computed(() => {
    this.formChanges();
    return this.forceDisabled() || this.control().disabled;
  });
  private readonly errors = computed(
    () => {
      this.formChanges();
      return this.control().errors ?? this.validatedControl()?.errors;
    },
    { equal: () => false },
  );
  private readonly isValid = computed(() => {
    this.formChanges();
    const control = this.control();
    const isWrong = control.invalid || this.validatedControl()?.invalid;
    const isUntried = this.editorType() === 'dx-file-uploader' ? control.pristine : control.untouched;
    return !isWrong || (!this.checkValidOnInit() && isUntried) || this.isDisabled();
  });
  /** Why the editor's content isn't valid. */
  private readonly problem = signal<string | null>(null);
  protected readonly isShownValid = computed(() => this.valid() && this.problem() === null);
  protected readonly message = computed(
    () => this.problem() || (this.valid() ? '' : this.handler.getMessage(this.errors())),
  );
  /** Makes the control invalid while `problem` is set: it still holds the old value then. */
  private readonly refusal: ValidatorFn = () => {
    const message = untracked(this.problem);
    return message === null ? null : { refused: { message } };
  };

  private readonly handler = inject(ValidationErrorHandler);
  private readonly place = viewChild.required('place', { read: ViewContainerRef });
  private part: ComponentRef<EditorPart> | undefined;
  /** Writes what is typed to the control once a second, and at once when the editor is left or Enter is pressed. */
  protected readonly typed = new ThrottledValue<unknown>((value) => {
    this.handleDxValueChanged(value);
  });

  /** Inputs that this component sets on every kind of editor that has them. */
  private readonly contract: Readonly<Record<string, () => unknown>> = {
    value: this.currentEditorValue,
    readOnly: this.vReadOnly,
    disabled: this.isDisabled,
    valid: this.isShownValid,
    message: this.message,
    messageId: () => this.messageId,
    outOfRangeMessage: () => (this.errors()?.['dateMinToday'] as { message?: string } | undefined)?.message,
  };
  private readonly answers: Readonly<Record<string, (event: never) => void>> = {
    changed: ({ value }: KitEvent) => {
      this.bound.markAsTouched();
      this.dxValueChanged(value);
    },
    chosen: ({ value }: KitEvent) => {
      this.bound.markAsTouched();
      this.writeNow(value);
    },
    refused: (problem: string | null) => {
      this.refuse(problem);
    },
    focusIn: (event: KitEvent) => {
      this.onFocusInt(event);
    },
    focusedOut: () => {
      this.typed.flush();
      this.focusedOut.emit(this.bound.value);
    },
    textLeft: () => {
      this.textBoxFocusOut();
    },
    // Written at once, since Enter also submits the form around the editor.
    enterKeyChange: (event: KitEvent) => {
      this.finish(this.currentEditorValue());
      this.enterKeyChange.emit(event);
    },
  };

  constructor() {
    super();
    effect((onCleanup) => {
      const [control, validated] = [this.control(), this.validatedControl()];
      untracked(() => {
        onCleanup(this.initializeControlSubscriptions(control, validated));
      });
    });
    effect(() => {
      const [kind, place] = [editorKinds[this.editorType() ?? ''], this.place()];
      untracked(() => {
        this.draw(kind, place);
      });
    });
    let wasValid = true;
    effect(() => {
      const isValid = this.isValid();
      if (isValid !== wasValid) this.valid.set(isValid);
      wasValid = isValid;
    });
    effect(() => {
      if (Array.isArray(this.dataSource()) && this.emitOnInit()) {
        untracked(() => {
          this.emitChangesOut(this.control().value);
        });
      }
    });
    afterNextRender(() => {
      if (this.focusOnInit()) this.onLabelClick();
    });
  }

  /** Writes what was typed while the outputs still work. */
  ngOnDestroy(): void {
    this.typed.flush();
  }

  dxValueChanged(value: unknown): void {
    const next = value || this.defaultValue() || value;
    if (this.editorType() === 'dx-file-uploader' && next) this.dataFieldChange.emit(next);
    this.currentEditorValue.set(next);
    const format = this.editorType() === 'dx-date-box' && next ? this.dateOutputFormat() : undefined;
    this.typed.next(format ? formatDate(next as DateValue, format) : next);
  }

  /** Writes a value into the control. */
  handleDxValueChanged(value: unknown, emitEvent = true): void {
    const control = this.bound;
    if (isSameValue(value, control.value)) return;
    const next = value ?? null;
    control.markAsDirty();
    this.known = next;
    this.isWriting = true;
    control.setValue(next, { emitEvent });
    this.isWriting = false;
    this.valueChanged.emit(next);
    this.emitChangesOut(next);
  }

  /** Hosts call this after they have changed the control's validators. */
  onChangeSyncValidation(): void {
    this.formChanges.update((count) => count + 1);
  }

  protected onLabelClick(): void {
    this.part?.instance.focus();
  }

  /** Writes a value at once; what was typed before and still waits is dropped. */
  private writeNow(value: unknown): void {
    this.typed.drop();
    this.currentEditorValue.set(value);
    this.handleDxValueChanged(value);
  }

  /** Shows a value that the host has set, in place of what was being typed. */
  private take(value: unknown): void {
    this.typed.drop();
    this.known = value;
    this.currentEditorValue.set(value);
    this.forgetRefused();
  }

  /** Ends `problem` because the host has set a value. No event: the control sends its own. */
  private forgetRefused(): void {
    if (this.problem() === null) return;
    this.refuse(null, { emitEvent: false });
    this.part?.instance.forgetRefused();
  }

  private refuse(problem: string | null, options?: { emitEvent: boolean }): void {
    if (problem === this.problem()) return;
    this.problem.set(problem);
    if (problem === null) this.bound.removeValidators(this.refusal);
    else this.bound.addValidators(this.refusal);
    this.bound.updateValueAndValidity(options);
  }

  private onFocusInt(event: KitEvent): void {
    this.focusedIn.emit(event);
    this.bound.markAsTouched();
  }

  private textBoxFocusOut(): void {
    this.finish(this.currentEditorValue() ?? '');
    this.focusedOut.emit(this.bound.value);
  }

  /** Writes what was typed at once, and trims text. */
  private finish(value: unknown): void {
    if (typeof value === 'string' && this.trimTextBox() && !this.mask()) this.writeNow(value.trim());
    else this.typed.flush();
  }

  private emitChangesOut(value: unknown): void {
    if (this.editorType() !== 'dx-file-uploader') this.dataFieldChange.emit(value);
    if (this.emitObject()) this.emitObjectChanged(value);
  }

  /** Tells the host which items of its list the value stands for. */
  private emitObjectChanged(value: unknown): void {
    const chosen = findChosen(value, this.dataSource(), this.valueExpr());
    if (chosen !== undefined) this.emitObjectChange.emit(chosen);
  }

  private initializeControlSubscriptions(
    control: AbstractControl<unknown> | null | undefined,
    validated: AbstractControl<unknown> | undefined,
  ): () => void {
    if (!control) {
      throw new Error(
        `Control not defined. Maybe you have a typo in your template: ${this.label()},${this.editorType() ?? ''}`,
      );
    }
    const kind = this.editorType();
    if (kind === 'dx-text-box' && control.value === null) control.setValue('', { emitEvent: false });
    if (kind === 'dx-date-box' && !control.value) control.setValue(undefined, { emitEvent: false });
    let isBound = true;
    this.bound = control;
    this.known = this; // a value that no control holds: the first one read counts as new
    const onFormControlChanged = () => {
      if (!isBound) return;
      if (control.value !== this.known) this.take(control.value);
      // Puts the validator back if the host has replaced all validators.
      if (this.problem() !== null && !control.hasValidator(this.refusal)) {
        control.addValidators(this.refusal);
        control.updateValueAndValidity();
      }
      this.onChangeSyncValidation();
    };
    onFormControlChanged();
    const subscriptions = [control, validated].map((one) => one?.events.subscribe(onFormControlChanged));
    // These also run when the host changes the control with `emitEvent: false`.
    if (control instanceof FormControl) {
      control.registerOnChange(() => {
        if (isBound && !this.isWriting) this.forgetRefused();
        onFormControlChanged();
      });
      control.registerOnDisabledChange(onFormControlChanged);
    }
    return () => {
      this.typed.flush(); // written to the old control
      isBound = false;
      for (const subscription of subscriptions) subscription?.unsubscribe();
      this.forgetRefused();
    };
  }

  /**
   * Creates the editor of one kind. Its inputs are bound to `contract` or to the settings of the same name, its outputs
   * to `answers` or to the outputs of the same name.
   */
  private draw(kind: Type<EditorPart> | undefined, place: ViewContainerRef): void {
    place.clear();
    this.refuse(null);
    this.part = undefined;
    if (!kind) return;
    const { inputs, outputs } = reflectComponentType(kind) ?? { inputs: [], outputs: [] };
    const own = this as unknown as Readonly<Record<string, unknown>>;
    this.part = place.createComponent(kind, {
      bindings: [
        ...inputs.map(({ templateName: name }) => {
          const source = this.contract[name] ?? own[name];
          if (!isSignal(source) && typeof source !== 'function') throw new Error(`kpt-editor has no setting "${name}"`);
          return inputBinding(name, source as () => unknown);
        }),
        ...outputs.map(({ templateName: name }) =>
          outputBinding(name, (event: never) => {
            const answer = this.answers[name];
            if (answer) answer(event);
            else (own[name] as { emit: (event: unknown) => void }).emit(event);
          }),
        ),
      ],
    });
    this.initialized.emit({ element: this.part.location.nativeElement as HTMLElement, component: this.part.instance });
  }
}
