import { HttpClient, HttpContext } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import { filter, type Observable, throwIfEmpty } from 'rxjs';
import { isForeign } from '../pipeline/maintenance-interceptor';

/** Fetches dictionaries. They lie beside the app: whether the practice's services are there says nothing about them. */
@Injectable()
export class DictionaryLoader implements TranslateLoader {
  private readonly http = inject(HttpClient);

  getTranslation(code: string): Observable<TranslationObject> {
    const context = new HttpContext().set(isForeign, true);
    return this.http
      .get<TranslationObject | null>(`./assets/i18n/${code}.json`, { context })
      .pipe(filter(Boolean), throwIfEmpty()); // so that it is asked for again
  }
}
