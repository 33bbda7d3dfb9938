import { Injectable } from '@angular/core';
import { apiVersion, body, json, path, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyGroupsApi extends LegacyClient {
  readonly groupsGet = this.operation('GET /api/Groups', json(), apiVersion);
  readonly groupsGetGroup = this.operation('GET /api/groups/{id}', json(), path('id'), apiVersion);
  readonly groupsGetGroupAttendanceSettings = this.operation('GET /api/groups/{groupUid}/group-attendance-settings', json(), path('groupUid'), apiVersion);
  readonly groupsGetGroupAttendanceSettingsDetail = this.operation('GET /api/groups/{groupUid}/group-attendance-settings/{uid}', json(), path('uid'), path('groupUid'), apiVersion);
  readonly groupsGetGroupInfoForSchedulerByGroupId = this.operation('GET /api/groups/group-info-for-scheduler/{id}', json(), path('id'), apiVersion);
  readonly groupsGetHistory = this.operation('GET /api/groups/history', json(), required(query('id')), apiVersion);
  readonly groupsGetStartTemplatesForAttendance = this.operation('GET /api/groups/group-attendance-settings/start-templates', json(), apiVersion);
  readonly groupsIsInvalidAttendanceSettings = this.operation('GET /api/groups/{groupUid}/group-attendance-settings/is-invalid', json(), path('groupUid'), apiVersion);
  readonly groupsSaveGroup = this.operation('POST /api/Groups', json(), required(body('group')), apiVersion);
  readonly groupsSaveGroupAttendanceSettings = this.operation('POST /api/groups/group-attendance-settings', json(), required(body('dto')), apiVersion);
}
