import { inject, Injectable, Injector, type Type } from '@angular/core';
import type { AlertOptions, ModalOptions } from '@ionic/angular';
import { TranslateService } from '@ngx-translate/core';
import { fromEvent, Subject, takeUntil } from 'rxjs';
import { toastDurations } from '../errors/toast-durations';
import { toMarkup } from '../helpers/to-markup';
import { FocusKeeper } from './focus-keeper';
import { overlayKinds, overlaysOnScreen } from './overlays-on-screen';
import { translated } from './translated';

const optionsWithWords = ['header', 'subHeader', 'message', 'text', 'aria-label'];

export interface MenuAction<T> {
  readonly text: string;
  readonly value: T;
  /** The icon itself, from `ionicons/icons`. */
  readonly icon?: string;
  readonly isDestructive?: boolean;
}

export interface ModalSettings extends Partial<ModalOptions> {
  /** Called when the modal covers what lies below. */
  readonly whenShown?: () => unknown;
  /** Closes the modal, even while it is still opening. */
  readonly signal?: AbortSignal | undefined;
}

/**
 * Opens and closes what lies over a page. Ionic's code for it loads with the first overlay. Texts are keys of the
 * dictionary or English; callers translate only texts with values in them.
 */
@Injectable({ providedIn: 'root' })
export class Overlays {
  private readonly injector = inject(Injector);
  /** Emits when all overlays close: a web page over the app then closes, too. */
  readonly allClose$ = new Subject<void>();
  private readonly waysOut = new WeakMap<Element, () => Promise<unknown>>();
  private readonly focus = new FocusKeeper();
  /** Replaced when a session ends. */
  private session = {};

  constructor() {
    const tidyUp = (): void => {
      showPageToScreenReaders();
      this.focus.giveBack();
    };
    for (const kind of ['ActionSheet', 'Alert', 'Loading', 'Modal', 'Popover']) {
      document.addEventListener(`ion${kind}DidDismiss`, () => setTimeout(tidyUp));
    }
  }

  /** Resolves with the value that the modal is dismissed with. */
  async openModal<R>(
    load: () => Promise<Type<unknown>>,
    inputs: Record<string, unknown> = {},
    { whenShown, signal, ...options }: ModalSettings = {},
  ): Promise<R | undefined> {
    const { session } = this;
    const [{ ModalController }, component] = await Promise.all([import('@ionic/angular/modal-controller'), load()]);
    const controller = Injector.create({ providers: [ModalController], parent: this.injector }).get(ModalController);
    const modal = await controller.create({ ...this.translate(options), component, componentProps: inputs });
    if (this.isTooLate(modal, session) || isTakenBack(modal, signal)) return undefined;
    const answer = modal.onWillDismiss<R>(); // subscribed to before it opens, since it may be closed while opening
    const modalBelow = overlaysOnScreen('ion-modal:not(.z-1000)').at(-1); // modals with `z-1000` stay on top
    await modal.present();
    announce(modal);
    modalBelow?.setAttribute('aria-hidden', 'true'); // Ionic hides only the page from screen readers
    whenShown?.();
    const { data } = await answer;
    modalBelow?.removeAttribute('aria-hidden');
    return data;
  }

  /** Opens a full-screen message made of `kpt-notice`. Only its own buttons close it. */
  presentNotice<R>(
    load: () => Promise<Type<unknown>>,
    inputs: Record<string, unknown> = {},
    options: ModalSettings = {},
  ): Promise<R | undefined> {
    return this.openModal(load, inputs, { cssClass: 'modal-fullscreen', backdropDismiss: false, ...options });
  }

  /**
   * Asks a question; its texts are never read as markup. Resolves with the role of the tapped button, or "backdrop".
   */
  async askAlert(options: AlertOptions, signal?: AbortSignal): Promise<string | undefined> {
    const { session } = this;
    const { AlertController } = await import('@ionic/angular/alert-controller');
    const { message, ...texts } = this.translate(options);
    const markup = typeof message === 'string' && { message: toMarkup(message) };
    const alert = await new AlertController().create({ ...texts, ...markup });
    if (this.isTooLate(alert, session) || isTakenBack(alert, signal)) return undefined;
    const answer = alert.onWillDismiss();
    await alert.present();
    return (await answer).role;
  }

  /** Opens a small menu at the foot of the screen. Resolves with the chosen value, or undefined. */
  async chooseAction<T>(actions: readonly MenuAction<T>[], header: string): Promise<T | undefined> {
    const { session } = this;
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
    if (this.isTooLate(menu, session)) return undefined;
    const answer = menu.onWillDismiss<T>();
    await menu.present();
    return (await answer).data;
  }

