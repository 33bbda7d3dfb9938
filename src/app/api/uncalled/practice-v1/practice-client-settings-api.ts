/*
 * Declares one JSON read of AI notes usage from the client settings, with `clientId` as its only
 * input.
 */
import { Injectable } from '@angular/core';
import { clientId, json } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeClientSettingsApi extends PracticeV1Client {
  readonly v1ClientSettingsAiNotesUsageGet = this.operation('GET /v1/client-settings/ai-notes-usage', json(), clientId);
}
