import { inject, Injectable } from '@angular/core';
import { defer, filter, forkJoin, interval, merge, type Observable, startWith, switchMap, takeUntil, tap } from 'rxjs';
import { minutesToMs } from '../../../../base/helpers/date-helpers';
import { AppLogger } from '../../../../core/logging/app-logger';
import { retryForAMinute } from '../../realtime/reconnect-policy';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { waitRoomRefreshMinutes } from '../../visits/telehealth-constants';
import { TelehealthRealtimeNotificationService } from '../../visits/telehealth-realtime-notification-service';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';

/** Asks the practice whether the provider has come: the news from the hub may have been missed. */
@Injectable({ providedIn: 'root' })
export class WaitingRoomRefresh {
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly hub = inject(TelehealthRealtimeNotificationService);
  private readonly store = inject(TelehealthStore);
  private readonly logger = inject(AppLogger);

  /** Asks at once, then every few minutes and after each lost connection, until the provider has started. */
  setupInitWaitRoomChat(sessionId: string): Observable<unknown> {
    const providerStarted$ = this.store
      .select(TelehealthSelectors.waitRoom)
      .pipe(filter(({ providerStarted }) => providerStarted));
    return merge(interval(minutesToMs(waitRoomRefreshMinutes)), this.hub.reconnected$).pipe(
      takeUntil(providerStarted$),
      startWith(null),
      switchMap(() => this.refresh(sessionId)),
    );
  }

  /** Ignores "not started" and "no chat" in the answers: the hub may have reported the opposite meanwhile. */
  private refresh(sessionId: string): Observable<unknown> {
    return defer(() =>
      forkJoin([
        this.sessions.isChatEnabled(sessionId),
        this.sessions.isProviderStarted(sessionId),
        this.sessions.getSessionParticipantSummary(sessionId),
      ]),
    ).pipe(
      tap({
        next: ([chatEnabled, providerStarted, participants]) => {
          if (chatEnabled) this.store.dispatch(TelehealthActions.ENABLE_WAIT_ROOM_CHAT({ chatEnabled }));
          if (providerStarted) this.store.dispatch(TelehealthActions.PROVIDER_STARTED_SESSION({ providerStarted }));
          this.store.dispatch(TelehealthActions.UPDATE_EXTERNAL_PARTICIPANTS({ participants }));
        },
        error: (failure: unknown) => {
          this.logger.warn('Error refreshing the waiting room', failure);
        },
      }),
      retryForAMinute(), // the next regular question comes only after minutes
    );
  }
}
