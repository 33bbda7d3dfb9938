/*
 * Watches failures on their way back and reports a 503 to `MaintenanceService`, with the window
 * read from its body. The failure itself goes on unchanged. This must run closer to the server
 * than `UnauthorizedInterceptor`, which replaces a 503 with a plain `Error` that has no status.
 */
import {
  HttpErrorResponse,
  type HttpEvent,
  type HttpHandler,
  type HttpInterceptor,
  type HttpRequest,
} from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import { isForeign } from '../../base/api/is-foreign';
import { MaintenanceService, type MaintenanceWindow } from './maintenance-service';

/** Puts the app into maintenance when one of the practice's services answers 503. */
@Injectable({ providedIn: 'root' })
export class MaintenanceInterceptor implements HttpInterceptor {
  private readonly maintenance = inject(MaintenanceService);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    return next.handle(request).pipe(
      tap({
        error: (failure: unknown) => {
          if (failure instanceof HttpErrorResponse && failure.status === 503 && !request.context.get(isForeign)) {
            this.maintenance.setMaintenanceMode(true, windowOf(failure.error));
          }
        },
      }),
    );
  }
}

/**
 * Undefined for an empty or text body, so that the window announced before stays. An object
 * replaces that window, with empty texts for fields it lacks.
 */
function windowOf(body: unknown): MaintenanceWindow | undefined {
  if (!body || typeof body !== 'object') return undefined;
  const { message, windowStart, windowEnd } = body as { message?: string; windowStart?: string; windowEnd?: string };
  return { customMessage: message || '', windowStart: windowStart || '', windowEnd: windowEnd || '' };
}
