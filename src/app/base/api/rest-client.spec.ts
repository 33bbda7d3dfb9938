/*
 * Checks the requests that `operation` builds, without a network. `GroupsApi` declares operations
 * that cover the kinds of parameters; `groupsApi` creates it with a chosen configuration and a
 * handler that records each request in `sent` and answers at once. The tests then compare what was
 * recorded, mostly as text from `written`. Since the handler answers synchronously, they can look
 * at `sent` right after subscribing, but a request that nobody subscribes to is never recorded.
 */
import { HttpClient, HttpHandler, HttpResponse, type HttpEvent, type HttpRequest } from '@angular/common/http';
import { InjectionToken, Injector, runInInjectionContext } from '@angular/core';
import { of, type Observable } from 'rxjs';
import { ApiConfiguration } from './api-configuration';
import {
  apiVersion,
  blob,
  body,
  clientId,
  json,
  leadingApiVersion,
  noAccept,
  path,
  query,
  required,
} from './rest-client';
import { TokenClient } from './token-client';

const GroupsBasePath = new InjectionToken<string>('GroupsBasePath');
const GroupsConfiguration = new InjectionToken<ApiConfiguration>('GroupsConfiguration');

class GroupsApi extends TokenClient {
  /**
   * The plus sign in `Status+` is there to show that keys are encoded as well as values.
   */
  readonly groupsGet = this.operation(
    'GET /groups',
    json<string[]>(),
    query('Search'),
    query<string[]>('Status+'),
    clientId,
  );
  /**
   * The argument of `json` is the answer to give in place of null.
   */
  readonly groupMembersGet = this.operation('GET /members', json<string[]>([]));
  /**
   * Lists day before id, against their order in the address: arguments follow this list, while
   * values find their place by name.
   */
  readonly groupGet = this.operation('GET /groups/{id}range/{day}', json(), path('day'), path('id'));
  readonly groupPost = this.operation('POST /groups/{id}', noAccept(), body<{ name: string }>(), path('id'));
  /**
   * Names the body 'ids', which the message about a missing argument then uses.
   */
  readonly groupDelete = this.operation('DELETE /groups', noAccept(), required(body<number[]>('ids')));
  readonly groupPhotoGet = this.operation('GET /photo', blob(), required(query('size')));
  /**
   * Describes the answer by a plain object, for a media type that has no helper here.
   */
  readonly groupPageGet = this.operation('GET /page', { accept: ['text/html'], responseType: 'text' });
  /**
   * The version is the first argument in both this operation and the next, but here it ends the
   * query and there it begins it.
   */
  readonly oldGet = this.operation('GET /old', json(), apiVersion, query('key'));
  readonly olderGet = this.operation('GET /older', json(), leadingApiVersion, query('key'));

  constructor() {
    super(GroupsBasePath, GroupsConfiguration);
  }
}

/**
 * Shared by the handler and the tests; `groupsApi` starts a new list, so a test sees its own
 * requests alone.
 */
let sent: HttpRequest<unknown>[];

class AnsweringHandler extends HttpHandler {
  override handle(request: HttpRequest<unknown>): Observable<HttpEvent<unknown>> {
    sent.push(request);
    // Carries no body, so callers receive null unless the operation names a replacement.
    return of(new HttpResponse({ status: 200 }));
  }
}

/**
 * Provides both tokens even when a value is undefined, which stands for a setting that isn't
 * there. The client is created in an injection context because its base class looks the tokens up.
 */
function groupsApi(configuration?: ApiConfiguration, basePath?: string): GroupsApi {
  sent = [];
  const providers = [
    { provide: HttpClient, useValue: new HttpClient(new AnsweringHandler()) },
    { provide: GroupsConfiguration, useValue: configuration },
    { provide: GroupsBasePath, useValue: basePath },
  ];
  return runInInjectionContext(Injector.create({ providers }), () => new GroupsApi());
}

