import { inject, Injectable, Injector } from '@angular/core';

/** Short messages about what a person just did: keys of the dictionary, English texts, or translated ones with values. */
@Injectable({ providedIn: 'root' })
export class ToastService {
  private readonly injector = inject(Injector);
  private readonly autoDismissMs = 5000;

  error(message: string): Promise<void> {
    return this.show('error', message);
  }

  warn(message: string): Promise<void> {
    return this.show('warning', message);
  }

  success(message: string): Promise<void> {
    return this.show('success', message);
  }

  private async show(kind: 'error' | 'warning' | 'success', message: string): Promise<void> {
    const { ToastStack } = await import('./toast-stack');
    const options = { cssClass: `tarnel-toast ${kind}`, duration: this.autoDismissMs };
    await this.injector.get(ToastStack).show(kind, message, options);
  }
}
