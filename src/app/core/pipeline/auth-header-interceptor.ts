import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { type Observable, switchMap } from 'rxjs';
import { isForeign } from '../../base/api/is-foreign';
import { AppSettingsService } from '../config/app-settings-service';
import { UserContextService } from '../session/user-context-service';

/** The services that get the access token; the scheduler cache doesn't. */
const serviceKeys = [
  'API_BASE_PATH',
  'SECURE_MESSAGING_API_BASE',
  'FORM_SERVICE_BASE_PATH',
  'NOTIFICATION_SERVICE_URL',
  'TELEHEALTH_WEB_API_BASE',
] as const;

/** Adds the access token to requests to our own services only. */
@Injectable({ providedIn: 'root' })
export class AuthHeaderInterceptor implements HttpInterceptor {
  private readonly settings = inject(AppSettingsService);
  private readonly userContext = inject(UserContextService);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (request.context.get(isForeign)) return next.handle(request);
    // Deferred, so that a request that is sent again carries the new token.
    return this.settings.get().pipe(
      switchMap((settings) => {
        const runtime = window.tarnelRuntimeConfig;
        const isOurs = serviceKeys.some((key) =>
          [settings[key], runtime?.[key]].some((base) => isUnder(request.url, base)),
        );
        if (!isOurs) return next.handle(request);
        const Authorization = `Bearer ${String(this.userContext.token)}`;
        return next.handle(request.clone({ setHeaders: { Authorization } }));
      }),
    );
  }
}

/** Whether an address is that of a service or lies below it. */
export function isUnder(address: string, base: string | null | undefined): boolean {
  const service = base ? resolve(base) : null;
  const asked = resolve(address);
  if (!asked || !service) return false;
  const path = service.pathname.replace(/\/$/, '');
  return asked.origin === service.origin && (asked.pathname === path || asked.pathname.startsWith(`${path}/`));
}

/** Null for a text that isn't an address: people can type a service's address in the settings. */
function resolve(address: string): URL | null {
  try {
    return new URL(address, document.baseURI);
  } catch {
    return null;
  }
}
