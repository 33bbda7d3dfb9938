/*
 * Declares a single POST operation for provider check-in, with a body descriptor and `noAccept()`
 * as its response setting.
 */
import { Injectable } from '@angular/core';
import { body, noAccept } from '../../../base/api/rest-client';
import { NotificationClient } from './notification-client';

@Injectable({ providedIn: 'root' })
export class NotificationProvidersApi extends NotificationClient {
  readonly apiProvidersCheckinPost = this.operation('POST /api/providers/checkin', noAccept(), body());
}
