import { Injectable } from '@angular/core';
import { clientId, json } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeFeatureFlagsApi extends PracticeV1Client {
  readonly getAiNoteFeatureFlag = this.operation('GET /api/v1/feature-flags/AiNoteFeatureFlag', json(), clientId);
  readonly getAppointmentFeatureFlag = this.operation('GET /api/v1/feature-flags/AppointmentFeatureFlag', json(), clientId);
  readonly getBillingClaimHierarchyFeatureFlag = this.operation('GET /api/v1/feature-flags/BillingClaimHierarchyFeatureFlag', json(), clientId);
  readonly getBillingConsentFeatureFlag = this.operation('GET /api/v1/feature-flags/BillingConsentFeatureFlag', json(), clientId);
  readonly getClinicalNotesFeatureFlag = this.operation('GET /api/v1/feature-flags/ClinicalNotesFeatureFlag', json(), clientId);
  readonly getCorrectedClaimsFeatureFlag = this.operation('GET /api/v1/feature-flags/CorrectedClaimsFeatureFlag', json(), clientId);
  readonly getCustomFormFeatureFlag = this.operation('GET /api/v1/feature-flags/CustomFormFeatureFlag', json(), clientId);
  readonly getDocumentationFeatureFlag = this.operation('GET /api/v1/feature-flags/DocumentationFeatureFlag', json(), clientId);
  readonly getEdiFabricClaimsFeatureFlag = this.operation('GET /api/v1/feature-flags/EdiFabricClaimsFeatureFlag', json(), clientId);
  readonly getFullClaimHierarchyFeatureFlag = this.operation('GET /api/v1/feature-flags/FullClaimHierarchyFeatureFlag', json(), clientId);
  readonly getGroupAttendanceFeatureFlag = this.operation('GET /api/v1/feature-flags/GroupAttendanceFeatureFlag', json(), clientId);
  readonly getLoadTestFeatureFlag = this.operation('GET /api/v1/feature-flags/LoadTestFeatureFlag', json(), clientId);
  readonly getNdcBillingFeatureFlag = this.operation('GET /api/v1/feature-flags/NdcBillingFeatureFlag', json(), clientId);
  readonly getPRCopayFeatureFlag = this.operation('GET /api/v1/feature-flags/PRCopayFeatureFlag', json(), clientId);
  readonly getPatientChartFeatureFlag = this.operation('GET /api/v1/feature-flags/PatientChartFeatureFlag', json(), clientId);
  readonly getPatientFeatureFlag = this.operation('GET /api/v1/feature-flags/PatientFeatureFlag', json(), clientId);
  readonly getPatientPortalFeatureFlag = this.operation('GET /api/v1/feature-flags/PatientPortalFeatureFlag', json(), clientId);
  readonly getPatientResponsibilityFeatureFlag = this.operation('GET /api/v1/feature-flags/PatientResponsibilityFeatureFlag', json(), clientId);
  readonly getPortalStatementFeatureFlag = this.operation('GET /api/v1/feature-flags/PortalStatementFeatureFlag', json(), clientId);
  readonly getPracticePageFeatureFlag = this.operation('GET /api/v1/feature-flags/PracticePageFeatureFlag', json(), clientId);
  readonly getReadFullClaimHierarchyFeatureFlag = this.operation('GET /api/v1/feature-flags/ReadFullClaimHierarchyFeatureFlag', json(), clientId);
  readonly getSchedulerCacheFeatureFlag = this.operation('GET /api/v1/feature-flags/SchedulerCacheFeatureFlag', json(), clientId);
  readonly getShareDocumentsFeatureFlag = this.operation('GET /api/v1/feature-flags/ShareDocumentsFeatureFlag', json(), clientId);
  readonly getSmsPaymentLinkFeatureFlag = this.operation('GET /api/v1/feature-flags/SmsPaymentLinkFeatureFlag', json(), clientId);
  readonly getStatementLazyDocumentCreationFeatureFlag = this.operation('GET /api/v1/feature-flags/StatementLazyDocumentCreationFeatureFlag', json(), clientId);
  readonly getStaticAssetsFeatureFlag = this.operation('GET /api/v1/feature-flags/StaticAssetsFeatureFlag', json(), clientId);
  readonly getSystemStatusFeatureFlag = this.operation('GET /api/v1/feature-flags/SystemStatusFeatureFlag', json(), clientId);
  readonly getTelehealthFeatureFlag = this.operation('GET /api/v1/feature-flags/TelehealthFeatureFlag', json(), clientId);
  readonly getUtilizationReviewFeatureFlag = this.operation('GET /api/v1/feature-flags/UtilizationReviewFeatureFlag', json(), clientId);
}
