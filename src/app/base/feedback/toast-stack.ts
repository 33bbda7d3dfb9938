import { inject, Injectable } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import type { ToastOptions } from '@ionic/angular';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslateService } from '@ngx-translate/core';
import { alertCircle, checkmarkCircle, close, informationCircle, warning } from 'ionicons/icons';
import { filter, fromEvent, merge, switchMap, take, takeUntil } from 'rxjs';
import { pathOf } from '../helpers/route-url-helpers';
import { toMarkup } from '../helpers/to-markup';
import { BrowserBack } from '../native/browser-back';
import { overlaysOnScreen } from './overlays-on-screen';
import { translated } from './translated';

const icons = { error: alertCircle, warning, success: checkmarkCircle, information: informationCircle };

/** Shows short messages below each other at the top of the screen, for `ToastService` and `Overlays`. */
@Injectable({ providedIn: 'root' })
export class ToastStack {
  private readonly translate = inject(TranslateService);
  private readonly router = inject(Router);
  private readonly browser = inject(BrowserBack);
  private lastShown = Promise.resolve();

  /**
   * The first sentence is shown as a heading. Markup in the text is shown as it is, since a service may have written
   * it.
   */
  show(kind: keyof typeof icons, text: string, options: Pick<ToastOptions, 'cssClass' | 'duration'>): Promise<void> {
    const shown = this.lastShown.then(async () => {
      const [header, message] = splitAfterFirstSentence(translated(this.translate, text));
      const closeButton = { 'aria-label': this.translate.instant('Dismiss') as string };
      const toast = await new ToastController().create({
        ...options,
        header,
        ...(message && { message: toMarkup(message) }),
        icon: icons[kind],
        mode: 'ios',
        position: 'top',
        buttons: [{ icon: close, role: 'cancel', htmlAttributes: closeButton }],
      });
      this.closeWithNext(toast);
      const anchor = whatStandsAbove(); // asked only now, since the page before may have left meanwhile
      if (anchor) toast.positionAnchor = anchor;
      await toast.present();
    });
    this.lastShown = shown.catch(() => undefined);
    return shown;
  }

  /**
   * Closes a message when the patient opens another page or modal. One that comes with them stays, even if the patient
   * taps while the page is still loading; so does one that tells why the app puts another page in this one's place.
   */
  private closeWithNext(toast: HTMLIonToastElement): void {
    const isOtherPage = (event: unknown) =>
      event instanceof NavigationStart &&
      pathOf(event.url) !== pathOf(this.router.url) &&
      !this.router.currentNavigation()?.extras.replaceUrl;
    const acts = ['pointerup', 'keydown', 'popstate', 'ionBackButton'];
    merge(...acts.map((name) => fromEvent(window, name, { capture: true })))
      .pipe(
        // ignores the `popstate` that the app itself causes by going back, and taps on "please wait"
        filter(() => !this.browser.goBack.isRunning() && overlaysOnScreen('ion-loading').length === 0),
        take(1),
        switchMap(() =>
          merge(this.router.events.pipe(filter(isOtherPage)), fromEvent(document, 'ionModalWillPresent')),
        ),
        takeUntil(toast.onDidDismiss()),
        take(1),
      )
      .subscribe(() => void toast.dismiss());
  }
}

/** Splits after the first sentence or line, but not after an abbreviation such as "Dr.". */
function splitAfterFirstSentence(text: string): [first: string, rest: string] {
  const end = /(?=\n)|(?<=(?<!(?<!\p{L})\p{Lu}\p{Ll}{0,2})[.!?])(?=\s)/u.exec(text);
  const at = end?.index ?? text.length;
  return [text.slice(0, at), text.slice(at).trim()];
}

/**
 * The element below which a toast opens: the last toast, or else the header or back button of the topmost modal or the
 * page.
 */
function whatStandsAbove(): HTMLElement | undefined {
  const toast = [...document.querySelectorAll<HTMLIonToastElement>('ion-toast:not(.overlay-hidden)')]
    .findLast(isStaying)
    ?.shadowRoot?.querySelector<HTMLElement>('.toast-wrapper');
  if (toast && bottomOf(toast) < innerHeight / 2) return toast;
  const modal = overlaysOnScreen('ion-modal').findLast(isStaying) ?? null;
  return [...document.querySelectorAll<HTMLElement>('ion-header, ion-back-button')]
    .filter((element) => element.closest('ion-modal') === modal && !element.closest(leavingPage))
    .filter((element) => element.checkVisibility())
    .sort((one, other) => bottomOf(one) - bottomOf(other))
    .at(-1);
}

/** False for what is closing: Ionic has taken its taps away. */
const isStaying = ({ style }: HTMLElement) => style.pointerEvents !== 'none';
/** The page that is being left: while two pages slide, Ionic puts that one at 100. */
const leavingPage = '.ion-page[style*="z-index: 100"][style*="pointer-events: none"]';
const bottomOf = (element: HTMLElement) => element.getBoundingClientRect().bottom;
