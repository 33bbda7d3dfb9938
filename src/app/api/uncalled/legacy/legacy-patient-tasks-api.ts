/*
 * Declares the calls that read, save, complete and inactivate patient tasks. Reading one task
 * takes its id from the path, whereas completing and inactivating send it as a required query
 * value.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPatientTasksApi extends LegacyClient {
  /**
   * isComplete is not wrapped in required, so a caller may leave it out, but patientTaskRid must
   * be given.
   */
  readonly patientTasksCompletePatientTask = this.operation('POST /api/patient/tasks/complete', noAccept(), required(query('patientTaskRid')), apiVersion, query('isComplete'));
  readonly patientTasksGetPatientTask = this.operation('GET /api/patient/tasks/{patientTaskRid}', json(), path('patientTaskRid'), apiVersion);
  readonly patientTasksGetPatientTasks = this.operation('GET /api/patient/tasks', json(), required(query('patientUid')), apiVersion);
  readonly patientTasksInactivatePatientTask = this.operation('POST /api/patient/tasks/inactivate', noAccept(), required(query('patientTaskRid')), apiVersion, query('isInactive'));
  /**
   * The patient is named by patientGuid here, not by the patientUid that the list call uses.
   */
  readonly patientTasksSavePatientTask = this.operation('POST /api/patient/tasks/save', noAccept(), required(query('patientGuid')), required(body('task')), apiVersion);
}
