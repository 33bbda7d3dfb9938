import { Injectable, NgModule } from '@angular/core';
import { type PreloadingStrategy, provideRouter, type Route, withPreloading, withRouterConfig } from '@angular/router';
import { catchError, EMPTY, type Observable, switchMap, timer } from 'rxjs';
import { rootRoutes } from './root-routes';

/** Loads the other rooms of the app once the first screen has had the phone to itself. */
@Injectable({ providedIn: 'root' })
export class PreloadLater implements PreloadingStrategy {
  preload(_route: Route, load: () => Observable<unknown>): Observable<unknown> {
    return timer(3000).pipe(
      switchMap(load),
      catchError(() => EMPTY), // without a connection it loads when somebody goes there
    );
  }
}

@NgModule({
  providers: [
    provideRouter(rootRoutes, withPreloading(PreloadLater), withRouterConfig({ onSameUrlNavigation: 'reload' })),
  ],
})
export class AppRoutingModule {}
