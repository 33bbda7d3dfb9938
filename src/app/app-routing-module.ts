import { inject, Injectable, NgModule } from '@angular/core';
import { type PreloadingStrategy, provideRouter, type Route, withPreloading, withRouterConfig } from '@angular/router';
import { defer, EMPTY, firstValueFrom, type Observable } from 'rxjs';
import { LoadAhead } from './core/routes/load-ahead';
import { rootRoutes } from './root-routes';

/** Loads the other rooms of the app once the first screen has had the phone to itself, but none that says `preload: false`. */
@Injectable({ providedIn: 'root' })
export class PreloadLater implements PreloadingStrategy {
  private readonly loadAhead = inject(LoadAhead);

  preload(route: Route, load: () => Observable<unknown>): Observable<unknown> {
    if (route.data?.['preload'] === false) return EMPTY;
    return defer(() => this.loadAhead.rest(() => firstValueFrom(load())));
  }
}

@NgModule({
  providers: [
    provideRouter(rootRoutes, withPreloading(PreloadLater), withRouterConfig({ onSameUrlNavigation: 'reload' })),
  ],
})
export class AppRoutingModule {}
