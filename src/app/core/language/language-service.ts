import { inject, Injectable, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, finalize, type Observable } from 'rxjs';
import { StorageHelper } from '../storage/storage-helper';
import { defaultLanguage } from './languages';

/** The language that the person reads the app in; it stays with the device. */
@Injectable({ providedIn: 'root' })
export class LanguageService {
  private readonly storage = inject(StorageHelper);
  private readonly translate = inject(TranslateService);
  private readonly language = new BehaviorSubject<string>(defaultLanguage);
  readonly languageChanged = this.language.asObservable();
  /** False while the first dictionary travels: until then there are only keys to show. */
  readonly hasTexts = signal(false);

  constructor() {
    this.getCurrentLanguage().subscribe((code) => {
      this.language.next(code ?? defaultLanguage);
    });
  }

  updateLanguage(code: string): void {
    this.storage.store(StorageHelper.languageKey, code).subscribe();
    this.translate
      .use(code)
      .pipe(
        finalize(() => {
          this.hasTexts.set(true);
        }),
      )
      .subscribe({ error: () => undefined }); // the keys are better than nothing
    document.documentElement.lang = code;
    this.language.next(code);
  }

  getCurrentLanguage(): Observable<string | null> {
    return this.storage.get<string>(StorageHelper.languageKey);
  }

  setDefault(): void {
    this.updateLanguage(defaultLanguage);
  }
}
