import { inject, Injectable, signal } from '@angular/core';
import type { InAppBrowserPlugin, OpenWebViewOptions } from '@capgo/capacitor-inappbrowser';
import {
  AsyncSubject,
  catchError,
  EMPTY,
  firstValueFrom,
  from,
  fromEvent,
  type Observable,
  ReplaySubject,
  Subject,
  take,
  takeUntil,
} from 'rxjs';
import { Overlays } from '../feedback/overlays';
import { tellFailure } from '../feedback/tell-failure';
import { wait } from '../helpers/wait';
import { askToClosePage } from './ask-to-close-page';
import { nativePort } from './native-port';
import { createForm, type PostedForm } from './posted-form';

/** The colours of the phone's bar, whether cookies are cleared, and whether Android's back key leaves the page open. */
export interface EmbeddedBrowserOptions extends Pick<
  OpenWebViewOptions,
  'toolbarColor' | 'toolbarTextColor' | 'clearCookiesOnOpen' | 'disableGoBackOnNativeApplication'
> {
  /** The page's name for screen readers. */
  readonly name?: string;
}

/**
 * A message from a page, sent by `mobileApp.postMessage(data)` on a phone and by `parent.postMessage(data, '*')` in a
 * frame.
 */
export interface PageMessage {
  readonly data: Readonly<Record<string, unknown>>;
}

export interface EmbeddedPage {
  /** Emits once, when the window opens. The page in it may still be loading. */
  readonly shown$: Observable<unknown>;
  readonly messages$: Observable<PageMessage>;
  readonly exit$: Observable<void>;
  readonly close: () => void;
}

/** A web page in a window of the phone's own. It covers the whole app, even a question that the app asks. */
interface PhoneWindow extends EmbeddedPage {
  /** Hides the window. Called before each question. */
  readonly hide: () => Promise<void>;
  /** Called after each question. After the last one the window comes back. */
  readonly show: () => Promise<void>;
}

const risingMs = 1000; // how long a window takes to open: until then iOS can't hide it

/** Shows web pages inside the app. */
@Injectable({ providedIn: 'root' })
export class EmbeddedBrowserService {
  private readonly overlays = inject(Overlays);
  private readonly plugin = nativePort<InAppBrowserPlugin | null>('CapgoInAppBrowser', null);
  /** Null while none is open, and always in a browser. */
  readonly phoneWindow = signal<PhoneWindow | null>(null);
  private openPage: EmbeddedPage | null = null;
  private isLeaving = false;
  private question = new AbortController();

  create(page: string | PostedForm, { name = 'app.WEB_PAGE', ...options }: EmbeddedBrowserOptions = {}): EmbeddedPage {
    const opened = this.plugin
      ? this.openWindow(this.plugin, { ...options, url: typeof page === 'string' ? page : selfSendingPage(page) })
      : this.openFrame({ ...(typeof page === 'string' ? { url: page } : page), name });
    const forget = () => {
      if (this.openPage === opened) this.openPage = null;
    };
    // Makes `isPageInUse` false at once. `opened.close`, which `leavePhoneWindow` calls, does so only when the window has
    // gone: until then a refused session doesn't end.
    const close = () => {
      forget();
      opened.close();
    };
    this.openPage = opened;
    opened.exit$.subscribe(forget);
    this.overlays.allClose$.pipe(takeUntil(opened.exit$)).subscribe(close);
    return { ...opened, close };
  }

  /** Whether a web page is open that nobody has begun to close or leave. */
  get isPageInUse(): boolean {
    return this.openPage !== null && !this.isLeaving;
  }

  /** Runs `go`, which closes the page only at its end; `isPageInUse` is false meanwhile. */
  async leaveFor(go: () => Promise<unknown>): Promise<void> {
    this.isLeaving = true;
    try {
      await go();
    } finally {
      this.isLeaving = false;
    }
  }

  /**
   * Asks the patient whether the phone's window may close, and closes it. False if the patient stays there. A second
   * call closes the first one's question and asks again.
   */
  async leavePhoneWindow(): Promise<boolean> {
    const page = this.phoneWindow();
    if (!page) return true;
    this.question.abort();
    const question = new AbortController();
    this.question = question;
    page.exit$.subscribe(() => {
      question.abort();
    });
    await page.hide();
    if (await askToClosePage(this.overlays, question.signal)) page.close();
    else if (this.phoneWindow() === page) {
      await page.show();
      return false;
    }
    await firstValueFrom(page.exit$);
    return true;
  }

