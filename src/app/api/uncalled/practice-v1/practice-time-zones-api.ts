import { Injectable } from '@angular/core';
import { json, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeTimeZonesApi extends PracticeV1Client {
  readonly v1TimeZonesForZipCodeZipCodeGet = this.operation('GET /v1/time-zones/for-zip-code/{zipCode}', json(), path('zipCode'));
}
