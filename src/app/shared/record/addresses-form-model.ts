import { FormControl, FormGroup, Validators } from '@angular/forms';
import type { PatientAddress } from '../../api/portal/patient-demographics';
import { requiredValidator, unlessOnRecord } from '../forms/control-validators';
import { RowListFormModel } from '../forms/row-list-form-model';
import { textControl } from '../forms/text-control';
import { validationPatterns } from '../forms/validation-patterns';

const { maxLength, minLength, pattern } = Validators;

interface AddressRow {
  address1: FormControl<string>;
  address2: FormControl<string>;
  city: FormControl<string>;
  state: FormControl<string>;
  zipCode: FormControl<string>;
  zipPlus4: FormControl<string>;
  type: FormControl<NonNullable<PatientAddress['type']>>;
}

export class AddressesFormModel extends RowListFormModel<PatientAddress, AddressRow> {
  readonly formGroup = new FormGroup({ addresses: this.array });
  /** Accepted as they are, since some are from abroad. */
  private zipCodesOnRecord: readonly unknown[] = [];

  constructor(addresses?: readonly PatientAddress[] | null) {
    super();
    this.update(addresses);
  }

  /** `record` is what the practice has, in case the form shows newer answers. */
  override update(addresses: readonly PatientAddress[] | null | undefined, record = addresses): void {
    this.zipCodesOnRecord = (record ?? []).map(({ zipCode }) => zipCode);
    super.update(addresses);
  }

  protected override buildRow(address: PatientAddress): FormGroup<AddressRow> {
    const { zipOrPostalCodePattern, fourDigitsRunPattern } = validationPatterns;
    const zipPattern = unlessOnRecord(
      (zipCode) => this.zipCodesOnRecord.includes(zipCode),
      pattern(zipOrPostalCodePattern),
    );
    return new FormGroup({
      address1: textControl(address.address1, requiredValidator, maxLength(80)),
      address2: textControl(address.address2, maxLength(80)),
      city: textControl(address.city, requiredValidator, maxLength(25)),
      state: textControl(address.state, requiredValidator),
      zipCode: textControl(address.zipCode, requiredValidator, zipPattern),
      zipPlus4: textControl(address.zipPlus4, minLength(4), pattern(fourDigitsRunPattern)),
      type: new FormControl(address.type ?? 'Home', { nonNullable: true }),
    });
  }
}
