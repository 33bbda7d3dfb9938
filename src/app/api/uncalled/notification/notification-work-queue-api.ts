/*
 * Declares three work-queue POST operations that differ only in their route, each with a body and
 * `noAccept()`.
 */
import { Injectable } from '@angular/core';
import { body, noAccept } from '../../../base/api/rest-client';
import { NotificationClient } from './notification-client';

@Injectable({ providedIn: 'root' })
export class NotificationWorkQueueApi extends NotificationClient {
  readonly apiWorkQueueBatchEligibilityCheckCompletedPost = this.operation('POST /api/work-queue/batch-eligibility-check-completed', noAccept(), body());
  /**
   * Concerns a report queue item, while `work-queue/status-changed` below is a route of its own.
   */
  readonly apiWorkQueueReportQueueItemStatusChangedPost = this.operation('POST /api/work-queue/report-queue-item-status-changed', noAccept(), body());
  readonly apiWorkQueueStatusChangedPost = this.operation('POST /api/work-queue/status-changed', noAccept(), body());
}
