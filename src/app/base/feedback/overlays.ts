import { inject, Injectable, Injector, type Type } from '@angular/core';
import type { AlertOptions, ModalOptions } from '@ionic/angular';
import { TranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { toastDurations } from '../errors/toast-durations';
import { toMarkup } from '../helpers/to-markup';
import { FocusKeeper } from './focus-keeper';
import { overlayKinds, overlaysOnScreen } from './overlays-on-screen';
import { translated } from './translated';

const optionsWithWords = ['header', 'subHeader', 'message', 'text', 'aria-label'];

/** An entry of a small menu. */
export interface MenuAction<T> {
  readonly text: string;
  readonly value: T;
  /** The picture itself, from `ionicons/icons`. */
  readonly icon?: string;
  readonly isDestructive?: boolean;
}

export interface ModalSettings extends Partial<ModalOptions> {
  /** Called when it covers what lies below, which can go then without a glimpse of the page. */
  readonly whenShown?: () => unknown;
  /** Closes it, also while it is only just opening. */
  readonly signal?: AbortSignal;
}

/**
 * Everything that lies over a page. Ionic's parts for it load when the first one opens. Callers give keys of the
 * dictionary or English texts, and translate only what has values in it.
 */
@Injectable({ providedIn: 'root' })
export class Overlays {
  private readonly injector = inject(Injector);
  /** For what lies over the page without being one of Ionic's overlays: it closes with them. */
  readonly allClose$ = new Subject<void>();
  private readonly waysOut = new WeakMap<Element, () => Promise<unknown>>();

  constructor() {
    const focus = new FocusKeeper();
    const tidyUp = (): void => {
      showPageToScreenReaders();
      focus.giveBack();
    };
    for (const kind of ['ActionSheet', 'Alert', 'Loading', 'Modal', 'Popover']) {
      document.addEventListener(`ion${kind}DidDismiss`, () => setTimeout(tidyUp));
    }
  }

  /** Opens a component in a modal; the answer is what it was dismissed with. */
  async openModal<R>(
    load: () => Promise<Type<unknown>>,
    inputs: Record<string, unknown> = {},
    { whenShown, signal, ...options }: ModalSettings = {},
  ): Promise<R | undefined> {
    const [{ ModalController }, component] = await Promise.all([import('@ionic/angular/modal-controller'), load()]);
    const controller = Injector.create({ providers: [ModalController], parent: this.injector }).get(ModalController);
    const modal = await controller.create({ ...this.translate(options), component, componentProps: inputs });
    if (isTakenBack(modal, signal)) return undefined;
    const answer = modal.onWillDismiss<R>(); // asked before it shows: it may be closed while it opens
    const modalBelow = overlaysOnScreen('ion-modal:not(.z-1000)').at(-1); // those stay on top
    await modal.present();
    nameDialog(modal);
    modalBelow?.setAttribute('aria-hidden', 'true'); // Ionic hides only the page from screen readers
    whenShown?.();
    const { data } = await answer;
    modalBelow?.removeAttribute('aria-hidden');
    return data;
  }

  /** A message that takes the whole screen, made of `kpt-notice`; its own buttons close it. */
  presentNotice<R>(
    load: () => Promise<Type<unknown>>,
    inputs: Record<string, unknown> = {},
    options: ModalSettings = {},
  ): Promise<R | undefined> {
    return this.openModal(load, inputs, { cssClass: 'modal-fullscreen', backdropDismiss: false, ...options });
  }

  /** Asks a question, all of it text; the answer is the role of the button, or "backdrop". The signal takes the question back. */
  async askAlert(options: AlertOptions, signal?: AbortSignal): Promise<string | undefined> {
    const { AlertController } = await import('@ionic/angular/alert-controller');
    const { message, ...texts } = this.translate(options);
    const markup = typeof message === 'string' && { message: toMarkup(message) };
    const alert = await new AlertController().create({ ...texts, ...markup });
    if (isTakenBack(alert, signal)) return undefined;
    const answer = alert.onWillDismiss();
    await alert.present();
    return (await answer).role;
  }

  /** A small menu at the foot of the screen. The answer is the value of what was chosen; nothing when it was closed. */
  async chooseAction<T>(actions: readonly MenuAction<T>[], header: string): Promise<T | undefined> {
    const { ActionSheetController } = await import('@ionic/angular/action-sheet-controller');
    const buttons = actions.map(({ text, value, icon, isDestructive }) => ({
      text,
      data: value,
      ...(icon && { icon }),
      ...(isDestructive && { role: 'destructive' }),
    }));
    const cancel = { text: 'app.CANCEL', role: 'cancel' };
    const options = this.translate({ header, buttons: [...buttons, cancel] });
    const menu = await new ActionSheetController().create(options);
    const answer = menu.onWillDismiss<T>();
    await menu.present();
    return (await answer).data;
  }

  /** A message that stays until it is dismissed or ten seconds are over. */
  async showDismissToast(message: string, kind: 'error' | 'information'): Promise<void> {
    const { ToastStack } = await import('./toast-stack');
    return this.injector.get(ToastStack).show(kind, message, {
      cssClass: kind === 'error' ? 'tarnel-error-toast' : [],
      duration: kind === 'error' ? toastDurations.Error : toastDurations.Information,
    });
  }

  /** Also the words of its buttons, and those for screen readers. */
  private translate<T extends object>(options: T): T {
    const text = (value: string) => translated(this.injector.get(TranslateService), value);
    const entries = Object.entries(options).map(([name, value]: [string, unknown]) => {
      if (name === 'htmlAttributes') return [name, this.translate(value as object)];
      if (name === 'buttons') {
        const buttons = value as readonly (string | object)[];
        return [name, buttons.map((button) => (typeof button === 'string' ? text(button) : this.translate(button)))];
      }
      return [name, typeof value === 'string' && optionsWithWords.includes(name) ? text(value) : value];
    });
    return Object.fromEntries(entries) as T;
  }

  /** For an overlay in which somebody may have typed: who goes back or elsewhere leaves it by this way, which asks first. */
  setWayOut(overlay: Element, leave: () => Promise<unknown>): void {
    this.waysOut.set(overlay, leave);
  }

  /** What only its own buttons can close stays. */
  async leave(overlay: HTMLIonModalElement): Promise<void> {
    const wayOut = this.waysOut.get(overlay);
    if (wayOut) await wayOut();
    else if (overlay.backdropDismiss) await overlay.dismiss(undefined, 'backdrop');
  }

  /** For who is led elsewhere. Waits for what only its own buttons can close. False when somebody has chosen to stay. */
  async leaveAll(): Promise<boolean> {
    for (let top = overlaysOnScreen().at(-1); top; top = overlaysOnScreen().at(-1)) {
      if (top.backdropDismiss) await this.leave(top);
      else await top.onDidDismiss();
      if (overlaysOnScreen().includes(top)) return false;
    }
    return true;
  }

  /** For a page that starts anew; also hidden ones, which would come back. Toasts stay: they may say why it does. */
  closeAllOverlays(kinds = overlayKinds): void {
    for (const overlay of document.querySelectorAll<HTMLIonModalElement>(kinds)) void overlay.dismiss();
    this.allClose$.next();
  }

  /** For a new try: what was wrong with the last one no longer counts. */
  async closeToasts(): Promise<void> {
    await Promise.all(Array.from(document.querySelectorAll('ion-toast'), (toast) => toast.dismiss()));
  }
}

/** Whether nobody wants it any more. Should that be so later, it closes. */
function isTakenBack(overlay: HTMLIonAlertElement | HTMLIonModalElement, signal?: AbortSignal): boolean {
  if (signal?.aborted) overlay.remove();
  else signal?.addEventListener('abort', () => void overlay.dismiss());
  return !!signal?.aborted;
}

/** Screen readers announce a modal by its heading; Ionic gives the dialog no name. */
function nameDialog(modal: HTMLIonModalElement): void {
  const heading = modal.querySelector('h1, h2, ion-title')?.textContent.trim();
  if (heading) modal.shadowRoot?.querySelector('[role=dialog]')?.setAttribute('aria-label', heading);
}

/** Ionic forgets to when a second overlay closes while the first is still fading. */
function showPageToScreenReaders(): void {
  if (overlaysOnScreen().length > 0) return;
  document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  document.body.classList.remove('backdrop-no-scroll');
}
