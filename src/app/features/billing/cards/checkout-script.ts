import { Observable } from 'rxjs';
import { NoConnectionError } from '../../../base/errors/errors';

const callbackPlaceholder = 'callback=CALLBACK_PLACEHOLDER';

/**
 * Adds the card processor's script to the page, and emits when it has loaded. Some addresses have a placeholder for the
 * name of a function, which the script calls then.
 */
export function loadCheckoutScript(address: string): Observable<void> {
  return new Observable((reader) => {
    const done = () => {
      reader.next();
      reader.complete();
    };
    const callback = `callback_${crypto.randomUUID().replaceAll('-', '_')}`;
    const script = document.createElement('script');
    script.async = false;
    script.src = address.replace(callbackPlaceholder, `callback=${callback}`);
    script.onload = done;
    script.onerror = () => {
      reader.error(new NoConnectionError());
    };
    if (address.includes(callbackPlaceholder)) Object.assign(window, { [callback]: done });
    document.body.append(script);
    return () => Reflect.deleteProperty(window, callback);
  });
}
