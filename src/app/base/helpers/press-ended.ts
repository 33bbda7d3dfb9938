import { filter, firstValueFrom, fromEvent, interval, merge } from 'rxjs';

/** Waits while a mouse button or finger is down: what moves away from under it isn't clicked. */
export async function pressEnded(): Promise<void> {
  // Looks at the page itself: no event tells of a release over a sleeping button or a frame, and a tap's comes too early.
  const isFree$ = interval(20).pipe(filter(() => !document.querySelector(':active')));
  await firstValueFrom(merge(isFree$, fromEvent(document, 'dragend', { capture: true })));
}
