import { inject, Injectable, Injector } from '@angular/core';
import { defer, type Observable, switchMap } from 'rxjs';
import type { AuthService } from './auth-service';

/** Loads `AuthService` when it is first needed, because the first screen doesn't need it. */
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
