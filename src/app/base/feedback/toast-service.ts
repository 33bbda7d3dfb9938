import { inject, Injectable, Injector } from '@angular/core';

/**
 * Shows short messages about what the patient just did. Texts are keys of the dictionary or English; those with numbers
 * or names in them are translated by the caller.
 */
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
