import { inject, Injectable, Injector } from '@angular/core';
import { defer, type Observable, switchMap } from 'rxjs';
import { GuestPass } from './core/session/guest-pass';

/** Loads the guests' service only when a guest's token has run out. */
@Injectable({ providedIn: 'root' })
export class LazyGuestPass extends GuestPass {
  private readonly injector = inject(Injector);

  renew(): Observable<boolean> {
    return defer(() => import('./features/telehealth/visits/telehealth-guest-service')).pipe(
      switchMap(({ TelehealthGuestService }) => this.injector.get(TelehealthGuestService).renew()),
    );
  }
}
