import { firstValueFrom, fromEvent, merge } from 'rxjs';

/** Waits for a mouse button or finger that is down: what moves away from under it isn't clicked. */
export async function pressEnded(): Promise<void> {
  if (document.querySelector(':active'))
    await firstValueFrom(merge(...['mouseup', 'dragend'].map((end) => fromEvent(document, end, { capture: true }))));
}
