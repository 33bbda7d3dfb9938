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
import { whenCodeIsInReach } from '../connection/code-in-reach';
import { OpenRequests } from '../requests/open-requests';
import { LoadAhead } from './load-ahead';

/** A page asks for its data a moment after it has opened. */
const moment = 100;

/**
 * Loads the other rooms of the app once the first screen has had the phone to itself: one after the other, and none while
 * a page opens or waits for an answer. A room that somebody opens comes at once, whatever stands here.
 * `data: { preload: 'last' }` lets all others go first, `false` leaves a room out.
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

  /** The rooms inside one that has just come: the router has done with it only when it has them, too. */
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
      await whenCodeIsInReach(); // it may have been lost since the room before
      const load = this.first.shift() ?? this.last.pop(); // what was found last is nearer to who is signed in
      if (load) await firstValueFrom(merge(load(), this.found$));
    }
    this.isLoading = false;
  }
}
