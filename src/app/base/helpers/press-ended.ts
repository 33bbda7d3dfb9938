import { filter, firstValueFrom, fromEvent, interval, merge } from 'rxjs';

/** Waits while a mouse button or finger is down. Moving an element away from under it would make the click miss. */
export async function pressEnded(): Promise<void> {
  // Polls the page: no event tells of a release over a disabled button or a frame, and a tap's `pointerup` comes before
  // this call.
  const isFree$ = interval(20).pipe(filter(() => !document.querySelector(':active')));
  await firstValueFrom(merge(isFree$, fromEvent(document, 'dragend', { capture: true })));
}
