/*
 * Counts a request as open while it runs, and turns refusals into typed errors on the way back.
 * The count goes up before the request is passed on, and only failures whose status is in
 * `errorTypes` are replaced.
 */
import {
  HttpErrorResponse,
  type HttpEvent,
  type HttpHandler,
  type HttpInterceptor,
  type HttpRequest,
} from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { catchError, finalize, type Observable } from 'rxjs';
import { BadRequestError, ForbiddenError, NotFoundError } from '../../base/errors/errors';
import { OpenRequests } from '../routes/open-requests';

const errorTypes: Readonly<Record<number, new (failure: unknown) => Error>> = {
  400: BadRequestError,
  403: ForbiddenError,
  404: NotFoundError,
};

/** The first of the interceptors. Gives refusals their own types, which screens tell apart. */
@Injectable({ providedIn: 'root' })
export class LeadInterceptor implements HttpInterceptor {
  private readonly openRequests = inject(OpenRequests);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    this.openRequests.add(1);
    return next.handle(request).pipe(
      catchError((failure: unknown) => {
        // A 404 becomes a `NotFoundError`. Status 0 or 409 has no entry, so that failure goes on
        // unchanged, as does an error that another interceptor has already made.
        const type = failure instanceof HttpErrorResponse ? errorTypes[failure.status] : undefined;
        throw type ? new type(failure) : failure;
      }),
      finalize(() => {
        // Runs after success, failure and cancellation alike; without it the count would stay too
        // high.
        this.openRequests.add(-1);
      }),
    );
  }
}
