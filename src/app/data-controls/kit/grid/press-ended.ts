import { firstValueFrom, fromEvent, merge } from 'rxjs';
import { wait } from '../../../base/helpers/wait';

/** Waits for a mouse button or finger that is down: what moves away from under it isn't clicked. */
export async function pressEnded(): Promise<void> {
  await wait(0); // Firefox moves the focus first, and only then counts the element as pressed
  if (document.querySelector(':active'))
    await firstValueFrom(merge(...['mouseup', 'dragend'].map((end) => fromEvent(document, end, { capture: true }))));
}
