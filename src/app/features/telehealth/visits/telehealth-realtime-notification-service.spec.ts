/*
 * Checks that a subscription limited to a session calls its callback just for events with that
 * session's id, while one without a session registers the callback itself. The base `subscribe` is
 * replaced by a spy that collects the handlers, so the test can call them without a hub.
 */
import { TestBed } from '@angular/core/testing';
import { ConfigService } from '../../../core/config/config-service';
import { AppLogger } from '../../../core/logging/app-logger';
import { AccessTokenProvider } from '../../../core/session/access-token-provider';
import type { HubCallback } from '../realtime/hub-event';
import { RealtimeNotificationsServiceV2 } from '../realtime/realtime-notifications-service-v2';
import { TelehealthRealtimeNotificationService } from './telehealth-realtime-notification-service';

it('passes on what concerns the session asked for, each time through a handler of its own', () => {
  const registered: HubCallback[] = [];
  vi.spyOn(RealtimeNotificationsServiceV2.prototype, 'subscribe').mockImplementation((_, handler) => {
    registered.push(handler);
    return handler;
  });
  TestBed.configureTestingModule({
    providers: [AppLogger, ConfigService, AccessTokenProvider].map((provide) => ({
      provide,
      useValue: { config: {} },
    })),
  });
  const hub = TestBed.inject(TelehealthRealtimeNotificationService);
  const heard = vi.fn();
  const handles = [
    hub.subscribe('ProviderStarted', heard),
    hub.subscribe('ProviderStarted', heard, { sessionId: 'a' }),
    hub.subscribe('ProviderStarted', heard, { sessionId: 'a' }),
  ];
  expect(handles).toEqual(registered);
  // The last two share a callback and a session but must get separate wrappers: a shared one would
  // make this 2.
  expect(new Set(handles).size).toBe(3);
  // 'b' and a missing id both differ from 'a', so one call of the three gets through.
  for (const event of [{ id: 'a' }, { id: 'b' }, {}]) handles[1]?.(event);
  expect(heard.mock.calls).toEqual([[{ id: 'a' }]]);
  vi.restoreAllMocks();
});
