import { Injectable } from '@angular/core';
import { defer, type Observable, of } from 'rxjs';

/** In milliseconds: a shorter wait isn't seen. */
const unseenMs = 500;

/** Keeps taps from the app until the last of its callers has finished. A longer wait shows a full-screen "please wait". */
@Injectable({ providedIn: 'root', useFactory: () => loader })
export class LoaderService {
  /** Set by `LanguageService`, because code without an injector uses the loader, too. */
  translate = (text: string): string => text;
  private overlays = 0;
  /** When the present wait will be seen, in the time of `performance.now()`. */
  private seenAt = 0;
  private alert: HTMLIonLoadingElement | undefined;
  private readonly moduleLoaders = new Map<string, boolean>();

  /** Counts the caller at once; the overlay opens when the result is subscribed to. */
  present(message = ''): Observable<unknown> {
    if (this.overlays === 0) this.seenAt = performance.now() + unseenMs;
    this.overlays += 1;
    const created = this.create(message);
    return defer(async () => {
      const overlay = await created;
      if (this.overlays === 0) {
        overlay.remove(); // all callers have finished already
        return;
      }
      const previous = this.alert;
      this.alert = overlay;
      overlay.style.animationDelay = `${String(this.seenAt - performance.now())}ms`;
      await overlay.present();
      await previous?.dismiss();
    });
  }

  async dismiss(): Promise<void> {
    this.overlays = Math.max(0, this.overlays - 1);
    const overlay = this.alert;
    if (this.overlays > 0 || !overlay) return;
    this.alert = undefined;
    overlay.style.animationPlayState = 'paused'; // fades in no further
    overlay.animated = performance.now() > this.seenAt; // fades out if it was seen
    await overlay.dismiss();
  }

  /** Like `present`, but opens no second overlay for a module that is loading already. @uncalled */
  doLoading(moduleName = 'App', message = ''): Observable<unknown> {
    if (this.isLoading(moduleName)) return of(undefined);
    this.setLoaderValue(moduleName, true);
    return this.present(message);
  }

  /** @uncalled */
  stopLoading(moduleName = 'App'): Promise<void> {
    this.setLoaderValue(moduleName, false);
    return this.dismiss();
  }

  isLoading(moduleName = 'App'): boolean {
    return this.moduleLoaders.get(moduleName.toLowerCase()) ?? false;
  }

  /** @uncalled */
  setLoaderValue(moduleName = 'App', value: boolean): void {
    this.moduleLoaders.set(moduleName.toLowerCase(), value);
  }

  private async create(message: string): Promise<HTMLIonLoadingElement> {
    const { LoadingController } = await import('@ionic/angular/loading-controller');
    const look = message
      ? { message: this.translate(message), cssClass: 'text-center' }
      : { htmlAttributes: { 'aria-label': this.translate('app.PLEASE_WAIT') }, cssClass: 'no-text' };
    const overlay = await new LoadingController().create({ ...look, animated: false });
    // Keeps the focus: Shift+Tab would lead to the page below, where Enter acts.
    overlay.addEventListener('keydown', (press) => {
      if (press.key === 'Tab') press.preventDefault();
    });
    return overlay;
  }
}

/** The instance that the injector provides, for code without one. */
export const loader = new LoaderService();
