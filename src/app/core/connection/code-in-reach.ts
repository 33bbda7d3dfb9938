import { nativePort } from '../../base/native/native-port';

/** A browser fetches the app's code over the line; a phone has it all, whatever it thinks of its network. */
const isCodeInReach = () => navigator.onLine || nativePort<object | null>('Network', null) !== null;

/** For code that nobody waits for: Firefox never asks again for what it once failed to get, until the app starts anew. */
export async function whenCodeIsInReach(): Promise<void> {
  if (isCodeInReach()) return;
  await new Promise((goOn) => {
    addEventListener('online', goOn, { once: true });
  });
}
