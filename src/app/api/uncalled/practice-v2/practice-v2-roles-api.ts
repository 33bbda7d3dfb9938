/*
 * Declares the V2 role calls: reading, creating and updating roles, and managing membership.
 * Membership can be approached from either side, by user through /for-user/{userId} or by role
 * through /{id}/users.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2RolesApi extends PracticeV2Client {
  readonly v2RolesForUserUserIdGet = this.operation('GET /v2/roles/for-user/{userId}', json(), path('userId'), clientId);
  /**
   * Starts from the user: the path fixes the user and the body carries the roles.
   */
  readonly v2RolesForUserUserIdPost = this.operation('POST /v2/roles/for-user/{userId}', noAccept(), path('userId'), body(), clientId);
  readonly v2RolesGet = this.operation('GET /v2/roles', json(), clientId);
  readonly v2RolesIdGet = this.operation('GET /v2/roles/{id}', json(), path('id'), clientId);
  readonly v2RolesIdHistoryGet = this.operation('GET /v2/roles/{id}/history', json(), path('id'), clientId);
  readonly v2RolesIdUsersGet = this.operation('GET /v2/roles/{id}/users', json(), path('id'), clientId);
  readonly v2RolesIdUsersUserUidDelete = this.operation('DELETE /v2/roles/{id}/users/{userUid}', noAccept(), path('id'), path('userUid'), clientId);
  /**
   * Both ids are in the path, so no body is needed to link one user to one role.
   */
  readonly v2RolesIdUsersUserUidPut = this.operation('PUT /v2/roles/{id}/users/{userUid}', noAccept(), path('id'), path('userUid'), clientId);
  readonly v2RolesPost = this.operation('POST /v2/roles', json(), body(), clientId);
  readonly v2RolesPut = this.operation('PUT /v2/roles', noAccept(), body(), clientId);
  /**
   * Takes a body for the users, unlike the single-user PUT above.
   */
  readonly v2RolesRoleIdUsersPut = this.operation('PUT /v2/roles/{roleId}/users', noAccept(), path('roleId'), body(), clientId);
}
