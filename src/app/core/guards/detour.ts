import { inject, Injectable } from '@angular/core';
import type { Params } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { type Observable, of, switchMap } from 'rxjs';
import { appRoutePaths } from '../routes/app-route-paths';
import { SessionLoader } from '../session/session-loader';

/** Leads to another page than the one that was asked for: a guard's "no". */
@Injectable({ providedIn: 'root' })
export class Detour {
  private readonly navigation = inject(NavController);
  private readonly session = inject(SessionLoader);

  sendTo(url: string, query: Params = {}): Observable<false> {
    void this.navigation.navigateRoot(url, { queryParams: query });
    // Again: with the navigation that ends here Ionic forgets it, and "back" would lead to pages that are over.
    this.navigation.setDirection('root');
    return of(false);
  }

  /** To the sign-in page, which sends everybody back who is still signed in. */
  signOut(): Observable<false> {
    return this.session.use((auth) => auth.logOut$(false)).pipe(switchMap(() => this.sendTo(appRoutePaths.login)));
  }
}
