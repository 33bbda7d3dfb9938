/*
 * Declares the external OAuth operations of the second portal API, all answered as JSON and none
 * using `clientId`. Two reads need no patient, while the others put `patientUid` in the path.
 */
import { Injectable } from '@angular/core';
import { body, json, path, query, required } from '../../../base/api/rest-client';
import { PortalV2Client } from '../../portal-v2/portal-v2-client';

@Injectable({ providedIn: 'root' })
export class PortalV2OauthExternalApi extends PortalV2Client {
  readonly v2OauthExternalGet = this.operation('GET /v2/oauth/external', json(), query('value'));
  /**
   * The body is wrapped in `required`, and is listed before the path value although the URL comes
   * first on the wire.
   */
  readonly v2OauthExternalPatientUidDobLastnamePost = this.operation('POST /v2/oauth/external/{patientUid}/dob-lastname', json(), required(body()), path('patientUid'));
  readonly v2OauthExternalPatientUidDobPost = this.operation('POST /v2/oauth/external/{patientUid}/dob', json(), required(body()), path('patientUid'));
  readonly v2OauthExternalPatientUidInfoGet = this.operation('GET /v2/oauth/external/{patientUid}/info', json(), path('patientUid'));
  readonly v2OauthExternalPracticeInfoGet = this.operation('GET /v2/oauth/external/practice-info', json());
}
