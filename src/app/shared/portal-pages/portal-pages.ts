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
  /** What is read out as the page's name. */
  readonly name?: string;
  /** Asked anew for each try, so that the tokens in it are fresh. Null: the session is over, and nothing opens. */
  readonly page: () => Promise<string | PostedForm | null>;
  /** Asked when the page doesn't tell in time that it is there. Without it nobody waits for that. */
  readonly openFailed?: OpenFailedTexts;
  /** The patient has answered that with no. */
  readonly whenGivenUp?: () => void;
  /** Says that nobody waits any more: nothing opens then and nothing is asked, but a page that is there stays. */
  readonly signal?: AbortSignal;
}

// What every page of the portal tells as its `action`:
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
   * What the page tells, until it is closed; who stops listening closes it. "Please wait" covers the app until its
   * window is there. A page that doesn't report in time gives way to a question, and the next one goes on in the same
   * stream.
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
   * While the page is there nobody touches the app, and nobody is signed out for that. What the page tells shows that
   * somebody is there: after an hour without a word, whoever closes it may be somebody else.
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
