/*
 * Declares one POST that reports a changed clinical note status, with an optional body and
 * noAccept.
 */
import { Injectable } from '@angular/core';
import { body, noAccept } from '../../../base/api/rest-client';
import { NotificationClient } from './notification-client';

@Injectable({ providedIn: 'root' })
export class NotificationClinicalNoteApi extends NotificationClient {
  readonly apiClinicalNoteStatusChangedPost = this.operation('POST /api/clinical-note/status-changed', noAccept(), body());
}
