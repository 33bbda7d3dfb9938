/*
 * Declares the telehealth-session POST operations of the notification client. They share one
 * shape: a fixed URL with no placeholders, a body descriptor and `noAccept()`. The session
 * concerned therefore cannot be read from the path, and whatever identifies it has to travel in
 * the body.
 */
import { Injectable } from '@angular/core';
import { body, noAccept } from '../../../base/api/rest-client';
import { NotificationClient } from './notification-client';

@Injectable({ providedIn: 'root' })
export class NotificationTelehealthSessionApi extends NotificationClient {
  /**
   * Covers both outcomes, admit and deny, on one route, so the decision must be carried by the
   * body.
   */
  readonly apiPatientPortalTelehealthSessionAdmitOrDenyRequestJoinSessionPost = this.operation('POST /api/patient-portal/telehealth-session/admit-or-deny-request-join-session', noAccept(), body());
  readonly apiPatientPortalTelehealthSessionChatEnabledPost = this.operation('POST /api/patient-portal/telehealth-session/chat-enabled', noAccept(), body());
  /**
   * Separate route from the plain `ended` one below; the two are not interchangeable.
   */
  readonly apiPatientPortalTelehealthSessionEndedByAnotherPost = this.operation('POST /api/patient-portal/telehealth-session/ended-by-another', noAccept(), body());
  readonly apiPatientPortalTelehealthSessionEndedPost = this.operation('POST /api/patient-portal/telehealth-session/ended', noAccept(), body());
  /**
   * Joining and leaving share this route, so the URL alone does not tell them apart.
   */
  readonly apiPatientPortalTelehealthSessionPatientJoinedOrLeftPost = this.operation('POST /api/patient-portal/telehealth-session/patient-joined-or-left', noAccept(), body());
  readonly apiPatientPortalTelehealthSessionProviderJoinedPost = this.operation('POST /api/patient-portal/telehealth-session/provider-joined', noAccept(), body());
  readonly apiPatientPortalTelehealthSessionProviderStartedPost = this.operation('POST /api/patient-portal/telehealth-session/provider-started', noAccept(), body());
  readonly apiPatientPortalTelehealthSessionRequestJoinSessionPost = this.operation('POST /api/patient-portal/telehealth-session/request-join-session', noAccept(), body());
  readonly apiPatientPortalTelehealthSessionStartedPost = this.operation('POST /api/patient-portal/telehealth-session/started', noAccept(), body());
}
