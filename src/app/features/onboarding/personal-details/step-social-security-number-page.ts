/*
 * Asks for the social security number in a masked input that is bound by name to the form of the
 * parent class. "Next" and the Enter key take the same way through onNextTapped, which does
 * nothing while the form is invalid and otherwise saves all personal details.
 */
import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { validationPatterns } from '../../../shared/forms/validation-patterns';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { InputMaskDirective } from '../../../shared/widgets/input-mask-directive';
import { QuestionComponent } from '../question-component';
import { type DetailName, PersonalDetailsStepBasePage } from './personal-details-step-base-page';

/** The number may stay empty. The practice gets it with its dashes. */
@Component({
  selector: 'kpt-step-social-security-number',
  imports: [
    FieldComponent,
    FormValidatorDirective,
    InputMaskDirective,
    IonInput,
    QuestionComponent,
    ReactiveFormsModule,
  ],
  template: `
    <kpt-question [heading]="translate('ssn', 'WHAT_IS_YOUR_SSN')" [wrongDetails]="wrongDetails()">
      <form kptFormValidator [formGroup]="formGroup">
        <kpt-field class="named-above" label="onboarding.personal-details.SSN">
          <ion-input
            formControlName="ssn"
            inputmode="numeric"
            autocomplete="off"
            enterkeyhint="go"
            placeholder="123-45-6789"
            [kptInputMask]="ssnMask"
            (keyup.enter)="onNextTapped()"
          />
        </kpt-field>
      </form>
    </kpt-question>
  `,
})
export class StepSocialSecurityNumberPage extends PersonalDetailsStepBasePage {
  /**
   * A template reaches only members of its class, so the imported mask needs this field.
   */
  protected readonly ssnMask = validationPatterns.ssnMask;
  /**
   * The name must match the formControlName in the template: if it differed, an invalid number
   * would be listed as a wrong detail that can't be changed here.
   */
  protected readonly asked = (): readonly DetailName[] => ['ssn'];
}
