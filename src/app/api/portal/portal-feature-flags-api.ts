import { Injectable } from '@angular/core';
import { json } from '../../base/api/rest-client';
import type { PRCopayFeatureFlag, PatientPortalFeatureFlag, SchedulerCacheFeatureFlag, ShareDocumentsFeatureFlag, TelehealthFeatureFlag } from './feature-flags';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalFeatureFlagsApi extends PortalClient {
  readonly getAiNoteFeatureFlag = this.operation('GET /api/v1/feature-flags/AiNoteFeatureFlag', json());
  readonly getAppointmentFeatureFlag = this.operation('GET /api/v1/feature-flags/AppointmentFeatureFlag', json());
  readonly getBillingClaimHierarchyFeatureFlag = this.operation('GET /api/v1/feature-flags/BillingClaimHierarchyFeatureFlag', json());
  readonly getClinicalNotesFeatureFlag = this.operation('GET /api/v1/feature-flags/ClinicalNotesFeatureFlag', json());
  readonly getCodeMigrationFeatureFlag = this.operation('GET /api/v1/feature-flags/CodeMigrationFeatureFlag', json());
  readonly getCorrectedClaimsFeatureFlag = this.operation('GET /api/v1/feature-flags/CorrectedClaimsFeatureFlag', json());
  readonly getCustomFormFeatureFlag = this.operation('GET /api/v1/feature-flags/CustomFormFeatureFlag', json());
  readonly getDocumentationFeatureFlag = this.operation('GET /api/v1/feature-flags/DocumentationFeatureFlag', json());
  readonly getEdiFabricClaimsFeatureFlag = this.operation('GET /api/v1/feature-flags/EdiFabricClaimsFeatureFlag', json());
  readonly getFullClaimHierarchyFeatureFlag = this.operation('GET /api/v1/feature-flags/FullClaimHierarchyFeatureFlag', json());
  readonly getGroupAttendanceFeatureFlag = this.operation('GET /api/v1/feature-flags/GroupAttendanceFeatureFlag', json());
  readonly getLoadTestFeatureFlag = this.operation('GET /api/v1/feature-flags/LoadTestFeatureFlag', json());
  readonly getNdcBillingFeatureFlag = this.operation('GET /api/v1/feature-flags/NdcBillingFeatureFlag', json());
  readonly getPRCopayFeatureFlag = this.operation('GET /api/v1/feature-flags/PRCopayFeatureFlag', json<PRCopayFeatureFlag | null>());
  readonly getPatientChartFeatureFlag = this.operation('GET /api/v1/feature-flags/PatientChartFeatureFlag', json());
  readonly getPatientFeatureFlag = this.operation('GET /api/v1/feature-flags/PatientFeatureFlag', json());
  readonly getPatientPortalFeatureFlag = this.operation('GET /api/v1/feature-flags/PatientPortalFeatureFlag', json<PatientPortalFeatureFlag>({}));
  readonly getPatientResponsibilityFeatureFlag = this.operation('GET /api/v1/feature-flags/PatientResponsibilityFeatureFlag', json());
  readonly getPortalStatementFeatureFlag = this.operation('GET /api/v1/feature-flags/PortalStatementFeatureFlag', json());
  readonly getPracticePageFeatureFlag = this.operation('GET /api/v1/feature-flags/PracticePageFeatureFlag', json());
  readonly getReadFullClaimHierarchyFeatureFlag = this.operation('GET /api/v1/feature-flags/ReadFullClaimHierarchyFeatureFlag', json());
  readonly getSchedulerCacheFeatureFlag = this.operation('GET /api/v1/feature-flags/SchedulerCacheFeatureFlag', json<SchedulerCacheFeatureFlag>({}));
  readonly getShareDocumentsFeatureFlag = this.operation('GET /api/v1/feature-flags/ShareDocumentsFeatureFlag', json<ShareDocumentsFeatureFlag>({}));
  readonly getSmsPaymentLinkFeatureFlag = this.operation('GET /api/v1/feature-flags/SmsPaymentLinkFeatureFlag', json());
  readonly getStatementLazyDocumentCreationFeatureFlag = this.operation('GET /api/v1/feature-flags/StatementLazyDocumentCreationFeatureFlag', json());
  readonly getStaticAssetsFeatureFlag = this.operation('GET /api/v1/feature-flags/StaticAssetsFeatureFlag', json());
  readonly getSystemStatusFeatureFlag = this.operation('GET /api/v1/feature-flags/SystemStatusFeatureFlag', json());
  readonly getTelehealthFeatureFlag = this.operation('GET /api/v1/feature-flags/TelehealthFeatureFlag', json<TelehealthFeatureFlag>({}));
  readonly getUtilizationReviewFeatureFlag = this.operation('GET /api/v1/feature-flags/UtilizationReviewFeatureFlag', json());
}