  /** Opens a page that uses microphone and camera: in a browser in a new tab, because frames may use neither. */
  createWithDevices(url: string): void {
    if (this.plugin) this.create(url);
    else this.openSystemBrowser(url);
  }

  /** Opens an address in the phone's own browser, outside the app. */
  openSystemBrowser(url: string): void {
    window.open(url, '_blank', 'noopener');
  }

  private openWindow(plugin: InAppBrowserPlugin, options: OpenWebViewOptions): EmbeddedPage {
    const opened = openWebView(plugin, options);
    this.phoneWindow.set(opened);
    opened.exit$.subscribe(() => {
      this.phoneWindow.update((last) => (last === opened ? null : last));
    });
    return opened;
  }

  private openFrame(inputs: Pick<PostedForm, 'url'> & Partial<PostedForm> & { name: string }): EmbeddedPage {
    const shown$ = new AsyncSubject<unknown>();
    fromEvent(document, 'ionModalWillPresent').pipe(take(1)).subscribe(shown$); // it takes the taps from then on
    const messages$ = new Subject<PageMessage>();
    const exit$ = new AsyncSubject<void>();
    const closing$ = new ReplaySubject<void>();
    const closed = this.overlays.openModal(
      () => import('./embedded-page-component').then((file) => file.EmbeddedPageComponent),
      { ...inputs, messages$, closing$ },
      {
        cssClass: 'modal-fullscreen',
        htmlAttributes: { 'aria-label': inputs.name },
      },
    );
    void closed.finally(() => {
      shown$.complete();
      end(messages$, exit$);
    });
    return {
      shown$,
      messages$,
      exit$,
      close: () => {
        closing$.next();
      },
    };
  }
}

function openWebView(plugin: InAppBrowserPlugin, options: OpenWebViewOptions): PhoneWindow {
  const messages$ = new Subject<PageMessage>();
  const exit$ = new AsyncSubject<void>();
  const opened = plugin.openWebView({ ...options, visibleTitle: false });

  // Messages without an id come from windows that the page itself has opened.
  const isOurs = async (id?: string) => id === undefined || id === (await opened).id;
  const listeners = [
    plugin.addListener('messageFromWebview', ({ id, ...data }) => {
      void isOurs(id).then((ours) => {
        if (ours) messages$.next({ data });
      });
    }),
    plugin.addListener('closeEvent', ({ id }) => {
      void isOurs(id).then((ours) => {
        if (ours) end(messages$, exit$);
      });
    }),
  ];
  let isOpen = true;
  exit$.subscribe(() => {
    isOpen = false;
    for (const listener of listeners) void listener.then((handle) => handle.remove());
  });
  opened.catch((failure: unknown) => {
    end(messages$, exit$);
    tellFailure(failure); // as when an earlier window is still closing
  });
  const close = () => {
    // Only while the window is open: without one, Android would close something else, such as the question for a
    // permission.
    if (isOpen) void opened.then(({ id }) => plugin.close({ id })).catch(() => undefined);
  };
  const isUp = opened.then(
    () => wait(risingMs),
    () => undefined,
  );
  let questions = 0;
  return {
    shown$: from(opened).pipe(catchError(() => EMPTY)),
    messages$,
    exit$,
    close,
    hide: async () => {
      questions += 1;
      await isUp;
      await opened.then(({ id }) => plugin.hide({ id })).catch(() => undefined);
    },
    show: async () => {
      questions -= 1;
      if (questions > 0) return;
      await opened.then(({ id }) => plugin.show({ id })).catch(close); // a window that can't be shown again must close
    },
  };
}

function end(messages$: Subject<PageMessage>, exit$: Subject<void>): void {
  messages$.complete();
  exit$.next();
  exit$.complete();
}

/** A page that sends the form by itself, because the phone's window can only open an address. */
function selfSendingPage({ url, fields }: PostedForm): string {
  const page = document.implementation.createHTMLDocument();
  const form = page.body.appendChild(createForm(page, { url, fields }));
  form.id = 'loginForm';
  page.body.appendChild(page.createElement('script')).textContent = "document.getElementById('loginForm').submit()";
  const bytes = new TextEncoder().encode(`<!doctype html><meta charset="utf-8">${page.body.outerHTML}`);
  return `data:text/html;base64,${btoa(String.fromCharCode(...bytes))}`;
}
