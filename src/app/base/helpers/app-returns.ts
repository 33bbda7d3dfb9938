import { filter, fromEvent } from 'rxjs';

/** Emits when the app is on screen again after another app, another tab or a sleeping device. */
export const appReturns$ = fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden));
