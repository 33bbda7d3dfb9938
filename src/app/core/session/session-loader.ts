import { inject, Injectable, Injector } from '@angular/core';
import { defer, type Observable, switchMap } from 'rxjs';
import type { AuthService } from './auth-service';

/** Brings the session service when it is first needed: the first screen neither signs in nor out. */
@Injectable({ providedIn: 'root' })
export class SessionLoader {
  private readonly injector = inject(Injector);

  async load(): Promise<AuthService> {
    const { AuthService } = await import('./auth-service');
    return this.injector.get(AuthService);
  }

  use<T>(step: (auth: AuthService) => Observable<T>): Observable<T> {
    return defer(() => this.load()).pipe(switchMap(step));
  }
}
