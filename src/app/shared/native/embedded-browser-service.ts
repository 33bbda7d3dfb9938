import { inject, Injectable } from '@angular/core';
import type { InAppBrowserPlugin, OpenWebViewOptions } from '@capgo/capacitor-inappbrowser';
import { TranslateService } from '@ngx-translate/core';
import { AsyncSubject, type Observable, ReplaySubject, Subject } from 'rxjs';
import { Overlays } from '../feedback/overlays';
import { nativePort } from './native-port';

/** How the phone's bar looks and whether the page starts without cookies. */
export type EmbeddedBrowserOptions = Pick<
  OpenWebViewOptions,
  'toolbarColor' | 'toolbarTextColor' | 'clearCookiesOnOpen'
>;

/** What a page told the app: by `mobileApp.postMessage(data)` on the phone, by `parent.postMessage(data, '*')` in a frame. */
export interface PageMessage {
  readonly data: Readonly<Record<string, unknown>>;
}

export interface EmbeddedPage {
  readonly messages$: Observable<PageMessage>;
  /** Once, when the page is gone, whoever closed it. */
  readonly exit$: Observable<void>;
  readonly close: () => void;
}

/** Shows pages of the web inside the app, below a bar with a close button. */
@Injectable({ providedIn: 'root' })
export class EmbeddedBrowserService {
  private readonly overlays = inject(Overlays);
  private readonly translate = inject(TranslateService);
  private readonly plugin = nativePort<InAppBrowserPlugin | null>('CapgoInAppBrowser', null);

  create(url: string, options: EmbeddedBrowserOptions = {}): EmbeddedPage {
    return this.plugin ? openWebView(this.plugin, { ...options, url }) : this.openFrame(url);
  }

  /** Leaves the app for the phone's own browser. */
  openSystemBrowser(url: string): void {
    window.open(url, '_blank', 'noopener');
  }

  private openFrame(url: string): EmbeddedPage {
    const messages$ = new Subject<PageMessage>();
    const exit$ = new AsyncSubject<void>();
    const closing$ = new ReplaySubject<void>();
    const closed = this.overlays.openModal(
      () => import('./embedded-page-component').then((file) => file.EmbeddedPageComponent),
      { url, messages$, closing$ },
      {
        cssClass: 'modal-fullscreen',
        htmlAttributes: { 'aria-label': this.translate.instant('app.WEB_PAGE') as string },
      },
    );
    void closed.finally(() => {
      end(messages$, exit$);
    });
    return {
      messages$,
      exit$,
      close: () => {
        closing$.next();
      },
    };
  }
}

function openWebView(plugin: InAppBrowserPlugin, options: OpenWebViewOptions): EmbeddedPage {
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
  exit$.subscribe(() => {
    for (const listener of listeners) void listener.then((handle) => handle.remove());
  });
  opened.catch((failure: unknown) => {
    end(messages$, exit$);
    throw failure;
  });
  return {
    messages$,
    exit$,
    close: () => void opened.then(({ id }) => plugin.close({ id })).catch(() => undefined), // gone already
  };
}

function end(messages$: Subject<PageMessage>, exit$: Subject<void>): void {
  messages$.complete();
  exit$.next();
  exit$.complete();
}
