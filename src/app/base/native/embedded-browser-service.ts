import { inject, Injectable, signal } from '@angular/core';
import type { InAppBrowserPlugin, OpenWebViewOptions } from '@capgo/capacitor-inappbrowser';
import {
  AsyncSubject,
  catchError,
  EMPTY,
  firstValueFrom,
  from,
  type Observable,
  ReplaySubject,
  Subject,
  takeUntil,
} from 'rxjs';
import { Overlays } from '../feedback/overlays';
import { wait } from '../helpers/wait';
import { askToClosePage } from './ask-to-close-page';
import { nativePort } from './native-port';
import { createForm, type PostedForm } from './posted-form';

/** How the phone's bar looks, whether the page starts without cookies, and whether Android's back key leaves it open. */
export interface EmbeddedBrowserOptions extends Pick<
  OpenWebViewOptions,
  'toolbarColor' | 'toolbarTextColor' | 'clearCookiesOnOpen' | 'disableGoBackOnNativeApplication'
> {
  /** What is read out as the name of the page. */
  readonly name?: string;
}

/** What a page told the app: by `mobileApp.postMessage(data)` on the phone, by `parent.postMessage(data, '*')` in a frame. */
export interface PageMessage {
  readonly data: Readonly<Record<string, unknown>>;
}

export interface EmbeddedPage {
  /** Once, when the window is there; the page in it may still be on its way. */
  readonly shown$: Observable<unknown>;
  readonly messages$: Observable<PageMessage>;
  /** Once, when the page is gone, whoever closed it. */
  readonly exit$: Observable<void>;
  readonly close: () => void;
}

/** The phone's own window lies above the whole app, and so above each question that the app asks. */
interface PhoneWindow extends EmbeddedPage {
  /** Called before each question, so that the patient sees it. */
  readonly hide: () => Promise<void>;
  /** Called after each question. Once all are answered the window comes back, with what was typed in it. */
  readonly show: () => Promise<void>;
}

const risingMs = 1000; // iOS can't hide a window that is still on its way up

/** Shows pages of the web inside the app, below a bar with a close button. */
@Injectable({ providedIn: 'root' })
export class EmbeddedBrowserService {
  private readonly overlays = inject(Overlays);
  private readonly plugin = nativePort<InAppBrowserPlugin | null>('CapgoInAppBrowser', null);
  /** Null where none is open, and always in a browser. */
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
    const close = () => {
      forget();
      opened.close();
    };
    this.openPage = opened;
    opened.exit$.subscribe(forget);
    this.overlays.allClose$.pipe(takeUntil(opened.exit$)).subscribe(close);
    return { ...opened, close };
  }

  /** Whether a web page lies over the app, and nobody has begun to close or leave it. */
  get isPageInUse(): boolean {
    return this.openPage !== null && !this.isLeaving;
  }

  /** Runs `go`, which leads elsewhere and closes the page only at its end. Meanwhile the page doesn't count as in use. */
  async leaveFor(go: () => Promise<unknown>): Promise<void> {
    this.isLeaving = true;
    try {
      await go();
    } finally {
      this.isLeaving = false;
    }
  }

  /**
   * Asks the patient whether the phone's own window may close, and closes it. False when the patient stays there. A second
   * call takes the place of the first one, whose question goes.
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

  /** For a page that uses the microphone and the camera. In a browser it gets a tab: a frame may use neither. */
  createWithDevices(url: string): void {
    if (this.plugin) this.create(url);
    else this.openSystemBrowser(url);
  }

  /** Leaves the app for the phone's own browser. */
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
    const shown$ = new AsyncSubject<void>();
    const messages$ = new Subject<PageMessage>();
    const exit$ = new AsyncSubject<void>();
    const closing$ = new ReplaySubject<void>();
    const closed = this.overlays.openModal(
      () => import('./embedded-page-component').then((file) => file.EmbeddedPageComponent),
      { ...inputs, messages$, closing$ },
      {
        cssClass: 'modal-fullscreen',
        whenShown: () => {
          shown$.complete();
        },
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

  // Windows that the page itself opens report here, too.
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
    throw failure;
  });
  const close = () => {
    // With no window left, Android closes what lies over the app instead: the question for a permission, for one.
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
      await opened.then(({ id }) => plugin.show({ id })).catch(close); // one that nobody sees must not stay
    },
  };
}

function end(messages$: Subject<PageMessage>, exit$: Subject<void>): void {
  messages$.complete();
  exit$.next();
  exit$.complete();
}

/** The phone's browser takes nothing but an address. This one holds a page that sends the form by itself. */
function selfSendingPage({ url, fields }: PostedForm): string {
  const page = document.implementation.createHTMLDocument();
  const form = page.body.appendChild(createForm(page, { url, fields }));
  form.id = 'loginForm';
  page.body.appendChild(page.createElement('script')).textContent = "document.getElementById('loginForm').submit()";
  const bytes = new TextEncoder().encode(`<!doctype html><meta charset="utf-8">${page.body.outerHTML}`);
  return `data:text/html;base64,${btoa(String.fromCharCode(...bytes))}`;
}
