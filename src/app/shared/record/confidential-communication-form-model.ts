import { FormControl, FormGroup } from '@angular/forms';
import type { PatientPreferences } from '../../api/portal/patient-demographics';
import { patchFormValues } from '../forms/patch-form';

/** How the practice may reach the patient in confidence. */
export class ConfidentialCommunicationFormModel {
  readonly controls;
  readonly formGroup;

  constructor(preferences?: PatientPreferences | null) {
    this.controls = { confidentialCommunication: new FormControl(preferences?.confidentialCommunication ?? null) };
    this.formGroup = new FormGroup(this.controls);
  }

  update(preferences: PatientPreferences | null | undefined): void {
    patchFormValues(this.formGroup, { confidentialCommunication: preferences?.confidentialCommunication ?? null });
  }
}
