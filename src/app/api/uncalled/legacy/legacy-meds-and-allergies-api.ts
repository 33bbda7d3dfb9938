import { Injectable } from '@angular/core';
import { apiVersion, json, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyMedsAndAllergiesApi extends LegacyClient {
  readonly medsAndAllergiesGet = this.operation('GET /api/MedsAndAllergies', json(), required(query('patientUid')), required(query('patientRid')), apiVersion);
}
