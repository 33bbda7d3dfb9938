/*
 * Shows the form in which a guest types a name, next to the device buttons. Submitting trims the
 * name, checks it again and emits it through `join`; what follows is up to the parent. The page's
 * lock disables the submit button, shows a spinner on it and locks the device buttons.
 */
import { Component, inject, output } from '@angular/core';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonInput } from '@ionic/angular/ion-input';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { FormValidatorDirective } from '../../../../shared/forms/form-validator-directive';
import { isInvalid } from '../../../../shared/forms/is-invalid';
import { textControl } from '../../../../shared/forms/text-control';
import { FieldComponent } from '../../../../shared/widgets/field-component';
import { DeviceButtonsComponent } from '../controls/device-buttons-component';
import { MeetingPageLock } from '../controls/meeting-page-lock';

/** In characters: the provider is shown no more. */
const longestName = 21;

/** Lets a guest enter a name and ask to be let in. */
@Component({
  selector: 'kpt-guest-footer',
  imports: [
    DeviceButtonsComponent,
    FieldComponent,
    FormValidatorDirective,
    IonButton,
    IonFooter,
    IonInput,
    IonSpinner,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  template: `
    <ion-footer>
      <form kptFormValidator autocomplete="off" [formGroup]="guestForm" (ngSubmit)="askToJoin()">
        <kpt-field label="telehealth.guest.ENTER_NAME" required>
          <ion-input
            autocomplete="name"
            enterkeyhint="go"
            [formControl]="guestNameControl"
            [placeholder]="'telehealth.guest.TYPE_IN_YOUR_NAME' | translate"
          />
        </kpt-field>
        <div class="split">
          <ion-button type="submit" [disabled]="isInvalid() || screenLocked()">
            {{ 'telehealth.guest.JOIN' | translate }}
            @if (screenLocked()) {
              <ion-spinner name="crescent" aria-hidden="true" />
            }
          </ion-button>
          <kpt-device-buttons [isLocked]="screenLocked()" />
        </div>
      </form>
    </ion-footer>
  `,
})
export class GuestFooterComponent {
  /** Emits the guest's name. */
  readonly join = output<string>();

  /**
   * A name of 21 characters passes and one of 22 fails. `Validators.required` rejects only an
   * empty text, so blanks alone pass until `askToJoin` trims them.
   */
  protected readonly guestNameControl = textControl('', Validators.required, Validators.maxLength(longestName));
  /**
   * Holds the very control that the input is bound to, so the form's validity follows the typing.
   */
  protected readonly guestForm = new FormGroup({ guestName: this.guestNameControl });
  protected readonly isInvalid = isInvalid(this.guestForm);
  /**
   * The lock is injected rather than owned: whoever else holds the same instance can lock this
   * form, and nothing here sets or releases it.
   */
  protected readonly screenLocked = inject(MeetingPageLock).screenLocked;

  /** Ignores a name of blanks, and the second of two quick taps. */
  protected askToJoin(): void {
    // The disabled button alone isn't enough, since it changes only with the next rendering.
    if (this.screenLocked()) return;
    // `setValue` runs the validators at once, so the check below judges the trimmed name. "  Ann "
    // is emitted as "Ann", while three blanks become an empty text, fail as required and emit
    // nothing.
    this.guestNameControl.setValue(this.guestNameControl.value.trim());
    if (this.guestForm.valid) this.join.emit(this.guestNameControl.value);
  }
}
