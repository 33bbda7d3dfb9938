import {
  afterNextRender,
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  contentChild,
  ElementRef,
  inject,
  InjectionToken,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type AbstractControl, NgControl } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY, switchMap } from 'rxjs';
import { isMissing } from '../forms/control-validators';
import { FormValidatorDirective } from '../forms/form-validator-directive';
import { isNotChosen } from '../forms/required-option-when-validator';

let fields = 0;

/** Whether empty fields show from the start that they must be filled in, not only after they were left. */
export const TellsAtOnce = new InjectionToken('TellsAtOnce', { factory: () => false });

/** The label is a text or its key. */
@Component({
  selector: 'kpt-field',
  imports: [TranslatePipe],
  host: {
    class: 'field',
    '[class.wrong]': 'error() || refused()',
    '[class.early]': 'isWaiting() && !refused()',
  },
  template: `
    <label [id]="id" [attr.for]="target()?.id">{{ label() | translate }}{{ required() ? ' *' : '' }}</label>
    <ng-content />
    <p class="error" role="status" [id]="id + '-error'">{{ error() | translate }}</p>
  `,
})
export class FieldComponent {
  readonly label = input.required<string>();
  readonly required = input(false, { transform: booleanAttribute });
  /** Whether the practice refuses the value: marks the field and moves the focus back to it. */
  readonly refused = input(false, { transform: booleanAttribute });
  /** The control whose error is shown; by default the first one inside. */
  readonly control = input<AbstractControl<unknown>>();

  protected readonly id = `field-${String(++fields)}`;
  protected readonly target = signal<HTMLElement | undefined>(undefined);
  private readonly form = inject(FormValidatorDirective, { optional: true });
  private readonly tellsAtOnce = inject(TellsAtOnce);
  private readonly inside = contentChild(NgControl);
  private readonly checked = computed<AbstractControl<unknown> | null | undefined>(
    () => this.control() ?? this.inside()?.control,
  );
  private readonly change = toSignal(toObservable(this.checked).pipe(switchMap((control) => control?.events ?? EMPTY)));
  /** Whether the field is empty, and nobody has left it yet. */
  protected readonly isWaiting = computed(() => {
    this.change();
    const control = this.checked();
    // Only a list has an entry that stands for "none".
    const isEmpty = this.target()?.matches('input, textarea') ? isMissing : isNotChosen;
    return !!control?.untouched && isEmpty(control.value);
  });
  /** The control's present error; mostly none until an empty field is left. */
  private readonly problem = computed(() => {
    this.change();
    if (this.isWaiting() && !this.tellsAtOnce) return '';
    return (this.checked()?.getError('errorMessage') as string | null | undefined) ?? '';
  });
  /** The error to show. While the form is busy it can disappear, but no new one appears. */
  protected readonly error = linkedSignal<{ problem: string; isBusy: boolean | undefined }, string>({
    source: () => ({ problem: this.problem(), isBusy: this.form?.isBusy() }),
    computation: ({ problem, isBusy }, previous) => (isBusy && problem !== previous?.value ? '' : problem),
  });

  constructor() {
    const field = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterNextRender(() => void this.tieLabel(field));
    afterRenderEffect(() => {
      if (this.refused()) this.focus();
    });
  }

  /** Selects a typed text, too: the next one replaces it. */
  focus(): void {
    const target = this.target();
    target?.focus();
    if (target instanceof HTMLInputElement) target.select();
  }

  private async tieLabel(field: HTMLElement): Promise<void> {
    const part = field.querySelector<HTMLElement>('ion-input, ion-textarea, button');
    const target = part && 'getInputElement' in part ? await (part as HTMLIonInputElement).getInputElement() : part;
    if (!target) return;
    target.id ||= `${this.id}-target`;
    // For screen readers, a button's name includes its own text, the chosen value.
    target.setAttribute('aria-labelledby', target.tagName === 'BUTTON' ? `${this.id} ${target.id}` : this.id);
    target.setAttribute('aria-describedby', `${this.id}-error`);
    this.target.set(target);
  }
}
