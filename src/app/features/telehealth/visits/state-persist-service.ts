import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  defer,
  firstValueFrom,
  interval,
  type Observable,
  of,
  startWith,
  Subscription,
  withLatestFrom,
} from 'rxjs';
import { minutesToMs } from '../../../base/helpers/date-helpers';
import { AuthService } from '../../../core/session/auth-service';
import { SavedVisit } from '../../../core/session/saved-visit';
import { TelehealthActions } from './telehealth-actions';
import { statusMeanings, TelehealthSessionStatus } from './telehealth-session-status';
import { initialTelehealthState, type TelehealthState } from './telehealth-state';
import { TelehealthSelectors, TelehealthStore } from './telehealth-store';

/** Saves a running visit on the device: the patient can return to it if the phone has closed the app. */
@Injectable({ providedIn: 'root' })
export class StatePersistService {
  private readonly store = inject(TelehealthStore);
  private readonly savedVisit = inject(SavedVisit);
  private readonly authService = inject(AuthService);
  private watching = Subscription.EMPTY;

  /** Saves the visit when its status changes, until `reset`. */
  init(): void {
    this.reset();
    const status$ = this.store.select(TelehealthSelectors.status);
    // Says whether the provider has started the visit.
    const waitRoom$ = this.store.select(TelehealthSelectors.waitRoom);
    // Saves the visit again every half hour: a saved visit is only valid for three hours.
    const halfHours$ = interval(minutesToMs(30)).pipe(startWith(undefined));
    const state$ = this.store.select(TelehealthSelectors.state);
    this.watching = combineLatest([status$, waitRoom$, halfHours$])
      .pipe(withLatestFrom(state$))
      .subscribe(([[status], state]) => {
        const { savedVisit } = statusMeanings[status];
        if (savedVisit === 'removed') this.savedVisit.remove();
        else if (savedVisit !== 'kept') this.savedVisit.store(state);
      });
  }

  reset(): void {
    this.watching.unsubscribe();
  }

  /** @uncalled */
  async shouldResume(): Promise<boolean> {
    const status = await firstValueFrom(this.store.select(TelehealthSelectors.status));
    return status === TelehealthSessionStatus.Resuming;
  }

  restoreStateDataIfAny(): Promise<void> {
    const saved = this.savedVisit.read() as Partial<TelehealthState> | null;
    if (!saved?.activeSession) return Promise.resolve();
    const { activeSession } = saved;
    if (!activeSession.guestId) this.authService.refresh().subscribe({ error: () => undefined }); // not awaited
    this.store.dispatch(TelehealthActions.RESUME_MEETING({ ...initialTelehealthState, ...saved, activeSession }));
    return Promise.resolve();
  }

  cleanupStorage(): Observable<unknown> {
    return defer(() => {
      this.savedVisit.remove();
      return of(null);
    });
  }
}
