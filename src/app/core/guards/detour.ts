import { inject, Injectable } from '@angular/core';
import type { Params } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { map, type Observable } from 'rxjs';
import { appRoutePaths } from '../routes/app-route-paths';
import { SessionLoader } from '../session/session-loader';

/** Leads to another page than the requested one, for guards that refuse it. */
@Injectable({ providedIn: 'root' })
export class Detour {
  private readonly navigation = inject(NavController);
  private readonly session = inject(SessionLoader);

  sendTo(url: string, query: Params = {}): false {
    void this.navigation.navigateRoot(url, { queryParams: query });
    // Sets the direction again, because Ionic forgets it when the refused navigation ends: "back" would lead to older
    // pages.
    this.navigation.setDirection('root');
    return false;
  }

  /** Signs out first, because people with a session can't open the sign-in page. */
  signOut(): Observable<false> {
    return this.session.use((auth) => auth.logOut$(false)).pipe(map(() => this.sendTo(appRoutePaths.login)));
  }
}
