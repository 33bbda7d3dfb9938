/*
 * Chooses one time limit per request from its response type, address, method and headers, and
 * hands it to `timeout`. The clock starts again with each event, so a long transfer that reports
 * progress can last longer than the limit.
 */
import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable } from '@angular/core';
import { type Observable, timeout } from 'rxjs';
import { appEnvironment } from '../config/environment';

const longLivedRequestPaths = ['attachments', 'onboarding-complete', 'statement-bundles'];
const paymentMs = 120_000;

/** Cancels a request that makes no progress for a while. */
@Injectable({ providedIn: 'root' })
export class TimeoutInterceptor implements HttpInterceptor {
  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const isLong =
      request.responseType === 'blob' || longLivedRequestPaths.some((path) => request.urlWithParams.includes(path));
    // Comes before a `timeout` header, but not before `isLong`: a payment whose address contains
    // `attachments` gets the blob limit.
    const isPayment = request.method === 'POST' && request.url.endsWith('/payments');
    const usual = isPayment ? paymentMs : Number(request.headers.get('timeout') || appEnvironment.DEFAULT_TIMEOUT_MS);
    return next.handle(request).pipe(timeout(isLong ? appEnvironment.BLOB_FILE_TIMEOUT_MS : usual));
  }
}
