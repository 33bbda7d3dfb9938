import { inject, Injectable, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { loader } from '../../base/feedback/loader-service';
import { StorageHelper } from '../storage/storage-helper';
import { defaultLanguage, languages } from './languages';

/** The language that the person reads the app in; it stays with the device. */
@Injectable({ providedIn: 'root' })
export class LanguageService {
  private readonly storage = inject(StorageHelper);
  private readonly translate = inject(TranslateService);
  private readonly language = new BehaviorSubject<string>(defaultLanguage);
  readonly languageChanged = this.language.asObservable();
  /** False while the first dictionary travels. Until then the page's own words show, if it takes long. */
  readonly hasTexts = signal(false);

  constructor() {
    this.translate.onLangChange.subscribe(({ lang }) => {
      document.documentElement.lang = lang;
    });
    loader.translate = (text) => this.translate.instant(text) as string;
  }

  /** Takes up the language that the app was last read in. */
  start(): void {
    this.getCurrentLanguage().subscribe((code) => {
      this.updateLanguage(languages.find((known) => known.code === code)?.code ?? defaultLanguage);
    });
  }

  /** The dictionary is asked for until it is there; meanwhile the texts stay as they are. */
  updateLanguage(code: string): void {
    this.storage.store(StorageHelper.languageKey, code).subscribe();
    this.translate.use(code).subscribe(() => {
      this.hasTexts.set(true);
    });
    this.language.next(code);
  }

  getCurrentLanguage(): Observable<string | null> {
    return this.storage.get(StorageHelper.languageKey);
  }

  setDefault(): void {
    this.updateLanguage(defaultLanguage);
  }
}
