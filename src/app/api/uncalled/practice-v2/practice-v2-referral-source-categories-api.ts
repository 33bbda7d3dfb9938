/*
 * Declares V2 calls to list referral source categories, update them and read one category's
 * history.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2ReferralSourceCategoriesApi extends PracticeV2Client {
  readonly v2ReferralSourceCategoriesGet = this.operation('GET /v2/referral-source-categories', json());
  /**
   * The URL has no category uid, so what to update is determined by the body.
   */
  readonly v2ReferralSourceCategoriesPut = this.operation('PUT /v2/referral-source-categories', noAccept(), body(), clientId);
  readonly v2ReferralSourceCategoriesReferralSourceCategoryUidHistoryGet = this.operation('GET /v2/referral-source-categories/{referralSourceCategoryUid}/history', json(), path('referralSourceCategoryUid'), clientId);
}
