import type { IncomingHttpHeaders } from 'node:http';

/** What a token says about its user. */
export type Claims = Readonly<Record<string, unknown>>;

/** A request, as a route's handler gets it. */
export interface Call {
  /** Values for the names in braces in the route. */
  readonly path: Readonly<Record<string, string>>;
  readonly query: URLSearchParams;
  readonly body: unknown;
  readonly claims: Claims;
  readonly headers: IncomingHttpHeaders;
}

/** Files need a Content-Type header; everything else goes out as a page or as JSON. Status 0 cuts the connection. */
export type Answer = readonly [status: number, body?: unknown, headers?: Readonly<Record<string, string>>];
export type Handler = (call: Call) => Answer | Promise<Answer>;
/** By "METHOD /path/{name}". */
export type Routes = Readonly<Record<string, Handler>>;

/**
 * One back-end service. `open` answers everybody, `routes` signed-in users about their own patient, `forGuests` guests
 * of a video visit.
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
