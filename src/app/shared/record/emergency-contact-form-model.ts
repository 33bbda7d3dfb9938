import { FormGroup, Validators } from '@angular/forms';
import type { EmergencyContact } from '../../api/portal/patient-demographics';
import { unlessOnRecord } from '../forms/control-validators';
import { withoutCountryCode } from '../forms/country-code';
import { patchFormValues } from '../forms/patch-form';
import { textControl } from '../forms/text-control';
import { validationPatterns } from '../forms/validation-patterns';

/** Whom the practice calls when something happens to the patient. */
export class EmergencyContactFormModel {
  /** Accepted as it is, since it may be from abroad. */
  private numberOnRecord = '';
  readonly controls = {
    phone: textControl(
      '',
      unlessOnRecord((number) => number === this.numberOnRecord, Validators.pattern(validationPatterns.usPhonePattern)),
    ),
    name: textControl('', Validators.maxLength(40)),
  };
  readonly formGroup = new FormGroup(this.controls);

  constructor(contact?: EmergencyContact | null) {
    this.update(contact);
  }

  /** `record` is what the practice has, in case the form shows a newer answer. */
  update(contact: EmergencyContact | null | undefined, record = contact): void {
    this.numberOnRecord = withoutCountryCode(record?.phone);
    patchFormValues(this.formGroup, { phone: withoutCountryCode(contact?.phone), name: contact?.name ?? '' });
  }
}
