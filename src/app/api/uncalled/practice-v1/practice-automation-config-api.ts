/*
 * Declares the list, read, create, update and audit operations for automation configurations.
 * Existing entries are addressed by `id`, and both PUTs use `noAccept()`, whereas the POST is set
 * up for JSON.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeAutomationConfigApi extends PracticeV1Client {
  readonly v1AutomationConfigGet = this.operation('GET /v1/automation-config', json(), clientId);
  readonly v1AutomationConfigIdAuditGet = this.operation('GET /v1/automation-config/{id}/audit', json(), path('id'), clientId);
  readonly v1AutomationConfigIdGet = this.operation('GET /v1/automation-config/{id}', json(), path('id'), clientId);
  readonly v1AutomationConfigIdPut = this.operation('PUT /v1/automation-config/{id}', noAccept(), path('id'), body(), clientId);
  /**
   * Removal is a PUT to a sub-route without a body, not an HTTP DELETE.
   */
  readonly v1AutomationConfigIdRemovePut = this.operation('PUT /v1/automation-config/{id}/remove', noAccept(), path('id'), clientId);
  readonly v1AutomationConfigPost = this.operation('POST /v1/automation-config', json(), body(), clientId);
}
