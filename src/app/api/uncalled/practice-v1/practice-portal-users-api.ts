import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticePortalUsersApi extends PracticeV1Client {
  readonly v1PortalUsersAssociatedPersonAssociatedPersonRoleIdInitiatePost = this.operation('POST /v1/portal-users/associated-person/{associatedPersonRoleId}/initiate', noAccept(), path('associatedPersonRoleId'), body(), clientId);
  readonly v1PortalUsersAssociatedPersonAssociatedPersonRoleIdRemoveDelete = this.operation('DELETE /v1/portal-users/associated-person/{associatedPersonRoleId}/remove', noAccept(), path('associatedPersonRoleId'), clientId);
  readonly v1PortalUsersAssociatedPersonAssociatedPersonRoleIdSetAccessLevelPost = this.operation('POST /v1/portal-users/associated-person/{associatedPersonRoleId}/set-access-level', noAccept(), path('associatedPersonRoleId'), body(), clientId);
  readonly v1PortalUsersGenerateTemporaryPasswordPost = this.operation('POST /v1/portal-users/generate-temporary-password', json(), body(), clientId);
  readonly v1PortalUsersPatientRidEmailPasswordResetPost = this.operation('POST /v1/portal-users/{patientRid}/email-password-reset', noAccept(), path('patientRid'), clientId);
  readonly v1PortalUsersPatientRidInactivatePost = this.operation('POST /v1/portal-users/{patientRid}/inactivate', noAccept(), path('patientRid'), clientId);
  readonly v1PortalUsersPatientRidInitiatePost = this.operation('POST /v1/portal-users/{patientRid}/initiate', noAccept(), path('patientRid'), body(), clientId);
  readonly v1PortalUsersPatientRidPasswordResetPost = this.operation('POST /v1/portal-users/{patientRid}/password-reset', json(), path('patientRid'), clientId);
  readonly v1PortalUsersPatientUidGet = this.operation('GET /v1/portal-users/{patientUid}', json(), path('patientUid'), clientId);
  readonly v1PortalUsersPatientUidPortalEmailInUseGet = this.operation('GET /v1/portal-users/{patientUid}/portal-email-in-use', json(), path('patientUid'), query('email'), clientId);
  readonly v1PortalUsersSendPasswordResetInstructionsPost = this.operation('POST /v1/portal-users/send-password-reset-instructions', noAccept(), body(), clientId);
  readonly v1PortalUsersStatusesGet = this.operation('GET /v1/portal-users/statuses', json(), clientId);
}
