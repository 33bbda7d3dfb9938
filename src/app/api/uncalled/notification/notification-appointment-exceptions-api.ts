/*
 * Declares three POSTs that report appointment exceptions as added, deleted or updated. Their body
 * has no name and is not wrapped in required, and no apiVersion is declared.
 */
import { Injectable } from '@angular/core';
import { body, noAccept } from '../../../base/api/rest-client';
import { NotificationClient } from './notification-client';

@Injectable({ providedIn: 'root' })
export class NotificationAppointmentExceptionsApi extends NotificationClient {
  readonly apiAppointmentExceptionsAddedPost = this.operation('POST /api/appointment-exceptions/added', noAccept(), body());
  readonly apiAppointmentExceptionsDeletedPost = this.operation('POST /api/appointment-exceptions/deleted', noAccept(), body());
  readonly apiAppointmentExceptionsUpdatedPost = this.operation('POST /api/appointment-exceptions/updated', noAccept(), body());
}
