import { nativePort } from '../native/native-port';

/** Whether the app can load the rest of its code: a browser fetches it from the server, a phone has it all. */
const isCodeInReach = () => navigator.onLine || nativePort<object | null>('Network', null) !== null;

/**
 * Waits until the app's code can be loaded. Call it before loading code that the patient isn't waiting for: if loading
 * fails once, Firefox doesn't try again until the app restarts.
 */
export async function whenCodeIsInReach(): Promise<void> {
  if (isCodeInReach()) return;
  await new Promise((goOn) => {
    addEventListener('online', goOn, { once: true });
  });
}
