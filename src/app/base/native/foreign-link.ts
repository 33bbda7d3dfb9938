import { nativePort } from './native-port';

/** Opens the link that was tapped, if any, in HTML that others wrote. It leads out of the app, or nowhere. */
export function followForeignLink(tap: Event): void {
  const link = tap.target instanceof Element && tap.target.closest('a, area, math');
  if (!link) return;
  tap.preventDefault();
  const address = link.getAttribute('href') ?? '';
  if (/^(https?|mailto|tel):/i.test(address) && !opensInApp(address)) window.open(address, '_blank', 'noopener');
}

/**
 * Whether the phone would show this address inside the app. Android does so with the app's own address, which also leads
 * to stored files: an attached page could read the session there.
 */
function opensInApp(address: string): boolean {
  const isOnPhone = nativePort<unknown>('App', null) !== null;
  const { protocol, hostname } = new URL(address, document.baseURI);
  return isOnPhone && protocol === location.protocol && hostname === location.hostname; // Android ignores the port
}
