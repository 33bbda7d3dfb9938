import { Component, computed, effect, ElementRef, inject, input, output, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type ControlValueAccessor, FormControl, NG_VALUE_ACCESSOR, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { ListOption } from '../../base/helpers/list-option';
import { wait } from '../../base/helpers/wait';
import { FieldComponent } from './field-component';
import { OptionPicker } from './option-picker';

type Mode = 'select' | 'text';

const delayTimeInMs = 1000;
const paddingInPx = 250;
const durationMs = 200;

/** A text that is typed, or taken from a list of ready answers. */
@Component({
  selector: 'kpt-selectable-text-editor',
  imports: [IonButton, IonIcon, IonInput, ReactiveFormsModule, TranslatePipe],
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: SelectableTextEditorComponent, multi: true }],
  template: `
    <ion-input
      [formControl]="control"
      [placeholder]="placeholder() | translate"
      [inputmode]="mode() === 'select' ? 'none' : 'text'"
      (click)="showPicker(mode(), true)"
      (keyup.enter)="keyUpEntered.emit()"
    >
      <ion-button
        slot="end"
        fill="clear"
        [attr.aria-label]="'app.ENTER_TEXT' | translate"
        [disabled]="isDisabled()"
        (click)="showPicker('text'); $event.stopPropagation()"
      >
        <ion-icon slot="icon-only" src="assets/icons/keyboard.svg" aria-hidden="true" />
      </ion-button>
      <ion-button
        slot="end"
        fill="clear"
        [attr.aria-label]="'app.SELECT_ONE' | translate"
        [disabled]="isDisabled()"
        (click)="showPicker('select'); $event.stopPropagation()"
      >
        <ion-icon slot="icon-only" src="assets/icons/dropdown.svg" aria-hidden="true" />
      </ion-button>
    </ion-input>
  `,
})
export class SelectableTextEditorComponent implements ControlValueAccessor {
  readonly placeholder = input('');
  readonly disabled = input(false);
  readonly dataSource = input<readonly ListOption[]>([new ListOption(0, 'None')]);
  /** What scrolls on the page, to bring the field into view above the keyboard. */
  readonly content = input<Pick<HTMLIonContentElement, 'scrollByPoint'>>();
  readonly keyUpEntered = output();

  /** Tapping the field opens the list until the person asks to type. */
  protected readonly mode = signal<Mode>('select');
  protected readonly control = new FormControl<string | null>('');
  protected readonly isDisabled = computed(() => this.disabled() || this.isFormDisabled());
  private readonly isFormDisabled = signal(false);
  private readonly textInput = viewChild.required<IonInput, ElementRef<HTMLIonInputElement>>(IonInput, {
    read: ElementRef,
  });
  private readonly field = inject(FieldComponent, { optional: true });
  private readonly picker = inject(OptionPicker);
  private readonly platform = inject(Platform);
  private reportChange: (value: string | null) => void = () => undefined;
  private reportTouch: () => void = () => undefined;

  constructor() {
    this.control.valueChanges.pipe(takeUntilDestroyed()).subscribe((text) => {
      this.reportChange(text);
      this.reportTouch();
    });
    effect(() => {
      this.control[this.isDisabled() ? 'disable' : 'enable']({ emitEvent: false });
    });
  }

  writeValue(text: string | null): void {
    this.control.setValue(text);
  }

  registerOnChange(report: (value: string | null) => void): void {
    this.reportChange = report;
  }

  registerOnTouched(report: () => void): void {
    this.reportTouch = report;
  }

  setDisabledState(isDisabled: boolean): void {
    this.isFormDisabled.set(isDisabled);
  }

  async showPicker(mode: Mode, fromInput = false): Promise<void> {
    if (this.isDisabled()) return;
    this.mode.set(mode);
    if (mode === 'select') await this.pick();
    else if (!fromInput) await this.setFocus();
  }

  async setFocus(): Promise<void> {
    const field = this.textInput().nativeElement;
    await field.setFocus();
    const content = this.content();
    if (!content || this.platform.is('android')) return;
    await wait(delayTimeInMs); // until the keyboard is up
    await content.scrollByPoint(0, field.getBoundingClientRect().top - paddingInPx, durationMs);
  }

  private async pick(): Promise<void> {
    const { role, values } = await this.picker.pickOptions({
      heading: this.field?.label() ?? this.placeholder(),
      options: this.dataSource(),
      selected: [this.control.value],
      multiple: false,
      filter: false,
      extraButtons: [{ text: 'app.ENTER_TEXT', role: 'text' }],
    });
    if (role === 'text') await this.showPicker('text');
    const chosen = role === 'set' && this.dataSource().find((option) => option.value === values[0]);
    if (chosen) this.control.setValue(chosen.text);
  }
}
