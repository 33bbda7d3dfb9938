import { inject, Injectable } from '@angular/core';
import { catchError, defer, EMPTY, Observable, switchMap } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { withLoader } from '../../base/feedback/with-loader';
import { EmbeddedBrowserService, type PageMessage } from '../../base/native/embedded-browser-service';
import type { PostedForm } from '../../base/native/posted-form';
import { InactivityWatch } from '../../core/session/inactivity-watch';

/** Keys of the question whether to try again. */
interface OpenFailedTexts {
  readonly header: string;
  readonly subHeader: string;
}

export interface PortalPageRequest {
  /** The page's name for screen readers. */
  readonly name?: string;
  /** Gives the address or the form to post, with fresh tokens for each try. Null when the session is over. */
  readonly page: () => Promise<string | PostedForm | null>;
  /** Asked if the page doesn't report in time that it is open. Without it there is no time limit. */
  readonly openFailed?: OpenFailedTexts;
  /** Called when the patient doesn't want to try again. */
  readonly whenGivenUp?: () => void;
  /** Aborted when the caller no longer waits: nothing opens or is asked then, but an open page stays. */
  readonly signal?: AbortSignal;
}

// The `action` of messages that every page of the portal sends:
const openSucceedAction = 'openSucceed';
export const closeAction = 'close';

const failureTimeoutMs = 30_000;

class SilentPageError extends Error {
  constructor(readonly question: OpenFailedTexts) {
    super();
  }
}

/** Shows pages of the practice's portal inside the app, with the patient signed in there. */
@Injectable({ providedIn: 'root' })
export class PortalPages {
  private readonly browser = inject(EmbeddedBrowserService);
  private readonly inactivityWatch = inject(InactivityWatch);
  private readonly overlays = inject(Overlays);

  /**
   * Emits the page's messages until it is closed; unsubscribing closes it. If the page doesn't report in time, the
   * patient may try again, in the same stream.
   */
  open(request: PortalPageRequest): Observable<PageMessage['data']> {
    return defer(() => request.page()).pipe(
      withLoader(),
      switchMap((page) => (page && !request.signal?.aborted ? this.show(page, request) : EMPTY)),
      catchError((failure: unknown) => {
        if (!(failure instanceof SilentPageError)) throw failure;
        return defer(() => this.askToRetry(failure.question, request.signal)).pipe(
          switchMap((again) => {
            if (again) return this.open(request);
            request.whenGivenUp?.();
            return EMPTY;
          }),
        );
      }),
    );
  }

  /**
   * Pauses the sign-out for inactivity, as the app sees no touch meanwhile. Each message starts the pause again: after
   * an hour without one, `endPause` signs out.
   */
  private show(
    address: string | PostedForm,
    { name, openFailed, signal }: PortalPageRequest,
  ): Observable<PageMessage['data']> {
    return new Observable((reader) => {
      this.inactivityWatch.pause();
      const page = this.browser.create(address, {
        clearCookiesOnOpen: true,
        disableGoBackOnNativeApplication: true,
        ...(name && { name }),
      });
      page.shown$.pipe(withLoader()).subscribe();
      let question: OpenFailedTexts | undefined;
      const timer = setTimeout(() => {
        question = openFailed;
        if (question) page.close();
      }, failureTimeoutMs);
      const stopWaiting = () => {
        clearTimeout(timer);
      };
      signal?.addEventListener('abort', stopWaiting);
      page.messages$.subscribe(({ data }) => {
        this.inactivityWatch.pause();
        if (data['action'] === openSucceedAction) stopWaiting();
        if (data['action'] === closeAction) page.close();
        reader.next(data);
      });
      page.exit$.subscribe(stopWaiting);
      page.exit$.pipe(switchMap(() => this.inactivityWatch.endPause())).subscribe((isSignedIn) => {
        if (question && isSignedIn) reader.error(new SilentPageError(question));
        else reader.complete();
      });
      return () => {
        page.close();
      };
    });
  }

  private async askToRetry({ header, subHeader }: OpenFailedTexts, signal?: AbortSignal): Promise<boolean> {
    const question = {
      mode: 'ios' as const,
      header,
      subHeader,
      buttons: [
        { text: 'app.NO', role: 'cancel' },
        { text: 'app.YES', role: 'confirm' },
      ],
    };
    return (await this.overlays.askAlert(question, signal)) === 'confirm';
  }
}
