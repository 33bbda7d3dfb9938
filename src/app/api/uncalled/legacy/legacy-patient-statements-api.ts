/*
 * Declares the calls that create, queue, complete and delete patient statements. Each is a
 * readonly field built by the inherited operation method, so it exists as soon as the root-level
 * service is constructed.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, path, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPatientStatementsApi extends LegacyClient {
  readonly patientStatementsCreateImmediatePatientStatement = this.operation('POST /api/patient-statements/create', json(), required(body('request')), apiVersion);
  readonly patientStatementsDeleteUnmarkedImmediateStatement = this.operation('DELETE /api/patient-statements/{reportId}', noAccept(), path('reportId'), apiVersion);
  /**
   * The report is named in the path and a required request body goes with it, so a caller supplies
   * both.
   */
  readonly patientStatementsMarkPatientStatementComplete = this.operation('POST /api/patient-statements/mark-complete/{reportId}', noAccept(), path('reportId'), required(body('request')), apiVersion);
  readonly patientStatementsQueueCreatePatientStatements = this.operation('POST /api/patient-statements/queue', json(), required(body('request')), apiVersion);
}
