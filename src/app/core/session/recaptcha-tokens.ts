/*
 * Gets a token for a named action from Google's reCAPTCHA script. Calls share one promise of the
 * loaded script, and a failure drops that promise before it is passed on to the caller. Without a
 * site key, no script is loaded and a fixed text is returned.
 */
import { inject, Injectable } from '@angular/core';
import { defer, firstValueFrom, timeout } from 'rxjs';
import { EnvironmentToken } from '../config/environment';

interface Recaptcha {
  ready(callback: () => void): void;
  execute(siteKey: string, options: { action: string }): PromiseLike<string>;
}

/** Proofs for services that a person is making the request. The script behind them loads when the first is needed. */
@Injectable({ providedIn: 'root' })
export class RecaptchaTokens {
  private readonly environment = inject(EnvironmentToken);
  private recaptcha: Promise<Recaptcha> | undefined;

  async execute(action: string): Promise<string> {
    const { siteKey } = this.environment.recaptcha;
    if (!siteKey) return 'development';
    this.recaptcha ??= loadRecaptcha(siteKey);
    const token$ = defer(async () => (await this.recaptcha)?.execute(siteKey, { action }) ?? '');
    try {
      // The time limit covers loading the script as well as asking for the token: without it, a
      // load that never ends would leave the caller waiting.
      return await firstValueFrom(token$.pipe(timeout(this.environment.DEFAULT_TIMEOUT_MS)));
    } catch (failure) {
      this.recaptcha = undefined; // the next call loads the script again
      throw failure;
    }
  }
}

function loadRecaptcha(siteKey: string): Promise<Recaptcha> {
  return new Promise((resolve, reject) => {
    const script = document.createElement('script');
    script.src = `https://www.google.com/recaptcha/api.js?render=${encodeURIComponent(siteKey)}`;
    // The `load` event only tells that the script has run; `ready` calls back once `execute` can
    // be used.
    script.onload = () => {
      const { grecaptcha } = window as unknown as { grecaptcha: Recaptcha };
      grecaptcha.ready(() => {
        resolve(grecaptcha);
      });
    };
    script.onerror = () => {
      reject(new Error('reCAPTCHA did not load'));
    };
    document.head.append(script);
  });
}
