import type { FormControl } from '@angular/forms';
import type { InsurancePhotoUpload } from '../../api/portal-v2/insurance-photo';
import type { InsurancesFormModel } from './parts/insurances-form-model';

export type CardSide = InsurancePhotoUpload['type'];

/** One side of an insurance card whose photo is missing or about to be taken. */
export interface InsurancePhotoInfo {
  /** Which insurance of the form it belongs to, from 0. */
  readonly order: number;
  readonly side: CardSide;
  /** The form control that holds the photo's id. */
  readonly control: FormControl<string | null>;
  readonly otherSide?: CardSide;
  readonly otherControl?: FormControl<string | null>;
  readonly otherSideUploaded: boolean;
  readonly insuranceName: string | null;
  readonly insurancesForm: InsurancesFormModel;
}
