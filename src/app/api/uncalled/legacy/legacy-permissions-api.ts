/*
 * Declares three reads of permissions, for providers, for staff and for tarnel access. Each has
 * its own route, and apiVersion is the one input they declare.
 */
import { Injectable } from '@angular/core';
import { apiVersion, json } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyPermissionsApi extends LegacyClient {
  readonly permissionsGetActiveProviderPermissions = this.operation('GET /api/permissions/providers', json(), apiVersion);
  readonly permissionsGetActiveStaffPermissions = this.operation('GET /api/permissions/staff', json(), apiVersion);
  readonly permissionsGetTarnelAccessPermissions = this.operation('GET /api/permissions/tarnel-access', json(), apiVersion);
}
