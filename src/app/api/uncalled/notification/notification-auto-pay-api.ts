/*
 * Declares one POST that reports a completed auto-copay batch enrollment, with an optional body
 * and noAccept.
 */
import { Injectable } from '@angular/core';
import { body, noAccept } from '../../../base/api/rest-client';
import { NotificationClient } from './notification-client';

@Injectable({ providedIn: 'root' })
export class NotificationAutoPayApi extends NotificationClient {
  readonly apiAutoPayAutoCopayBatchEnrollmentCompletedPost = this.operation('POST /api/auto-pay/auto-copay-batch-enrollment-completed', noAccept(), body());
}
