import { Injectable } from '@angular/core';
import { body, clientId, json } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeExternalSystemSettingsApi extends PracticeV1Client {
  readonly v1FeatureFlagsExternalSystemSettingsGet = this.operation('GET /v1/feature-flags/external-system-settings', json(), clientId);
  readonly v1FeatureFlagsExternalSystemSettingsPost = this.operation('POST /v1/feature-flags/external-system-settings', json(), body(), clientId);
  readonly v1FeatureFlagsExternalSystemSettingsResetAllPost = this.operation('POST /v1/feature-flags/external-system-settings/reset-all', json(), clientId);
  readonly v1FeatureFlagsRealUserMonitoringGet = this.operation('GET /v1/feature-flags/real-user-monitoring', json(), clientId);
}
