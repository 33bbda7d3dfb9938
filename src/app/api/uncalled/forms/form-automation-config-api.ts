/*
 * Gathers the endpoints of the automation configuration, for reading, auditing, creating and
 * changing entries. The reads and the POST declare JSON, while the PUTs use `noAccept`.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query } from '../../../base/api/rest-client';
import { FormsClient } from '../../forms/forms-client';

@Injectable({ providedIn: 'root' })
export class FormAutomationConfigApi extends FormsClient {
  readonly v1AutomationConfigGet = this.operation('GET /v1/automation-config', json(), query('PatientCreatedAfter'), query('PacketId'), query('PatientUid'));
  readonly v1AutomationConfigIdAuditGet = this.operation('GET /v1/automation-config/{id}/audit', json(), path('id'));
  readonly v1AutomationConfigIdGet = this.operation('GET /v1/automation-config/{id}', json(), path('id'));
  readonly v1AutomationConfigIdPut = this.operation('PUT /v1/automation-config/{id}', noAccept(), path('id'), body());
  /**
   * Removal is a PUT on a subroute, not a DELETE, and the id is all it takes.
   */
  readonly v1AutomationConfigIdRemovePut = this.operation('PUT /v1/automation-config/{id}/remove', noAccept(), path('id'));
  /**
   * The path holds no id, so the body has to say which packets are concerned.
   */
  readonly v1AutomationConfigPacketsInactivePut = this.operation('PUT /v1/automation-config/packets/inactive', noAccept(), body());
  readonly v1AutomationConfigPost = this.operation('POST /v1/automation-config', json(), body());
}
