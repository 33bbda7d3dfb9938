import { FormGroup, Validators } from '@angular/forms';
import type { EmergencyContact } from '../../api/portal/patient-demographics';
import { withoutCountryCode } from './country-code';
import { patchFormValues } from './patch-form';
import { textControl } from './text-control';
import { validationPatterns } from './validation-patterns';

/** Whom the practice calls when something happens to the patient. */
export class EmergencyContactFormModel {
  readonly controls = {
    phone: textControl('', Validators.pattern(validationPatterns.usPhonePattern)),
    name: textControl('', Validators.maxLength(40)),
  };
  readonly formGroup = new FormGroup(this.controls);

  constructor(contact?: EmergencyContact | null) {
    this.update(contact);
  }

  update(contact: EmergencyContact | null | undefined): void {
    patchFormValues(this.formGroup, { phone: withoutCountryCode(contact?.phone), name: contact?.name ?? '' });
  }
}
