/*
 * Declares the V2 calls for handling submitted demographic updates: list them, read one, annotate
 * it, then save or delete it. Saving works for a single update or as a batch, and only the reads
 * expect JSON.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query, required } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2PatientDemographicUpdatesApi extends PracticeV2Client {
  /**
   * The batch names no update in the URL, so the body has to identify them.
   */
  readonly v2PatientDemographicUpdatesBatchSavePost = this.operation('POST /v2/patient-demographic-updates/batch-save', noAccept(), body(), clientId);
  readonly v2PatientDemographicUpdatesDemographicUpdateUidDelete = this.operation('DELETE /v2/patient-demographic-updates/{demographicUpdateUid}', noAccept(), path('demographicUpdateUid'), clientId);
  readonly v2PatientDemographicUpdatesDemographicUpdateUidGet = this.operation('GET /v2/patient-demographic-updates/{demographicUpdateUid}', json(), path('demographicUpdateUid'), clientId);
  /**
   * The note text goes in the query string, not in a body.
   */
  readonly v2PatientDemographicUpdatesDemographicUpdateUidNotesPost = this.operation('POST /v2/patient-demographic-updates/{demographicUpdateUid}/notes', noAccept(), path('demographicUpdateUid'), query('notes'), clientId);
  /**
   * Here the body is marked required(), unlike in the batch save.
   */
  readonly v2PatientDemographicUpdatesDemographicUpdateUidSavePost = this.operation('POST /v2/patient-demographic-updates/{demographicUpdateUid}/save', noAccept(), required(body()), path('demographicUpdateUid'), clientId);
  readonly v2PatientDemographicUpdatesGet = this.operation('GET /v2/patient-demographic-updates', json(), clientId);
  /**
   * Keyed by patient, not by update uid, and the query value is marked required().
   */
  readonly v2PatientDemographicUpdatesPendingChangesGet = this.operation('GET /v2/patient-demographic-updates/pending-changes', json(), required(query('patientUid')), clientId);
}
