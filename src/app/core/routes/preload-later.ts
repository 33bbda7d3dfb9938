import { inject, Injectable } from '@angular/core';
import type { PreloadingStrategy, Route } from '@angular/router';
import { defer, EMPTY, firstValueFrom, type Observable } from 'rxjs';
import { LoadAhead } from './load-ahead';

/** Loads the other rooms of the app once the first screen has had the phone to itself, but none that says `preload: false`. */
@Injectable({ providedIn: 'root' })
export class PreloadLater implements PreloadingStrategy {
  private readonly loadAhead = inject(LoadAhead);

  preload(route: Route, load: () => Observable<unknown>): Observable<unknown> {
    if (route.data?.['preload'] === false) return EMPTY;
    return defer(() => this.loadAhead.rest(() => firstValueFrom(load())));
  }
}
