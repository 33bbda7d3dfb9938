import { HttpClient, type HttpResponse } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { Observable } from 'rxjs';
import { PortalApiConfiguration } from '../../api/portal/portal-client';
import { NotFoundError } from '../../base/errors/errors';
import { appEnvironment } from '../../core/config/environment';

/** Fetches raw files from the patient portal, always at the built-in address. */
@Injectable({ providedIn: 'root' })
export class PortalFileClient {
  private readonly httpClient = inject(HttpClient);
  private readonly withCredentials = inject(PortalApiConfiguration, { optional: true })?.withCredentials ?? false;

  get(segments: readonly string[]): Observable<HttpResponse<Blob>> {
    // Browsers resolve "." and ".." even when encoded: the request would go elsewhere.
    if (segments.some((segment) => ['.', '..'].includes(segment))) throw new Error('Not the name of a file');
    const base = appEnvironment.API_BASE_PATH.replace(/\/$/, '');
    return this.httpClient.get(`${base}/${segments.map(encodeURIComponent).join('/')}`, {
      observe: 'response',
      responseType: 'blob',
      withCredentials: this.withCredentials,
    });
  }
}

/** The file that an answer holds. Without one, the practice doesn't have the file. */
export function fileIn({ body }: HttpResponse<Blob>): Blob {
  if (!body) throw new NotFoundError();
  return body;
}
