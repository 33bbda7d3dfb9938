import { Injectable } from '@angular/core';
import { body, noAccept, path } from '../../base/api/rest-client';
import type { UserApiToken } from '../portal/sign-in';
import type { AccessCodeRequest, DobCheckRequest } from './account-activation';
import { PortalV2Client } from './portal-v2-client';

@Injectable({ providedIn: 'root' })
export class PortalV2AuthApi extends PortalV2Client {
  readonly v2OauthAccessCodePost = this.operation('POST /v2/oauth/access-code', noAccept<UserApiToken>(), body<AccessCodeRequest>());
  readonly v2OauthPatientUidDobPost = this.operation('POST /v2/oauth/{patientUid}/dob', noAccept<UserApiToken>(), path('patientUid'), body<DobCheckRequest>());
}
