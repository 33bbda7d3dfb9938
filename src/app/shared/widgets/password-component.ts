import { Component, DestroyRef, ElementRef, inject, input, model } from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe } from '@ngx-translate/core';
import { ControlDirective } from './control-directive';
import { ValueWidget } from './value-widget';

/** A password, with an eye that shows what was typed. The eye leaves the keyboard open. */
@Component({
  selector: 'kpt-password',
  imports: [IonButton, IonIcon, IonInput, TranslatePipe],
  hostDirectives: [{ directive: ControlDirective, inputs: ['formControl: control'] }],
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: PasswordComponent, multi: true }],
  template: `
    <ion-input
      [type]="showPassword() ? 'text' : 'password'"
      [autocomplete]="autocomplete()"
      [enterkeyhint]="enterkeyhint()"
      [clearOnEdit]="false"
      [placeholder]="placeholder() | translate"
      [disabled]="isDisabled()"
      [value]="value()"
      (ionInput)="change($event.detail.value ?? '')"
      (ionBlur)="reportTouch()"
    >
      <ion-button
        slot="end"
        fill="clear"
        [attr.aria-label]="(showPassword() ? 'app.HIDE_PASSWORD' : 'app.SHOW_PASSWORD') | translate"
        (pointerdown)="$event.preventDefault()"
        (click)="showPassword.set(!showPassword())"
      >
        <ion-icon
          slot="icon-only"
          aria-hidden="true"
          [src]="showPassword() ? 'assets/icons/eye-off-outline.svg' : 'assets/icons/eye-outline.svg'"
        />
      </ion-button>
    </ion-input>
  `,
})
export class PasswordComponent extends ValueWidget<string> {
  readonly showPassword = model(false);
  /** Whether a password manager fills in the stored password or proposes a new one. */
  readonly autocomplete = input<'current-password' | 'new-password'>('new-password');
  readonly enterkeyhint = input<'go' | 'next'>('go');

  constructor() {
    super();
    // Ionic remembers the last tapped button, and with it the page around that: the password mustn't stay there.
    const field = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    inject(DestroyRef).onDestroy(() => {
      field.remove();
    });
  }
}
