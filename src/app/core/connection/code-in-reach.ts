import { nativePort } from '../../base/native/native-port';

/**
 * Whether parts of the app that aren't loaded yet can be: a browser fetches them from the server, a phone has them all.
 */
const isCodeInReach = () => navigator.onLine || nativePort<object | null>('Network', null) !== null;

/**
 * Waits until the app's code can be loaded. For code that nobody is waiting for: if loading fails once, Firefox doesn't
 * try again until the app restarts.
 */
export async function whenCodeIsInReach(): Promise<void> {
  if (isCodeInReach()) return;
  await new Promise((goOn) => {
    addEventListener('online', goOn, { once: true });
  });
}
