import { inject, Injectable } from '@angular/core';
import type { Action } from '@ngrx/store';
import { distinctUntilChanged, filter, map, merge, Observable, Subject, switchMap, take, takeWhile, tap } from 'rxjs';
import type { HubEvent } from '../realtime/hub-event';
import { TelehealthHubEvent } from '../realtime/telehealth-hub-event';
import { TelehealthActions } from './telehealth-actions';
import { TelehealthRealtimeNotificationService } from './telehealth-realtime-notification-service';
import { statusMeanings, TelehealthSessionStatus } from './telehealth-session-status';
import { TelehealthSelectors, TelehealthStore } from './telehealth-store';

/** What the hub tells about one visit. */
@Injectable({ providedIn: 'root' })
export class VisitNews {
  private readonly hub = inject(TelehealthRealtimeNotificationService);
  private readonly store = inject(TelehealthStore);
  private readonly status = this.store.selectSignal(TelehealthSelectors.status);
  /** Emits when the provider lets the patient in or refuses: the request to join has arrived then. */
  readonly answered$ = new Subject<void>();
  /** Emits once the patient waits for the provider's answer, which may have come before that. */
  private readonly whenWaiting$ = this.store.select(TelehealthSelectors.status).pipe(
    takeWhile((status) => statusMeanings[status].isAtDoor || status === TelehealthSessionStatus.Resuming),
    filter((status) => status === TelehealthSessionStatus.WaitingForApproval),
    take(1),
  );

  /** The hub's news, as actions for the store. */
  changes$(sessionId: string): Observable<Action> {
    return merge(
      this.hear(sessionId, TelehealthHubEvent.TelehealthSessionEnded).pipe(
        map(() => TelehealthActions.FORCED_LEAVE_MEETING()),
      ),
      this.hear(sessionId, TelehealthHubEvent.ProviderAdmittedOrDenied).pipe(
        tap(() => {
          this.answered$.next();
        }),
        switchMap(({ admittedRequestJoin: admitted = false }) =>
          this.whenWaiting$.pipe(map(() => TelehealthActions.ADMITTED_OR_DENIED({ admitted }))),
        ),
      ),
      this.hear(sessionId, TelehealthHubEvent.ChatRoomEnabled).pipe(
        map(() => TelehealthActions.ENABLE_WAIT_ROOM_CHAT({ chatEnabled: true })),
      ),
      this.hear(sessionId, TelehealthHubEvent.ProviderStarted).pipe(
        map(() => TelehealthActions.PROVIDER_STARTED_SESSION({ providerStarted: true })),
      ),
    );
  }

  /** Emits when the visit may have been started again, or the provider's answer may have been missed. */
  mayHaveChanged$(sessionId: string): Observable<unknown> {
    return merge(this.starts$(sessionId), this.hub.reconnected$).pipe(
      filter(() => statusMeanings[this.status()].isAtDoor),
    );
  }

  /** Emits when the provider starts the visit, or comes back into it. */
  starts$(sessionId: string): Observable<unknown> {
    return this.hear(sessionId, TelehealthHubEvent.TelehealthSessionStarted);
  }

  /**
   * Listens to the visit in the store, or to `sessionId` while there is none: when a guest waits, the provider may end
   * one visit and start the next.
   */
  private hear(sessionId: string, method: TelehealthHubEvent): Observable<HubEvent> {
    const hearAbout = (id: string) =>
      new Observable<HubEvent>((listener) => {
        const tell = (event: HubEvent) => {
          listener.next(event);
        };
        const callback = this.hub.subscribe(method, tell, { sessionId: id });
        return () => {
          this.hub.unsubscribe(method, callback);
        };
      });
    return this.store.select(TelehealthSelectors.activeSession).pipe(
      map((session) => session.sessionId || sessionId),
      distinctUntilChanged(),
      switchMap(hearAbout),
    );
  }
}
