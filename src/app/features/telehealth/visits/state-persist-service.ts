import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  concatMap,
  EMPTY,
  firstValueFrom,
  interval,
  type Observable,
  startWith,
  Subscription,
  switchMap,
  take,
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
    this.watching = combineLatest([status$, waitRoom$, halfHours$])
      // One after another: a visit that ends while it is being saved must still be removed.
      .pipe(concatMap(([status]) => this.followVisit(status)))
      .subscribe();
  }

  reset(): void {
    this.watching.unsubscribe();
  }

  /** @uncalled */
  async shouldResume(): Promise<boolean> {
    const status = await firstValueFrom(this.store.select(TelehealthSelectors.status));
    return status === TelehealthSessionStatus.Resuming;
  }

  async restoreStateDataIfAny(): Promise<void> {
    const saved = await firstValueFrom(this.savedVisit.read<Partial<TelehealthState>>());
    if (!saved?.activeSession) return;
    const { activeSession } = saved;
    if (!activeSession.guestId) this.authService.refresh().subscribe({ error: () => undefined }); // not awaited
    this.store.dispatch(TelehealthActions.RESUME_MEETING({ ...initialTelehealthState, ...saved, activeSession }));
  }

  cleanupStorage(): Observable<unknown> {
    return this.savedVisit.remove();
  }

  private followVisit(status: TelehealthSessionStatus): Observable<unknown> {
    const { savedVisit } = statusMeanings[status];
    if (savedVisit === 'kept') return EMPTY;
    if (savedVisit === 'removed') return this.cleanupStorage();
    return this.store.select(TelehealthSelectors.state).pipe(
      take(1),
      switchMap((state) => this.savedVisit.store(state)),
    );
  }
}
