import { concat, defer, filter, finalize, from, NEVER, type Observable, takeUntil, timer } from 'rxjs';
import type { Overlays } from '../../base/feedback/overlays';
import { withLoader } from '../../base/feedback/with-loader';

/**
 * Emits when the patient cancels a slow file. They are asked after `timeoutMs`, during which `loaderText` may cover the
 * screen.
 */
export function slowFileCanceled(overlays: Overlays, timeoutMs: number, loaderText?: string): Observable<unknown> {
  const moment = loaderText === undefined ? NEVER : NEVER.pipe(withLoader(loaderText));
  return concat(moment.pipe(takeUntil(timer(timeoutMs))), hearsNotToWait(overlays));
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
