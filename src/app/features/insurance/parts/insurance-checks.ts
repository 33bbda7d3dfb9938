import { inject, Injectable } from '@angular/core';
import { InsurancePhotoService } from '../photo/insurance-photo-service';
import type { InsurancesFormModel } from './insurances-form-model';

/** What a patient is asked before insurances are saved or another one is added. */
@Injectable({ providedIn: 'root' })
export class InsuranceChecks {
  private readonly photos = inject(InsurancePhotoService);

  /** False if the patient returns to the form, or goes on to photograph a card. */
  async canProceedWithSave(form: InsurancesFormModel): Promise<boolean> {
    if (!(await this.canProceedWithoutPhotos(form))) return false;
    return !form.hasInsuranceUpdatePhotoOnly() || this.photos.confirmInsurancePhotoUpdate();
  }

  /** Asks about missing photos, and again only after the insurance is edited. */
  async canProceedWithoutPhotos(form: InsurancesFormModel): Promise<boolean> {
    for (const missing of form.getListMissingPhotoDetails()) {
      if (!(await this.photos.checkForMissingPhotos(missing))) return false;
      form.shouldCheckForMissingPhotos[missing.order] = false;
    }
    return true;
  }
}
