import { Injectable } from '@angular/core';
import { body, json, noAccept, path } from '../../base/api/rest-client';
import type { InsurancesUpdateRequest, PatientDemographics } from '../portal/patient-demographics';
import type { UserApiToken } from '../portal/sign-in';
import type { EmailVerificationRequest, OnboardingCompleteRequest } from './portal-account';
import { PortalV2Client } from './portal-v2-client';

@Injectable({ providedIn: 'root' })
export class PortalV2PatientDetailsApi extends PortalV2Client {
  readonly v2PatientsPatientUidEmailVerificationsPost = this.operation('POST /v2/patients/{patientUid}/email-verifications', noAccept<Pick<UserApiToken, 'token'>>(), path('patientUid'), body<EmailVerificationRequest>());
  readonly v2PatientsPatientUidGet = this.operation('GET /v2/patients/{patientUid}', json<PatientDemographics>(), path('patientUid'));
  readonly v2PatientsPatientUidInsurancesPut = this.operation('PUT /v2/patients/{patientUid}/insurances', noAccept(), path('patientUid'), body<InsurancesUpdateRequest>());
  readonly v2PatientsPatientUidOnboardingCompletePost = this.operation('POST /v2/patients/{patientUid}/onboarding-complete', noAccept(), path('patientUid'), body<OnboardingCompleteRequest>());
}
