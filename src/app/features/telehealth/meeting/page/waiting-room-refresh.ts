/*
 * Polls the practice about a waiting visit and writes the answers to the store. Nothing runs until
 * the caller subscribes; then one request goes out, and the timer starts only after it has
 * completed. The polling ends when the store says that the provider has started, whoever put that
 * there, or when the caller unsubscribes.
 */
import { inject, Injectable } from '@angular/core';
import {
  catchError,
  concat,
  defer,
  EMPTY,
  exhaustMap,
  filter,
  forkJoin,
  interval,
  type Observable,
  takeUntil,
  tap,
} from 'rxjs';
import { minutesToMs } from '../../../../base/helpers/date-helpers';
import { AppLogger } from '../../../../core/logging/app-logger';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { waitRoomRefreshMinutes } from '../../visits/telehealth-constants';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';

/** Asks the practice whether the provider has come: the news from the hub may have been missed. */
@Injectable({ providedIn: 'root' })
export class WaitingRoomRefresh {
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly store = inject(TelehealthStore);
  private readonly logger = inject(AppLogger);

  /** At once, and then again and again until the provider has started. */
  setupInitWaitRoomChat(sessionId: string): Observable<unknown> {
    const providerStarted$ = this.store
      .select(TelehealthSelectors.waitRoom)
      .pipe(filter(({ providerStarted }) => providerStarted));
    // `takeUntil` stands before `exhaustMap`, so a start of the provider stops further ticks but
    // lets a running request finish. Ticks that come during a request are dropped, which keeps
    // answers from overlapping.
    const later$ = interval(minutesToMs(waitRoomRefreshMinutes)).pipe(
      takeUntil(providerStarted$),
      exhaustMap(() => this.refresh(sessionId)),
    );
    return concat(this.refresh(sessionId), later$);
  }

  /** Only ever says yes: what the hub has told meanwhile stays. */
  private refresh(sessionId: string): Observable<unknown> {
    // `forkJoin` hands on the answers together, so if one call fails, none of the three is stored.
    // `defer` also turns an exception thrown while making the calls into an error for
    // `catchError`.
    return defer(() =>
      forkJoin([
        this.sessions.isChatEnabled(sessionId),
        this.sessions.isProviderStarted(sessionId),
        this.sessions.getSessionParticipantSummary(sessionId),
      ]),
    ).pipe(
      tap(([chatEnabled, providerStarted, participants]) => {
        if (chatEnabled) this.store.dispatch(TelehealthActions.ENABLE_WAIT_ROOM_CHAT({ chatEnabled }));
        if (providerStarted) this.store.dispatch(TelehealthActions.PROVIDER_STARTED_SESSION({ providerStarted }));
        this.store.dispatch(TelehealthActions.UPDATE_EXTERNAL_PARTICIPANTS({ participants }));
      }),
      catchError((failure: unknown) => {
        this.logger.warn('Error refreshing the waiting room', failure);
        // Completes instead of failing: otherwise one failed request would end the polling, and a
        // failed first one would keep the timer from starting.
        return EMPTY;
      }),
    );
  }
}
