import { Injectable } from '@angular/core';
import { apiVersion, json } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyDashboardCountsApi extends LegacyClient {
  readonly dashboardCountsGetAppointmentRequestsCount = this.operation('GET /api/dashboard/appointment-requests/count', json(), apiVersion);
  readonly dashboardCountsGetCompletedOfflineWorkQueueReportItems = this.operation('GET /api/dashboard/completed-work-queue-items/count', json(), apiVersion);
  readonly dashboardCountsGetDemographicUpdatesCount = this.operation('GET /api/dashboard/demographic-updates/count', json(), apiVersion);
  readonly dashboardCountsGetDocumentCounts = this.operation('GET /api/dashboard/documents/count', json(), apiVersion);
  readonly dashboardCountsGetERxCounts = this.operation('GET /api/dashboard/e-rx/count', json(), apiVersion);
  readonly dashboardCountsGetInsuranceUpdatesCount = this.operation('GET /api/dashboard/insurance-updates/count', json(), apiVersion);
  readonly dashboardCountsGetMinimumUnrecordedAppointmentCount = this.operation('GET /api/dashboard/unrecorded-appointments/count', json(), apiVersion);
  readonly dashboardCountsGetPatientsMissingDemographicsCount = this.operation('GET /api/dashboard/patient-missing-demographics/count', json(), apiVersion);
  readonly dashboardCountsGetPatientsNeedingClaimsCount = this.operation('GET /api/dashboard/patients-needing-claims/count', json(), apiVersion);
  readonly dashboardCountsGetPendingLabRequestsCounts = this.operation('GET /api/dashboard/pending-lab-requests/count', json(), apiVersion);
  readonly dashboardCountsGetSignatureRequestCounts = this.operation('GET /api/dashboard/e-signature/count', json(), apiVersion);
  readonly dashboardCountsGetUnappliedPortalPaymentsCount = this.operation('GET /api/dashboard/unapplied-portal-payments/count', json(), apiVersion);
  readonly dashboardCountsGetUndocumentedAppointmentCount = this.operation('GET /api/dashboard/undocumented-appointments/count', json(), apiVersion);
  readonly dashboardCountsGetUsersRemindersCount = this.operation('GET /api/dashboard/reminders/count', json(), apiVersion);
}
