import { filter, firstValueFrom, fromEvent, interval, merge } from 'rxjs';

/** Waits while a mouse button or finger is down. Moving an element away from under it would make the click miss. */
export async function pressEnded(): Promise<void> {
  // The caller goes on before the click's other listeners, which may need what it does next, such as saving a text.
  // Not at `mouseup`: if the pressed button changed then, its click would be lost.
  const isReleased$ = ['click', 'dragend'].map((end) => fromEvent(document, end, { capture: true }));
  // Also polls the page: no event tells of a release over a disabled button or a frame.
  const isFree$ = interval(20).pipe(filter(() => !document.querySelector(':active')));
  await firstValueFrom(merge(isFree$, ...isReleased$));
}
