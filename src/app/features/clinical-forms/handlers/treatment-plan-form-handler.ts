/*
 * Signs a treatment plan on the portal's page for phones, using the plan's id and no request id.
 */
import type { Observable } from 'rxjs';
import type { ClinicalFormItem } from '../../../api/portal/clinical-form';
import { PortalFormHandler } from './portal-form-handler';

export class TreatmentPlanFormHandler extends PortalFormHandler {
  override sign(item: ClinicalFormItem): Observable<unknown> {
    return this.open(item, String(item.treatmentPlanFormId));
  }
}
