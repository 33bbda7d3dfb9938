import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyMeasuresApi extends LegacyClient {
  readonly measuresAddPatientOneTimeMeasures = this.operation('POST /api/measures/add-one-time-measures', noAccept(), required(query('patientRid')), required(body('measure')), apiVersion);
  readonly measuresGet = this.operation('GET /api/Measures', json(), apiVersion);
}
