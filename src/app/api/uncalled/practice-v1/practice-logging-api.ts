import { Injectable } from '@angular/core';
import { body, noAccept } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeLoggingApi extends PracticeV1Client {
  readonly v1LoggingPost = this.operation('POST /v1/logging', noAccept(), body());
}
