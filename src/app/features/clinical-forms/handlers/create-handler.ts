/*
 * Picks the handler for an item by the ids and flags it carries, trying one kind after another.
 * The first match wins, so the order matters. It must be called in an injection context.
 */
import { inject } from '@angular/core';
import type { ClinicalFormItem } from '../../../api/portal/clinical-form';
import { EnvironmentToken } from '../../../core/config/environment';
import type { ClinicalFormHandler } from './clinical-form-handler';
import { ESignatureFormHandler } from './e-signature-form-handler';
import { MeasureFormHandler } from './measure-form-handler';
import { SharedDocumentHandler } from './shared-document-handler';
import { TreatmentPlanFormHandler } from './treatment-plan-form-handler';

export function createHandler(item: ClinicalFormItem): ClinicalFormHandler {
  const { tarnelEsignatureEligible } = inject(EnvironmentToken).featureFlags;
  // With the feature off, an item that has only a request id matches nothing below and ends in the
  // error.
  if (tarnelEsignatureEligible && item.tarnelESignatureRequestId) return new ESignatureFormHandler();
  if (item.measureFormId) return new MeasureFormHandler();
  if (item.treatmentPlanFormId) return new TreatmentPlanFormHandler();
  if (item.isSharedDocument) return new SharedDocumentHandler();
  throw new Error('Invalid clinical form');
}
