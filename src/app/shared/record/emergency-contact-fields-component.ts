import { Component, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe } from '@ngx-translate/core';
import { FormValidatorDirective } from '../forms/form-validator-directive';
import { validationPatterns } from '../forms/validation-patterns';
import { FieldComponent } from '../widgets/field-component';
import { InputMaskDirective } from '../widgets/input-mask-directive';
import type { EmergencyContactFormModel } from './emergency-contact-form-model';

@Component({
  selector: 'kpt-emergency-contact-fields',
  imports: [FieldComponent, FormValidatorDirective, InputMaskDirective, IonInput, ReactiveFormsModule, TranslatePipe],
  template: `
    <form kptFormValidator [formGroup]="form().formGroup">
      <kpt-field label="onboarding.contact-information.EMERGENCY_CONTACT">
        <ion-input formControlName="name" [placeholder]="namePlaceholder() | translate" />
      </kpt-field>
      <kpt-field label="onboarding.contact-information.EMERGENCY_CONTACT_PHONE">
        <ion-input formControlName="phone" inputmode="numeric" placeholder="000-000-0000" [kptInputMask]="phoneMask" />
      </kpt-field>
    </form>
  `,
})
export class EmergencyContactFieldsComponent {
  readonly form = input.required<EmergencyContactFormModel>();
  /** A key of the dictionary. */
  readonly namePlaceholder = input('onboarding.contact-information.EMERGENCY_CONTACT');

  protected readonly phoneMask = validationPatterns.phoneMask;
}
