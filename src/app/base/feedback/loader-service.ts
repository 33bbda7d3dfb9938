import { Injectable } from '@angular/core';
import { defer, type Observable, of } from 'rxjs';

/** The one full-screen overlay that says "please wait": it stays until the last of those who asked for it is done. */
@Injectable({ providedIn: 'root', useFactory: () => loader })
export class LoaderService {
  /** Who knows the person's language gives this: the loader serves code without an injector. */
  translate = (text: string): string => text;
  private overlays = 0;
  private alert: HTMLIonLoadingElement | undefined;
  private readonly moduleLoaders = new Map<string, boolean>();

  /** Counts at once; the overlay shows when the result is subscribed to. */
  present(message = ''): Observable<unknown> {
    this.overlays += 1;
    const created = this.create(message);
    return defer(async () => {
      const overlay = await created;
      if (this.overlays === 0) {
        overlay.remove(); // whoever asked is done already
        return;
      }
      const previous = this.alert;
      this.alert = overlay;
      await overlay.present();
      await previous?.dismiss();
    });
  }

  async dismiss(): Promise<void> {
    this.overlays = Math.max(0, this.overlays - 1);
    if (this.overlays > 0) return;
    const overlay = this.alert;
    this.alert = undefined;
    await overlay?.dismiss();
  }

  /** Like `present`, but a module that is loading already gets no second overlay. */
  doLoading(moduleName = 'App', message = ''): Observable<unknown> {
    if (this.isLoading(moduleName)) return of(undefined);
    this.setLoaderValue(moduleName, true);
    return this.present(message);
  }

  stopLoading(moduleName = 'App'): Promise<void> {
    this.setLoaderValue(moduleName, false);
    return this.dismiss();
  }

  isLoading(moduleName = 'App'): boolean {
    return this.moduleLoaders.get(moduleName.toLowerCase()) ?? false;
  }

  setLoaderValue(moduleName = 'App', value: boolean): void {
    this.moduleLoaders.set(moduleName.toLowerCase(), value);
  }

  private async create(message: string): Promise<HTMLIonLoadingElement> {
    const { LoadingController } = await import('@ionic/angular/loading-controller');
    if (!message) {
      const htmlAttributes = { 'aria-label': this.translate('app.PLEASE_WAIT') };
      return new LoadingController().create({ cssClass: 'no-text', htmlAttributes });
    }
    return new LoadingController().create({ message: this.translate(message), cssClass: 'text-center' });
  }
}

/** The same instance for code without an injector. */
export const loader = new LoaderService();
