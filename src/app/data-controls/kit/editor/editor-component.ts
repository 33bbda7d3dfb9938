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
import { ValidationErrorHandler } from '../../../shared/forms/validation-error-handler';
import { formatDate } from '../../../base/helpers/date-formats';
import type { DateValue } from '../../../base/helpers/date-helpers';
import { AttributesDirective } from '../attributes-directive';
import { InfoButtonComponent } from '../info-button-component';
import type { KitEvent } from '../kit-event';
import { ThrottledValue } from '../throttled-value';
import { findChosen } from './find-chosen';
import { editorKinds } from './editor-kinds';
import type { EditorPart } from './editor-part';
import { EditorSettings } from './editor-settings';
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

  /** What the editor shows: newer than the control while somebody types, and a date where the control holds its text. */
  private readonly currentEditorValue = signal<unknown>(null);
  /** Where values go. The control that a host sets takes its place only after what was typed has reached this one. */
  private bound: AbstractControl<unknown> = this.control();
  /** The control's value as this editor knows it. Any other is the host's. */
  private known: unknown;
  private isWriting = false;
  /** Counts what happens to the controls. */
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
  /** Why no value can be made of what stands in the editor. */
  private readonly problem = signal<string | null>(null);
  protected readonly isShownValid = computed(() => this.valid() && this.problem() === null);
  protected readonly message = computed(
    () => this.problem() || (this.valid() ? '' : this.handler.getMessage(this.errors())),
  );
  /** The control holds its old value then, and must not count as valid. */
  private readonly refusal: ValidatorFn = () => {
    const message = untracked(this.problem);
    return message === null ? null : { refused: { message } };
  };

  private readonly handler = inject(ValidationErrorHandler);
  private readonly place = viewChild.required('place', { read: ViewContainerRef });
  private part: ComponentRef<EditorPart> | undefined;
  /** Whoever leaves the editor may press "Save" next, and Enter sends a form. */
  protected readonly typed = new ThrottledValue<unknown>((value) => {
    this.handleDxValueChanged(value);
  });

  /** What every kind gets beside the settings that it names. */
  private readonly contract: Readonly<Record<string, () => unknown>> = {
    value: this.currentEditorValue,
    readOnly: this.vReadOnly,
    disabled: this.isDisabled,
    valid: this.isShownValid,
    message: this.message,
    messageId: () => this.messageId,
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
    // Enter sends the form that the editor stands in.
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

  /** Later the outputs are closed. */
  ngOnDestroy(): void {
    this.typed.flush();
  }

  /** Takes what an editor reports. */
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

  /** For whoever changes the control's validators without an event. */
  onChangeSyncValidation(): void {
    this.formChanges.update((count) => count + 1);
  }

  protected onLabelClick(): void {
    this.part?.instance.focus();
  }

  /** In place of whatever was typed and still waits. */
  private writeNow(value: unknown): void {
    this.typed.drop();
    this.currentEditorValue.set(value);
    this.handleDxValueChanged(value);
  }

  /** The host has set another value: it takes the place of whatever was being typed. */
  private take(value: unknown): void {
    this.typed.drop();
    this.known = value;
    this.currentEditorValue.set(value);
    this.forgetRefused();
  }

  /** Whatever the host sets takes the place of what was refused; its control tells the new state itself. */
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

  /** Writes what was typed at once, a text without blanks around it. */
  private finish(value: unknown): void {
    if (typeof value === 'string' && this.trimTextBox() && !this.mask()) this.writeNow(value.trim());
    else this.typed.flush();
  }

  private emitChangesOut(value: unknown): void {
    if (this.editorType() !== 'dx-file-uploader') this.dataFieldChange.emit(value);
    if (this.emitObject()) this.emitObjectChanged(value);
  }

  /** The items that a value stands for. */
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
    this.known = this; // no control holds that
    const onFormControlChanged = () => {
      if (!isBound) return;
      if (control.value !== this.known) this.take(control.value);
      // A host that sets its own validators has taken this one away.
      if (this.problem() !== null && !control.hasValidator(this.refusal)) {
        control.addValidators(this.refusal);
        control.updateValueAndValidity();
      }
      this.onChangeSyncValidation();
    };
    onFormControlChanged();
    const subscriptions = [control, validated].map((one) => one?.events.subscribe(onFormControlChanged));
    // What a host changes without events shows, too.
    if (control instanceof FormControl) {
      control.registerOnChange(() => {
        if (isBound && !this.isWriting) this.forgetRefused();
        onFormControlChanged();
      });
      control.registerOnDisabledChange(onFormControlChanged);
    }
    return () => {
      this.typed.flush(); // still for this control
      isBound = false;
      for (const subscription of subscriptions) subscription?.unsubscribe();
      this.forgetRefused();
    };
  }

  /** Puts an editor into the frame. It takes each setting that it has an input for, and tells what the frame or the host answers. */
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
