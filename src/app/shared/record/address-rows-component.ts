import { Component, input } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe } from '@ngx-translate/core';
import type { ListOption } from '../../base/helpers/list-option';
import { FormValidatorDirective } from '../forms/form-validator-directive';
import { rowsOf } from '../forms/row-list-form-model';
import { FieldComponent } from '../widgets/field-component';
import { SelectComponent } from '../widgets/select-component';
import type { AddressesFormModel } from './addresses-form-model';

/** Texts are keys of the dictionary. */
@Component({
  selector: 'kpt-address-rows',
  templateUrl: './address-rows-component.html',
  imports: [FieldComponent, FormValidatorDirective, IonInput, ReactiveFormsModule, SelectComponent, TranslatePipe],
})
export class AddressRowsComponent {
  readonly form = input.required<AddressesFormModel>();
  readonly states = input.required<readonly ListOption[]>();
  /** Stands above each address but the first. */
  readonly heading = input('');
  readonly placeholder = input('');
  readonly statePlaceholder = input('onboarding.contact-information.STATE');

  protected readonly rows = rowsOf(this.form);
}
