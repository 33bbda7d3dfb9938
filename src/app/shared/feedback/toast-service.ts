/*
 * Shows a short toast at the top of the screen for five seconds, or until its button is tapped.
 * The public methods differ only in the CSS class and icon they hand to `show`, which loads
 * Ionic's toast controller on demand.
 */
import { Injectable } from '@angular/core';
import { alertCircle, checkmarkCircle, warning } from 'ionicons/icons';

/** Short messages about what a person just did. */
@Injectable({ providedIn: 'root' })
export class ToastService {
  private readonly autoDismissMs = 5000;

  error(message: string): Promise<void> {
    return this.show(message, 'error', alertCircle);
  }

  warn(message: string): Promise<void> {
    return this.show(message, 'warning', warning);
  }

  success(message: string): Promise<void> {
    return this.show(message, 'success', checkmarkCircle);
  }

  private async show(message: string, kind: string, icon: string): Promise<void> {
    const { ToastController } = await import('@ionic/angular/toast-controller');
    const toast = await new ToastController().create({
      message,
      icon,
      cssClass: `tarnel-toast ${kind}`,
      duration: this.autoDismissMs,
      mode: 'ios',
      position: 'top',
      buttons: [{ text: 'x', role: 'cancel' }],
    });
    // Resolves once the toast is visible, so callers don't wait for it to close.
    await toast.present();
  }
}
