import { Injectable } from '@angular/core';
import type { HubCallback } from '../realtime/hub-event';
import { RealtimeNotificationsServiceV2 } from '../realtime/realtime-notifications-service-v2';

/** The app's only connection to the hub. A subscription can be limited to a single session. */
@Injectable({ providedIn: 'root' })
export class TelehealthRealtimeNotificationService extends RealtimeNotificationsServiceV2 {
  override subscribe(
    methodName: string,
    callback: HubCallback,
    { sessionId }: { readonly sessionId?: string } = {},
  ): HubCallback {
    if (!sessionId) return super.subscribe(methodName, callback);
    return super.subscribe(methodName, (event) => {
      if (event.id === sessionId) callback(event);
    });
  }
}