/** A request as lines of text: method and address, headers, body. */
function written(request: HttpRequest<unknown> | undefined): string[] {
  if (!request) return [];
  // Keeps the order in which the headers were set, so the expected lines depend on it: the client
  // id comes before Accept.
  const headers = request.headers.keys().map((name) => `${name}: ${request.headers.get(name) ?? ''}`);
  return [
    `${request.method} ${request.urlWithParams}`,
    ...headers,
    ...(request.body ? [JSON.stringify(request.body)] : []),
  ];
}

const accept = 'Accept: application/json';
const contentType = 'Content-Type: application/json';

describe('RestClient', () => {
  // Each row gives a title, a call and the request as text. Null, undefined and an empty list send
  // nothing, but '', false and 0 count as values. In the row on path values, day is 'a/b c' and id
  // is '{day}?+$&'. The id must arrive as %7Bday%7D%3F%2B%24%26, which fails if inserted text is
  // searched for places again or if '$&' is read as a replacement pattern.
  it.each<[what: string, call: (api: GroupsApi) => Observable<unknown>, request: string[]]>([
    ['nothing for what is left out', (api) => api.groupsGet(null, undefined), ['GET /api/groups', accept]],
    ['empty text', (api) => api.groupsGet(''), ['GET /api/groups?Search=', accept]],
    [
      'false, and 0 as client',
      (api) => api.groupsGet(false, [], 0),
      ['GET /api/groups?Search=false', 'x-tarnel-client-id: 0', accept],
    ],
    [
      'lists key by key, a plus sign as one',
      (api) => api.groupsGet('a+b', ['x', 'y+']),
      ['GET /api/groups?Search=a%2Bb&Status%2B=x&Status%2B=y%2B', accept],
    ],
    [
      'path values inside their place',
      (api) => api.groupGet('a/b c', '{day}?+$&'),
      ['GET /api/groups/%7Bday%7D%3F%2B%24%26range/a%2Fb%20c', accept],
    ],
    ['an empty path value', (api) => api.groupGet(0, ''), ['GET /api/groups/range/0', accept]],
    [
      'the body as it is',
      (api) => api.groupPost({ name: 'Tuesday' }, 7),
      ['POST /api/groups/7', contentType, '{"name":"Tuesday"}'],
    ],
    ['the type of a body that is left out', (api) => api.groupPost(null, 7), ['POST /api/groups/7', contentType]],
    ['a DELETE with a body', (api) => api.groupDelete([1, 2]), ['DELETE /api/groups', contentType, '[1,2]']],
    ['another media type', (api) => api.groupPageGet(), ['GET /api/page', 'Accept: text/html']],
    ['the version last', (api) => api.oldGet('1.0', 'k'), ['GET /api/old?key=k&api-version=1.0', accept]],
    ['the version first', (api) => api.olderGet('1.0', 'k'), ['GET /api/older?api-version=1.0&key=k', accept]],
  ])('sends %s', (_, call, request) => {
    call(groupsApi(new ApiConfiguration({ basePath: '/api' }))).subscribe();
    expect(written(sent[0])).toEqual(request);
  });

  // What to observe and whether to report progress follow the declared parameters.
  it('asks for what its caller wants to observe', () => {
    const api = groupsApi(new ApiConfiguration({ withCredentials: true }));
    const events: unknown[] = [];
    api.groupPhotoGet('small', 'events', true).subscribe((event) => events.push(event));
    // The nulls fill the places of the status list and the client id; without them 'response'
    // would be taken for the status.
    api.groupsGet('a', null, null, 'response').subscribe((response) => events.push(response.status));
    api.groupsGet().subscribe((body) => events.push(body));

    // One entry for each call: the whole event, the status of the response, and the bare body,
    // which is null.
    expect(events).toEqual([expect.any(HttpResponse), 200, null]);
    expect(
      sent.map((request) => [
        request.responseType,
        request.withCredentials,
        request.reportUploadProgress,
        request.reportDownloadProgress,
      ]),
    ).toEqual([
      ['blob', true, true, true],
      ['json', true, false, false],
      ['json', true, false, false],
    ]);
  });

  // Both calls get the same null answer; `groupMembersGet` turns it into its declared empty list,
  // `groupsGet` passes it on.
  it('takes null for an empty list only where the operation says so', () => {
    const api = groupsApi();
    const answers: unknown[] = [];
    for (const answer$ of [api.groupMembersGet(), api.groupsGet()]) answer$.subscribe((body) => answers.push(body));
    expect(answers).toEqual([[], null]);
  });

  // With two arguments missing, the message names the one declared first. The casts get past the
  // compiler, which would refuse these calls. '.' and '..' are refused because encoding leaves
  // dots as they are, and an address reads such a segment as a step within the path.
  it.each<[message: string, call: (api: GroupsApi) => unknown]>([
    [
      'Required parameter day was null or undefined when calling groupGet.',
      (api) => api.groupGet(null as never, null as never),
    ],
    [
      'Required parameter id was null or undefined when calling groupPost.',
      (api) => api.groupPost(null, undefined as never),
    ],
    ['Required parameter ids was null or undefined when calling groupDelete.', (api) => api.groupDelete(null as never)],
    ['Required parameter api_version was null or undefined when calling oldGet.', (api) => api.oldGet(null as never)],
    ['Invalid value for parameter id when calling groupGet.', (api) => api.groupGet(1, '..')],
    ['Invalid value for parameter day when calling groupGet.', (api) => api.groupGet('.', 1)],
  ])('refuses at the call: %s', (message, call) => {
    const api = groupsApi();
    // Nobody subscribes here: the error must come from the call itself, not through the
    // observable.
    expect(() => call(api)).toThrow(message);
    expect(sent).toEqual([]);
  });

  // The setting wins over the configuration unless it is empty. With neither, the address is
  // expected to start with a slash of its own, hence the two in '//groups'.
  it.each([
    ['nothing', undefined, undefined, '//groups'],
    ['an empty setting', { basePath: '/configured' }, '', '/configured/groups'],
    ['both', { basePath: '/configured' }, '/setting', '/setting/groups'],
    ['the setting alone', undefined, '/setting', '/setting/groups'],
  ])('finds its service, given %s', (_, fields, basePath, url) => {
    // `&&` lets undefined through, so those rows run without any configuration.
    groupsApi(fields && new ApiConfiguration(fields), basePath)
      .groupsGet()
      .subscribe();
    expect(sent[0]?.url).toBe(url);
  });

  // The key is sent as it stands, the token after 'Bearer '. An empty token counts as none, which
  // lets the key through in the second row.
  it.each([
    ['no header', {}, null],
    ['the API key', { apiKeys: { Authorization: 'key' }, accessToken: '' }, 'key'],
    ['the token before the key', { apiKeys: { Authorization: 'key' }, accessToken: 'token' }, 'Bearer token'],
  ])('authorizes itself by %s', (_, fields, header) => {
    groupsApi(new ApiConfiguration(fields)).groupsGet().subscribe();
    expect(sent[0]?.headers.get('Authorization')).toBe(header);
  });

  // The first call takes token 1 and waits, the second takes 2 and is sent at once. Subscribing
  // twice to the first then sends 1 both times, which gives the order 2, 1, 1. Whoever wants a
  // fresh token must call the operation again.
  it('asks for the token once at each call, not when the request is sent again', () => {
    let count = 0;
    const api = groupsApi(new ApiConfiguration({ accessToken: () => String(++count) }));
    const first = api.groupsGet();
    api.groupsGet().subscribe();
    first.subscribe();
    first.subscribe();
    expect(sent.map((request) => request.headers.get('Authorization'))).toEqual(['Bearer 2', 'Bearer 1', 'Bearer 1']);
  });
});
