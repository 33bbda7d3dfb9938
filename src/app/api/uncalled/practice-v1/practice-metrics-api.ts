import { Injectable } from '@angular/core';
import { body, clientId, noAccept } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeMetricsApi extends PracticeV1Client {
  readonly v1MetricsPost = this.operation('POST /v1/metrics', noAccept(), body(), clientId);
}
