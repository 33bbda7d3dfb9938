import { inject, Injectable, Injector } from '@angular/core';
import { defer, type Observable, switchMap } from 'rxjs';
import { GuestPass } from './core/session/guest-pass';

/** Brings what guests need when the first token of one has run out. */
@Injectable({ providedIn: 'root' })
export class LazyGuestPass extends GuestPass {
  private readonly injector = inject(Injector);

  renew(): Observable<boolean> {
    return defer(() => import('./features/telehealth/guest/telehealth-guest-service')).pipe(
      switchMap(({ TelehealthGuestService }) => this.injector.get(TelehealthGuestService).renew()),
    );
  }
}
