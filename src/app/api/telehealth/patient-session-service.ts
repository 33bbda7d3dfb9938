/*
 * Handles a patient's sessions, from listing and creating them to joining one and confirming
 * transcription. Each route is keyed by `patientUid`, and those for a single session add
 * `sessionId`.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query, required } from '../../base/api/rest-client';
import type { JoinSessionResponse, SessionEventRequest } from './join';
import type { CreateTelehealthSessionBody, PatientSessionInfo, SessionListPage } from './session';
import { TelehealthClient } from './telehealth-client';
import type { TranscribeConfirmBody } from './transcription';

@Injectable({ providedIn: 'root' })
export class PatientSessionService extends TelehealthClient {
  /**
   * `PatientUid` in the query and `patientUid` in the path differ only in case but are separate
   * inputs. The page's `items` may be null.
   */
  readonly v1PatientsPatientUidSessionsGet = this.operation('GET /v1/patients/{patientUid}/sessions', json<SessionListPage>(), path('patientUid'), query('Active'), query('PatientUid'), query('PageNumber'), query('PageSize'));
  /**
   * Answers with a plain string, not a session object; the body is the one input of this class
   * wrapped in `required`.
   */
  readonly v1PatientsPatientUidSessionsPost = this.operation('POST /v1/patients/{patientUid}/sessions', json<string>(), required(body<CreateTelehealthSessionBody>()), path('patientUid'));
  readonly v1PatientsPatientUidSessionsSessionIdGet = this.operation('GET /v1/patients/{patientUid}/sessions/{sessionId}', json<PatientSessionInfo>(), path('sessionId'), path('patientUid'));
  /**
   * One route serves joining, leaving and starting; `sessionEvent` in the body tells them apart.
   */
  readonly v1PatientsPatientUidSessionsSessionIdPut = this.operation('PUT /v1/patients/{patientUid}/sessions/{sessionId}', json<JoinSessionResponse>(), path('sessionId'), path('patientUid'), body<SessionEventRequest>());
  readonly v1PatientsPatientUidSessionsSessionIdRequestsPost = this.operation('POST /v1/patients/{patientUid}/sessions/{sessionId}/requests', json(), path('sessionId'), path('patientUid'));
  readonly v1PatientsPatientUidSessionsSessionIdTranscribeConfirmPost = this.operation('POST /v1/patients/{patientUid}/sessions/{sessionId}/transcribe/confirm', noAccept(), path('sessionId'), path('patientUid'), body<TranscribeConfirmBody>());
}
