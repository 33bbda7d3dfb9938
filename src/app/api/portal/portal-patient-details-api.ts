/*
 * Describes the calls that save a patient's details, section by section, along with a few about
 * onboarding and the portal account. Each names the patient in the address, and the saving calls
 * carry the section in the body, so one section can be saved without sending the others.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path } from '../../base/api/rest-client';
import type { EmergencyContact, ListUpdate, PatientAddress, PatientEmail, PatientPreferences, PatientTelecom, PersonalDetails } from './patient-demographics';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalPatientDetailsApi extends PortalClient {
  /**
   * Addresses, emails and telecoms travel in a `ListUpdate`, not as a bare array.
   */
  readonly v1PatientsPatientUidAddressesPut = this.operation('PUT /v1/patients/{patientUid}/addresses', noAccept(), path('patientUid'), body<ListUpdate<PatientAddress>>());
  readonly v1PatientsPatientUidEmailsPut = this.operation('PUT /v1/patients/{patientUid}/emails', noAccept(), path('patientUid'), body<ListUpdate<PatientEmail>>());
  /**
   * Despite the plural in the address, the body is a single `EmergencyContact`.
   */
  readonly v1PatientsPatientUidEmergencyContactsPut = this.operation('PUT /v1/patients/{patientUid}/emergency-contacts', noAccept(), path('patientUid'), body<EmergencyContact>());
  /**
   * Has no body: the call itself is the whole message.
   */
  readonly v1PatientsPatientUidOnboardingCompletePost = this.operation('POST /v1/patients/{patientUid}/onboarding-complete', noAccept(), path('patientUid'));
  readonly v1PatientsPatientUidPersonalDetailsPut = this.operation('PUT /v1/patients/{patientUid}/personal-details', noAccept(), path('patientUid'), body<PersonalDetails>());
  /**
   * No answer type is given here, so callers get no field checking.
   */
  readonly v1PatientsPatientUidPortalAccountGet = this.operation('GET /v1/patients/{patientUid}/portal-account', json(), path('patientUid'));
  readonly v1PatientsPatientUidPortalVerificationsEmailPost = this.operation('POST /v1/patients/{patientUid}/portal-verifications-email', noAccept(), path('patientUid'), body<{ email: string }>());
  readonly v1PatientsPatientUidPreferencesPut = this.operation('PUT /v1/patients/{patientUid}/preferences', noAccept(), path('patientUid'), body<PatientPreferences>());
  readonly v1PatientsPatientUidTelecomsPut = this.operation('PUT /v1/patients/{patientUid}/telecoms', noAccept(), path('patientUid'), body<ListUpdate<PatientTelecom>>());
}
