/*
 * Describes the calls about a patient's feedback as fields; the inherited `operation` builds each
 * from a verb with an address, an answer type and the parameters.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query, required } from '../../base/api/rest-client';
import type { FeedbackCreateRequest, FeedbackEligibilityDto, FeedbackTypeEnum, FeedbackUpdateRequest } from './feedback';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalFeedbackApi extends PortalClient {
  readonly v1FeedbackFeedbackUidPut = this.operation('PUT /v1/feedback/{feedbackUid}', noAccept(), path('feedbackUid'), body<FeedbackUpdateRequest>());
  /**
   * Asks about eligibility for one `feedbackType`, which cannot be left out.
   */
  readonly v1FeedbackGet = this.operation('GET /v1/feedback', json<FeedbackEligibilityDto>(), required(query<FeedbackTypeEnum>('feedbackType')));
  /**
   * Unlike the PUT, this call types its answer, as a string.
   */
  readonly v1FeedbackPost = this.operation('POST /v1/feedback', noAccept<string>(), body<FeedbackCreateRequest>());
}
