import { HttpClient, HttpContext } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import type { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import { filter, type Observable, throwIfEmpty } from 'rxjs';
import { isForeign } from '../../base/api/is-foreign';

/** Loads dictionaries. They are files of the app, so a failure says nothing about the practice's services. */
@Injectable()
export class DictionaryLoader implements TranslateLoader {
  private readonly http = inject(HttpClient);

  getTranslation(code: string): Observable<TranslationObject> {
    const context = new HttpContext().set(isForeign, true);
    return this.http
      .get<TranslationObject | null>(`./assets/i18n/${code}.json`, { context })
      .pipe(filter(Boolean), throwIfEmpty()); // an empty answer fails, so that it is requested again
  }
}
