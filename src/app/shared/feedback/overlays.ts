import { inject, Injectable, Injector, type Type } from '@angular/core';
import type { AlertOptions, ModalOptions } from '@ionic/angular';
import { toastDurations } from '../../core/errors/toast-durations';

/** Everything that lies over a page. Ionic's parts for it load when the first one opens. */
@Injectable({ providedIn: 'root' })
export class Overlays {
  private readonly injector = inject(Injector);

  constructor() {
    for (const kind of ['Alert', 'Loading', 'Modal']) {
      document.addEventListener(`ion${kind}DidDismiss`, () => setTimeout(showPageToScreenReaders));
    }
  }

  /** Opens a component in a modal; the answer is what it was dismissed with. */
  async openModal<R>(
    load: () => Promise<Type<unknown>>,
    inputs: Record<string, unknown> = {},
    options: Partial<ModalOptions> = {},
  ): Promise<R | undefined> {
    const [{ ModalController }, component] = await Promise.all([import('@ionic/angular/modal-controller'), load()]);
    const controller = Injector.create({ providers: [ModalController], parent: this.injector }).get(ModalController);
    const modal = await controller.create({ ...options, component, componentProps: inputs });
    const answer = modal.onWillDismiss<R>(); // asked before it shows: it may be closed while it opens
    await modal.present();
    nameDialog(modal);
    return (await answer).data;
  }

  /** A message that takes the whole screen, made of `kpt-notice`; its own buttons close it. */
  presentNotice<R>(
    load: () => Promise<Type<unknown>>,
    inputs: Record<string, unknown> = {},
    options: Partial<ModalOptions> = {},
  ): Promise<R | undefined> {
    return this.openModal(load, inputs, { cssClass: 'modal-fullscreen', backdropDismiss: false, ...options });
  }

  /** Asks a question; the answer is the role of the button, or "backdrop". */
  async askAlert(options: AlertOptions): Promise<string | undefined> {
    const { AlertController } = await import('@ionic/angular/alert-controller');
    const alert = await new AlertController().create(options);
    const answer = alert.onWillDismiss();
    await alert.present();
    return (await answer).role;
  }

  /** A message that stays until it is dismissed or ten seconds are over. */
  async showDismissToast(message: string, kind: 'error' | 'information'): Promise<void> {
    const { ToastController } = await import('@ionic/angular/toast-controller');
    const toast = await new ToastController().create({
      message,
      cssClass: kind === 'error' ? 'tarnel-error-toast' : [],
      duration: kind === 'error' ? toastDurations.Error : toastDurations.Information,
      mode: 'ios',
      position: 'top',
      layout: 'stacked',
      buttons: [{ text: 'Dismiss', role: 'cancel' }],
    });
    await toast.present();
  }

  /** For a page that starts anew. Toasts stay: they may say why it does. */
  closeAllOverlays(): void {
    const open = document.querySelectorAll<HTMLIonModalElement>('ion-alert, ion-modal, ion-loading');
    for (const overlay of open) void overlay.dismiss();
  }

  /** For a new try: what was wrong with the last one no longer counts. */
  closeToasts(): void {
    for (const toast of document.querySelectorAll('ion-toast')) void toast.dismiss();
  }
}

/** Screen readers announce a modal by its heading; Ionic gives the dialog no name. */
function nameDialog(modal: HTMLIonModalElement): void {
  const heading = modal.querySelector('h1, h2, ion-title')?.textContent.trim();
  if (heading) modal.shadowRoot?.querySelector('[role=dialog]')?.setAttribute('aria-label', heading);
}

/** Ionic forgets to when a second overlay closes while the first is still fading. */
function showPageToScreenReaders(): void {
  if (document.querySelector(':is(ion-alert, ion-loading, ion-modal):not(.overlay-hidden)')) return;
  document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  document.body.classList.remove('backdrop-no-scroll');
}
