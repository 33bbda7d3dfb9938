import { HttpClient, HttpHeaders, HttpParams, type HttpEvent, type HttpResponse } from '@angular/common/http';
import { inject, type InjectionToken } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { IncompleteRequestError } from '../errors/errors';
import { ApiConfiguration } from './api-configuration';
import { PlusSafeParameterCodec } from './plus-safe-parameter-codec';

/** Values of a path, a query or a header. */
export type Value = string | number | boolean;

/** A parameter of an operation, and where it goes in the request. */
export interface Arg<T = unknown, Required extends boolean = boolean> {
  readonly name: string;
  readonly place: 'path' | 'query' | 'end of query' | 'body' | 'header';
  readonly required: Required;
  readonly key: string;
  readonly type?: T;
}

/** What an operation answers: the accepted media types, and how the body is read. */
export interface Answer<T> {
  readonly accept: readonly string[];
  readonly responseType: 'json' | 'blob' | 'text';
  /** The empty list or record for which the service sends null. Left out where null means that something is missing. */
  readonly whenNull?: T | undefined;
}

type Observe = 'body' | 'response' | 'events';

type Values<A extends readonly Arg[], Done extends unknown[] = []> = A extends readonly [
  Arg<infer T, infer Required>,
  ...infer Rest extends readonly Arg[],
]
  ? Values<Rest, [...Done, ...(Required extends true ? [value: T] : [value?: T | null])]>
  : Done;

/** Calls the back end. After the operation's own arguments come `observe` and `reportProgress`, as in `HttpClient`. */
export interface Operation<T, A extends readonly Arg[]> {
  (...values: [...Values<A>, observe?: 'body', reportProgress?: boolean]): Observable<T>;
  (...values: [...Values<A>, observe: 'response', reportProgress?: boolean]): Observable<HttpResponse<T>>;
  (...values: [...Values<A>, observe: 'events', reportProgress?: boolean]): Observable<HttpEvent<T>>;
  readonly request: string;
  readonly args: A;
}

export const json = <T = unknown>(whenNull?: T): Answer<T> => ({
  accept: ['application/json'],
  responseType: 'json',
  whenNull,
});
/** For operations that ask for no media type, but answer with JSON. */
export const noAccept = <T = unknown>(): Answer<T> => ({ accept: [], responseType: 'json' });
/** A file. The services expect to be asked for JSON here, too. */
export const blob = (): Answer<Blob> => ({ accept: ['application/json'], responseType: 'blob' });

export const path = (name: string): Arg<Value, true> => ({ name, place: 'path', required: true, key: name });
export const query = <T = Value>(key: string): Arg<T, false> => ({ name: key, place: 'query', required: false, key });
export const body = <T = unknown>(name = 'body'): Arg<T, false> => ({
  name,
  place: 'body',
  required: false,
  key: name,
});
export const required = <T>(arg: Arg<T, false>): Arg<T, true> => ({ ...arg, required: true });

export const clientId: Arg<Value, false> = {
  name: 'clientId',
  place: 'header',
  required: false,
  key: 'x-tarnel-client-id',
};
/** The version parameter, which legacy services expect at the end of the query. */
export const apiVersion: Arg<string, true> = {
  name: 'api_version',
  place: 'end of query',
  required: true,
  key: 'api-version',
};
export const leadingApiVersion: Arg<string, true> = { ...apiVersion, place: 'query' };

/** Each client is a table with one `operation(…)` per row. */
export abstract class RestClient {
  readonly httpClient = inject(HttpClient);
  basePath: string;
  defaultHeaders = new HttpHeaders();
  configuration: ApiConfiguration;

  constructor(basePath: InjectionToken<string>, configuration: InjectionToken<ApiConfiguration>, fallback = '/') {
    this.configuration = inject(configuration, { optional: true }) ?? new ApiConfiguration();
    const given = [inject(basePath, { optional: true }), this.configuration.basePath];
    this.basePath = given.find((path) => path) ?? fallback;
  }

  /** @uncalled */
  canConsumeForm(consumes: readonly string[]): boolean {
    return consumes.includes('multipart/form-data');
  }

  /** The client's own Authorization header. Most requests get theirs from `AuthHeaderInterceptor`. */
  protected authorization(): string | undefined {
    return this.configuration.apiKeys?.['Authorization'];
  }

  /** Creates a method that sends "METHOD /path/{name}" and takes the values of `args` in their order. */
  protected operation<T, const A extends readonly Arg[]>(
    request: string,
    answer: Answer<T>,
    ...args: A
  ): Operation<T, A> {
    const [method = '', path = ''] = request.split(' ');

    const call = (...values: unknown[]): Observable<unknown> => {
      args.forEach((arg, at) => {
        this.check(arg, values[at], call);
      });

      let url = path;
      let params = new HttpParams({ encoder: new PlusSafeParameterCodec() });
      let endOfQuery = {};
      let headers = this.defaultHeaders;
      let body: unknown;
      for (const [at, { place, key }] of args.entries()) {
        const value = values[at] as Value | readonly Value[] | null | undefined;
        if (value === null || value === undefined) continue;
        if (place === 'path') url = url.replace(`{${key}}`, encodeURIComponent(String(value)));
        if (place === 'query') params = params.appendAll({ [key]: value });
        if (place === 'end of query') endOfQuery = { [key]: value };
        if (place === 'header') headers = headers.set(key, String(value));
        if (place === 'body') body = value;
      }

      const own = {
        Authorization: this.authorization(),
        Accept: this.configuration.selectHeaderAccept(answer.accept),
        // Set even if an optional body is left out.
        'Content-Type': args.some(({ place }) => place === 'body') ? 'application/json' : undefined,
      };
      for (const [name, value] of Object.entries(own)) if (value) headers = headers.set(name, value);

      const [observe = 'body', reportProgress = false] = values.slice(args.length) as [Observe?, boolean?];
      const answer$ = this.httpClient.request(method, this.basePath + url, {
        body,
        params: params.appendAll(endOfQuery),
        headers,
        withCredentials: this.configuration.withCredentials ?? false,
        responseType: answer.responseType,
        observe,
        reportUploadProgress: reportProgress,
        reportDownloadProgress: reportProgress,
      });
      const { whenNull } = answer;
      return whenNull && observe === 'body' ? answer$.pipe(map((content: unknown) => content ?? whenNull)) : answer$;
    };
    return Object.assign(call, { request, args }) as unknown as Operation<T, A>;
  }

  private check(arg: Arg, value: unknown, operation: unknown): void {
    // Looked up only for an error.
    const name = () => Object.entries(this).find(([, member]) => member === operation)?.[0] ?? '';
    if (arg.required && (value === null || value === undefined)) {
      throw new IncompleteRequestError(`Required parameter ${arg.name} was null or undefined when calling ${name()}.`);
    }
    // Even encoded, browsers resolve these two: the request would go to another path.
    if (arg.place === 'path' && ['.', '..'].includes(String(value))) {
      throw new IncompleteRequestError(`Invalid value for parameter ${arg.name} when calling ${name()}.`);
    }
  }
}
