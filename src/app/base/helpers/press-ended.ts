import { filter, firstValueFrom, fromEvent, interval, merge } from 'rxjs';

/** Waits while a mouse button or finger is down. Moving an element away from under it would make the click miss. */
export async function pressEnded(): Promise<void> {
  // `mouseup` comes before the click, whose listeners may need what the caller does next, such as saving a text.
  const isReleased$ = ['mouseup', 'dragend'].map((end) => fromEvent(document, end, { capture: true }));
  // Also polls the page: no event tells of a release over a disabled button or a frame.
  const isFree$ = interval(20).pipe(filter(() => !document.querySelector(':active')));
  await firstValueFrom(merge(isFree$, ...isReleased$));
}
