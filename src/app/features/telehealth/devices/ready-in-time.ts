import { secondsToMs } from '../../../base/helpers/date-helpers';
import { wait } from '../../../base/helpers/wait';

/** Waits for devices, but not for ever: the browser's question about them may stand unanswered. */
export async function readyInTime(devices: Promise<unknown>): Promise<void> {
  await Promise.race([devices, wait(secondsToMs(10))]);
}
