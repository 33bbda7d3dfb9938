/*
 * Hands the rows of a `PhoneNumbersFormModel`, the phone types to choose from, the input mask and
 * the icon to the template. The model belongs to the parent, and its controls take the input
 * directly, so there is no output for changed numbers. A wish for another row goes out through
 * `addAnother`, and this class adds none itself.
 */
import { Component, computed, input, output } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe } from '@ngx-translate/core';
import { addOutline } from 'ionicons/icons';
import type { ListOption } from '../../base/helpers/list-option';
import { FormValidatorDirective } from '../forms/form-validator-directive';
import { isNotChosen } from '../forms/required-option-when-validator';
import { rowsOf } from '../forms/row-list-form-model';
import { validationPatterns } from '../forms/validation-patterns';
import { FieldComponent } from '../widgets/field-component';
import { InputMaskDirective } from '../widgets/input-mask-directive';
import { SelectComponent } from '../widgets/select-component';
import type { PhoneNumbersFormModel } from './phone-numbers-form-model';

/** The patient's phone numbers, up to four. */
@Component({
  selector: 'kpt-phone-rows',
  templateUrl: './phone-rows-component.html',
  imports: [
    FieldComponent,
    FormValidatorDirective,
    InputMaskDirective,
    IonButton,
    IonIcon,
    IonInput,
    ReactiveFormsModule,
    SelectComponent,
    TranslatePipe,
  ],
})
export class PhoneRowsComponent {
  readonly form = input.required<PhoneNumbersFormModel>();
  readonly phoneTypes = input.required<readonly ListOption[]>();
  /**
   * A parent may set another limit; 4 holds only when it sets none.
   */
  readonly maxPhoneNumber = input(4);
  /** A key of the dictionary. */
  readonly extensionPlaceholder = input('onboarding.contact-information.EXT');
  /**
   * Carries no value: the parent holds the form and so knows which list to extend.
   */
  readonly addAnother = output();

  /**
   * Passes the signal itself, not `this.form()`: a required input has no value yet while the
   * fields are set up, and reading it here would throw.
   */
  protected readonly rows = rowsOf(this.form);
  /** Leaves out the record's "None", which stands for no choice. */
  protected readonly types = computed(() => this.phoneTypes().filter(({ value }) => !isNotChosen(value)));
  protected readonly phoneMask = validationPatterns.phoneMask;
  protected readonly icons = { addOutline };
}