  /** Shows a message until the patient dismisses it. */
  async showDismissToast(message: string, kind: 'error' | 'information'): Promise<void> {
    const { ToastStack } = await import('./toast-stack');
    return this.injector.get(ToastStack).show(kind, message, {
      cssClass: kind === 'error' ? 'tarnel-error-toast' : [],
      duration: kind === 'error' ? toastDurations.Error : toastDurations.Information,
    });
  }

  /** Translates all texts of an overlay, also those for screen readers. */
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

  /**
   * Sets how to leave an overlay that may hold unsaved input: `leave` asks the patient first. The back key, the
   * browser's Back and links call it.
   */
  setWayOut(overlay: Element, leave: () => Promise<unknown>): void {
    this.waysOut.set(overlay, leave);
  }

  /** Leaves an overlay, unless only its own buttons can close it. */
  async leave(overlay: HTMLIonModalElement): Promise<void> {
    const wayOut = this.waysOut.get(overlay);
    if (wayOut) await wayOut();
    else if (overlay.backdropDismiss) await overlay.dismiss(undefined, 'backdrop');
  }

  /**
   * Closes all overlays before another page opens. Waits for those that only their own buttons close. False if the
   * patient chooses to stay in one.
   */
  async leaveAll(): Promise<boolean> {
    for (let top = overlaysOnScreen().at(-1); top; top = overlaysOnScreen().at(-1)) {
      if (top.backdropDismiss) await this.leave(top);
      else await top.onDidDismiss();
      if (overlaysOnScreen().includes(top)) return false;
    }
    return true;
  }

  /**
   * Closes all overlays when a session begins or ends, also hidden ones, which would come back. Toasts and the offer to
   * start the app again stay, because they may tell the reason.
   */
  closeAllOverlays(): void {
    const toClose = `:is(${overlayKinds}):not(#restart-offer)`;
    for (const overlay of document.querySelectorAll<HTMLIonModalElement>(toClose)) void overlay.dismiss();
    this.allClose$.next();
  }

  /** Closes all overlays when a session ends, and doesn't open those whose code is still loading. */
  endSession(): void {
    this.session = {};
    this.closeAllOverlays();
  }

  /**
   * Whether the session in which an overlay was asked for has ended: the next person must not read it. Notices that
   * refuse to close and the offer to start the app again open all the same.
   */
  private isTooLate(overlay: HTMLElement & { readonly canDismiss?: unknown }, session: object): boolean {
    if (session === this.session || typeof overlay.canDismiss === 'function' || overlay.id === 'restart-offer') {
      return false;
    }
    overlay.remove();
    return true;
  }

  /** Gives the focus back after a form of another service, whose frame may still be closing, or a button that is gone. */
  giveBackFocus(): void {
    if (document.activeElement instanceof HTMLIFrameElement) document.activeElement.blur();
    this.focus.giveBack();
  }

  /** Closes all messages, before another try. */
  async closeToasts(): Promise<void> {
    await Promise.all(Array.from(document.querySelectorAll('ion-toast'), (toast) => toast.dismiss()));
  }
}

/** Whether the signal has aborted already. If it does so while the overlay is open, the overlay closes. */
function isTakenBack(overlay: HTMLIonAlertElement | HTMLIonModalElement, signal?: AbortSignal): boolean {
  if (!signal) return false;
  if (signal.aborted) overlay.remove();
  else
    fromEvent(signal, 'abort')
      .pipe(takeUntil(overlay.onDidDismiss())) // a visit's signal outlives hundreds of overlays
      .subscribe(() => void overlay.dismiss());
  return signal.aborted;
}

/** Makes screen readers read out a modal: names it after its heading, and focuses it unless something has the focus. */
function announce(modal: HTMLIonModalElement): void {
  const dialog = modal.shadowRoot?.querySelector<HTMLElement>('[role=dialog]');
  const heading = modal.querySelector('h1, h2, ion-title')?.textContent.trim();
  if (heading) dialog?.setAttribute('aria-label', heading);
  // The Tab key and screen readers find the way into a modal that stands beside the page, and out of it.
  if (!modal.focusTrap) {
    modal.removeAttribute('tabindex');
    dialog?.removeAttribute('aria-modal');
  }
  // Ionic leaves the focus nowhere with `keyboardClose: false`.
  if (document.activeElement === document.body) dialog?.focus({ preventScroll: true });
}

/** Makes the page accessible again. Ionic doesn't if a second overlay closes while the first is still fading out. */
function showPageToScreenReaders(): void {
  if (overlaysOnScreen().length > 0) return;
  document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  document.body.classList.remove('backdrop-no-scroll');
}
