import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { map, type Observable, switchMap } from 'rxjs';
import { AppSettingsService } from '../config/app-settings-service';
import { StorageHelper } from '../storage/storage-helper';
import { isForeign } from './maintenance-interceptor';

/** The services that get the access token. The scheduler cache is none of them. */
const serviceKeys = [
  'API_BASE_PATH',
  'SECURE_MESSAGING_API_BASE',
  'FORM_SERVICE_BASE_PATH',
  'NOTIFICATION_SERVICE_URL',
  'TELEHEALTH_WEB_API_BASE',
] as const;

/** Tells our own services, and nobody else, who is asking. */
@Injectable()
export class AuthHeaderInterceptor implements HttpInterceptor {
  private readonly settings = inject(AppSettingsService);
  private readonly storage = inject(StorageHelper);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    if (request.context.get(isForeign)) return next.handle(request); // at once: the first screen waits for its dictionary
    return this.settings.get().pipe(
      switchMap((settings) => {
        const runtime = window.tarnelRuntimeConfig;
        const isOurs = serviceKeys.some((key) =>
          [settings[key], runtime?.[key]].some((base) => isUnder(request.url, base)),
        );
        if (!isOurs) return next.handle(request);
        return this.storage.get(StorageHelper.tokenKey).pipe(
          map((token) => request.clone({ setHeaders: { Authorization: `Bearer ${String(token)}` } })),
          switchMap((signed) => next.handle(signed)),
        );
      }),
    );
  }
}

/** Whether an address belongs to a service: the same origin, and the service's path or one below it. */
export function isUnder(address: string, base: string | null | undefined): boolean {
  const service = base ? resolve(base) : null;
  const asked = resolve(address);
  if (!asked || !service) return false;
  const path = service.pathname.replace(/\/$/, '');
  return asked.origin === service.origin && (asked.pathname === path || asked.pathname.startsWith(`${path}/`));
}

/** Nothing for what is no address: a service's may have been typed by hand. */
function resolve(address: string): URL | null {
  try {
    return new URL(address, document.baseURI);
  } catch {
    return null;
  }
}
