import { Injectable } from '@angular/core';
import { body, json, noAccept, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePreferencesApi extends PracticeV1Client {
  readonly v1PreferencesGet = this.operation('GET /v1/preferences', json());
  readonly v1PreferencesHistoryGet = this.operation('GET /v1/preferences/history', json(), query('userRid'));
  readonly v1PreferencesLocalTimeZoneGet = this.operation('GET /v1/preferences/local-time-zone', json());
  readonly v1PreferencesLocalTimeZonePost = this.operation('POST /v1/preferences/local-time-zone', noAccept(), query('timeZone'));
  readonly v1PreferencesPost = this.operation('POST /v1/preferences', noAccept(), body());
  readonly v1PreferencesRawLocalTimeZoneGet = this.operation('GET /v1/preferences/raw-local-time-zone', json());
}
