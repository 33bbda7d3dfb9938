import { concat, defer, filter, finalize, from, NEVER, type Observable, takeUntil, timer } from 'rxjs';
import type { Overlays } from '../../base/feedback/overlays';
import { withLoader } from '../../base/feedback/with-loader';

/**
 * For a file on its way, which may hang for minutes. After so many milliseconds, during which a text may cover the screen,
 * the person is asked whether to wait. Tells when they don't want to any longer.
 */
export function lostPatience(overlays: Overlays, patience: number, loaderText?: string): Observable<unknown> {
  const moment = loaderText === undefined ? NEVER : NEVER.pipe(withLoader(loaderText));
  return concat(moment.pipe(takeUntil(timer(patience))), hearsNotToWait(overlays));
}

function hearsNotToWait(overlays: Overlays): Observable<unknown> {
  return defer(() => {
    const isOver = new AbortController();
    const question = {
      header: 'app.SLOW_FILE',
      message: 'app.SLOW_FILE_HINT',
      buttons: [{ text: 'app.DO_NOT_WAIT', role: 'cancel' }],
      backdropDismiss: false,
    };
    return from(overlays.askAlert(question, isOver.signal)).pipe(
      filter((answer) => answer === 'cancel'),
      finalize(() => {
        isOver.abort();
      }),
    );
  });
}
