/*
 * Declares the POSTs that report appointment events, from adding and deleting to copay and
 * documentation changes. They share one shape, noAccept with an unnamed optional body, so the
 * route alone tells the events apart.
 */
import { Injectable } from '@angular/core';
import { body, noAccept } from '../../../base/api/rest-client';
import { NotificationClient } from './notification-client';

@Injectable({ providedIn: 'root' })
export class NotificationAppointmentsApi extends NotificationClient {
  readonly apiAppointmentsAddedPost = this.operation('POST /api/appointments/added', noAccept(), body());
  readonly apiAppointmentsAutoCopayPlanChangedPost = this.operation('POST /api/appointments/auto-copay-plan-changed', noAccept(), body());
  readonly apiAppointmentsAutoCopaySettingChangedPost = this.operation('POST /api/appointments/auto-copay-setting-changed', noAccept(), body());
  readonly apiAppointmentsDeletedPost = this.operation('POST /api/appointments/deleted', noAccept(), body());
  /**
   * Detaching is reported on its own route, separate from deleting.
   */
  readonly apiAppointmentsDetachedPost = this.operation('POST /api/appointments/detached', noAccept(), body());
  readonly apiAppointmentsDocumentationStatusChangedPost = this.operation('POST /api/appointments/documentation-status-changed', noAccept(), body());
  /**
   * A provider change has a route of its own beside the general updated one.
   */
  readonly apiAppointmentsProviderUpdatedPost = this.operation('POST /api/appointments/provider-updated', noAccept(), body());
  readonly apiAppointmentsUpdatedPost = this.operation('POST /api/appointments/updated', noAccept(), body());
}
