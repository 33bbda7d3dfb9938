import type { IncomingHttpHeaders } from 'node:http';

/** What a token tells about whoever is signed in. */
export type Claims = Readonly<Record<string, unknown>>;

/** A request, once the practice knows who asks. */
export interface Call {
  /** The values in braces of the route. */
  readonly path: Readonly<Record<string, string>>;
  readonly query: URLSearchParams;
  readonly body: unknown;
  readonly claims: Claims;
  readonly headers: IncomingHttpHeaders;
}

/** Files name their type among the headers; everything else goes out as JSON. Status 0 cuts the line instead. */
export type Answer = readonly [status: number, body?: unknown, headers?: Readonly<Record<string, string>>];
export type Handler = (call: Call) => Answer | Promise<Answer>;
/** By "METHOD /path/{name}". */
export type Routes = Readonly<Record<string, Handler>>;

/**
 * One back-end service. `open` answers anybody; `routes` only who is signed in, and a patient only about themself;
 * `forGuests` who comes into a visit by a link.
 */
export interface Service {
  readonly open?: Routes;
  readonly routes?: Routes;
  readonly forGuests?: Routes;
}

/** Finds the route of a request and reads the values in its path. */
export function match(routes: Routes = {}, method: string, pathname: string): [Handler, Call['path']] | undefined {
  for (const [route, handler] of Object.entries(routes)) {
    const [routeMethod = '', routePath = ''] = route.split(' ');
    if (routeMethod !== method) continue;
    const names = [...routePath.matchAll(/\{(\w+)\}/g)].map(([, name = '']) => name);
    const pattern = routePath.replace(/[.+]/g, '\\$&').replace(/\{\w+\}/g, '([^/]+)');
    const values = new RegExp(`^${pattern}$`).exec(pathname)?.slice(1);
    if (values)
      return [handler, Object.fromEntries(names.map((name, at) => [name, decodeURIComponent(values[at] ?? '')]))];
  }
  return undefined;
}
