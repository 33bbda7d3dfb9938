/*
 * Describes one read, made for a single patient: the onboarding questions that were skipped, typed
 * as `SkippedOnboardingQuestions` and fetched with the patient's uid in the address.
 */
import { Injectable } from '@angular/core';
import { json, path } from '../../base/api/rest-client';
import type { SkippedOnboardingQuestions } from './onboarding-questions';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalOnboardingQuestionsApi extends PortalClient {
  readonly v1PatientsPatientUidOnboardingQuestionsSkippedGet = this.operation('GET /v1/patients/{patientUid}/onboarding-questions/skipped', json<SkippedOnboardingQuestions>(), path('patientUid'));
}
