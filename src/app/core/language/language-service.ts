import { inject, Injectable, signal } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, type Observable } from 'rxjs';
import { loader } from '../../base/feedback/loader-service';
import { StorageHelper } from '../storage/storage-helper';
import { defaultLanguage, languages } from './languages';

/** The app's language, which the device remembers. */
@Injectable({ providedIn: 'root' })
export class LanguageService {
  private readonly storage = inject(StorageHelper);
  private readonly translate = inject(TranslateService);
  private readonly language = new BehaviorSubject<string>(defaultLanguage);
  /** @uncalled */
  readonly languageChanged = this.language.asObservable();
  /** False until the first dictionary has loaded. */
  readonly hasTexts = signal(false);

  constructor() {
    this.translate.onLangChange.subscribe(({ lang }) => {
      document.documentElement.lang = lang;
    });
    loader.translate = (text) => this.translate.instant(text) as string;
  }

  /** Switches to the language that the device remembers, or else to the default. */
  start(): void {
    this.getCurrentLanguage().subscribe((code) => {
      this.updateLanguage(languages.find((known) => known.code === code)?.code ?? defaultLanguage);
    });
  }

  /** Loads the language's dictionary. Until then the texts stay as they are. */
  updateLanguage(code: string): void {
    this.storage.write(StorageHelper.languageKey, code);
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
