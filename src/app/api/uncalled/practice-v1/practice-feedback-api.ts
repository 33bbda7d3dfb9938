import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, query, required } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeFeedbackApi extends PracticeV1Client {
  readonly v1FeedbackConsentDataRetentionPost = this.operation('POST /v1/feedback/consent-data-retention', noAccept(), body(), clientId);
  readonly v1FeedbackGet = this.operation('GET /v1/feedback', json(), required(query('feedbackType')), query('documentId'), query('ProviderUid'), query('UserUid'), clientId);
  readonly v1FeedbackPost = this.operation('POST /v1/feedback', json(), body(), clientId);
}
