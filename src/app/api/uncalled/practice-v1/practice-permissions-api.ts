import { Injectable } from '@angular/core';
import { clientId, json, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePermissionsApi extends PracticeV1Client {
  readonly v1PermissionsPermissionIdProvidersGet = this.operation('GET /v1/permissions/{permissionId}/providers', json(), path('permissionId'), clientId);
}
