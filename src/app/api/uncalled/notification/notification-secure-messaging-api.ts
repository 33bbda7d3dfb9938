/*
 * Declares three secure-messaging POST operations on the shared notification client, and each
 * carries its input in the body.
 */
import { Injectable } from '@angular/core';
import { body, noAccept } from '../../../base/api/rest-client';
import { NotificationClient } from './notification-client';

@Injectable({ providedIn: 'root' })
export class NotificationSecureMessagingApi extends NotificationClient {
  readonly apiSecureMessagingCountPost = this.operation('POST /api/secure-messaging/count', noAccept(), body());
  /**
   * Deletion goes out as a POST with a body, so no message id appears in the URL.
   */
  readonly apiSecureMessagingDeleteMessagePost = this.operation('POST /api/secure-messaging/delete-message', noAccept(), body());
  readonly apiSecureMessagingMessagePost = this.operation('POST /api/secure-messaging/message', noAccept(), body());
}
