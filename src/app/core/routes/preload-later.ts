import { computed, inject, Injectable } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { type PreloadingStrategy, type Route, Router } from '@angular/router';
import {
  defer,
  EMPTY,
  filter,
  firstValueFrom,
  lastValueFrom,
  map,
  merge,
  type Observable,
  of,
  shareReplay,
  Subject,
  switchMap,
  timer,
} from 'rxjs';
import { whenCodeIsInReach } from '../../base/helpers/code-in-reach';
import { LoadAhead } from './load-ahead';
import { OpenRequests } from './open-requests';

/** In milliseconds: a page requests its data a moment after it has opened. */
const moment = 100;

/**
 * Preloads the lazy routes one after another, after the first screen, and never while a page opens or waits for an
 * answer. `data: { preload: 'last' }` puts a route behind all others, `false` leaves it out.
 */
@Injectable({ providedIn: 'root' })
export class PreloadLater implements PreloadingStrategy {
  private readonly loadAhead = inject(LoadAhead);
  private readonly router = inject(Router);
  private readonly openRequests = inject(OpenRequests);
  private readonly isBusy = computed(() => this.router.currentNavigation() !== null || this.openRequests.count() > 0);
  private readonly isCalm$ = toObservable(this.isBusy).pipe(
    switchMap((isBusy) => (isBusy ? of(false) : timer(moment).pipe(map(() => true)))),
    shareReplay(1),
  );

  /**
   * Emits when a loaded route has lazy routes inside: the router ends the outer load only after them, so `loadAll` must
   * not wait for it.
   */
  private readonly found$ = new Subject<void>();
  private readonly first: (() => Promise<unknown>)[] = [];
  private readonly last: (() => Promise<unknown>)[] = [];
  private isLoading = false;

  preload({ data }: Route, load: () => Observable<unknown>): Observable<unknown> {
    const when: unknown = data?.['preload'];
    if (when === false) return EMPTY;
    return defer(() => this.loadAhead.rest(() => this.inTurn(load, when === 'last' ? this.last : this.first)));
  }

  private inTurn(load: () => Observable<unknown>, queue: (() => Promise<unknown>)[]): Promise<unknown> {
    return new Promise((resolve, reject) => {
      queue.push(() => lastValueFrom(load(), { defaultValue: null }).then(resolve, reject));
      this.found$.next();
      void this.loadAll();
    });
  }

  private async loadAll(): Promise<void> {
    if (this.isLoading) return;
    this.isLoading = true;
    while (this.first.length + this.last.length > 0) {
      await firstValueFrom(this.isCalm$.pipe(filter(Boolean)));
      await whenCodeIsInReach(); // the connection may be gone since the last route
      const load = this.first.shift() ?? this.last.pop(); // the newest first: it belongs to what the patient has opened
      if (load) await firstValueFrom(merge(load(), this.found$));
    }
    this.isLoading = false;
  }
}
