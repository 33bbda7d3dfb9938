import { Injectable } from '@angular/core';
import { clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeGuarantorsApi extends PracticeV1Client {
  readonly v1GuarantorsGuarantorUidGet = this.operation('GET /v1/guarantors/{guarantorUid}', json(), path('guarantorUid'), clientId);
}
