/*
 * Declares one POST that reports a completed job, with an optional body and noAccept.
 */
import { Injectable } from '@angular/core';
import { body, noAccept } from '../../../base/api/rest-client';
import { NotificationClient } from './notification-client';

@Injectable({ providedIn: 'root' })
export class NotificationJobNotificationApi extends NotificationClient {
  readonly apiJobNotificationJobCompletedPost = this.operation('POST /api/job-notification/job-completed', noAccept(), body());
}
