/*
 * Checks the way of an error from the handler to the toast and to the server. The monitor is
 * tested with a fake clock and a fake sender, the logger with Angular's HTTP test backend, and the
 * global handler with a toast function that records its calls. Several tests put the word "secret"
 * into the input and then search everything that was sent or printed for it.
 */
import { HttpErrorResponse, HttpHeaders, provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { CapacitorException } from '@capacitor/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom, NEVER, type Observable, of, throwError, timeout } from 'rxjs';
import {
  ContactPracticeError,
  ExplainedError,
  FailedAction,
  MissingTokenError,
  TitledError,
} from '../../base/errors/errors';
import { Overlays } from '../../base/feedback/overlays';
import { EnvironmentToken, type AppEnvironment } from '../config/environment';
import { WindowService } from '../window/window-service';
import { AppLogger } from './app-logger';
import { GlobalErrorHandler } from './global-error-handler';
import { LogLevel } from './log-level';
import { ServerLogMonitor } from './server-log-monitor';
import type { ServerLogRecord } from './server-log-record';
import { ServerLogSender } from './server-log-sender';
import { withoutSecrets } from './without-secrets';

describe('ServerLogMonitor', () => {
  // Holds a copy of the records for each call of the sender, whether or not the upload succeeds.
  const uploads: (readonly ServerLogRecord[])[] = [];
  // Read anew at each upload, so a test can let one upload fail and the next succeed.
  let answer: () => Observable<unknown>;
  let monitor: ServerLogMonitor;

  beforeEach(() => {
    // Must come before the monitor is created, because its constructor starts the interval and
    // would otherwise use the real clock.
    vi.useFakeTimers();
    vi.spyOn(console, 'error').mockReturnValue();
    // The array is shared by the tests of this block, so it is emptied rather than replaced.
    uploads.length = 0;
    TestBed.configureTestingModule({
      providers: [
        {
          provide: EnvironmentToken,
          useValue: { serverLogging: { enabled: true }, APP_BASE_PATH: '/' } as AppEnvironment,
        },
        {
          provide: ServerLogSender,
          useValue: { sendLogs: (records: readonly ServerLogRecord[]) => (uploads.push([...records]), answer()) },
        },
      ],
    });
    // Creating the monitor starts its timer. The configuration above names no interval, so the
    // default of 60,000 ms applies, which is the step by which the tests move the clock.
    monitor = TestBed.inject(ServerLogMonitor);
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  // Goes straight to the monitor, without the logger and its facility, so file, line and time are
  // fixed values.
  const log = (message: unknown, ...additional: unknown[]) => {
    monitor.onLog({
      level: LogLevel.ERROR,
      message,
      additional,
      fileName: 'a.ts',
      lineNumber: 42,
      timestamp: new Date(0),
    });
  };
  const lastUpload = () => uploads.at(-1)?.map(({ message }) => message);

  // The first upload fails, so the second carries "first" again. While that one is being sent,
  // another error is logged; the success removes "first" alone, and the event `beforeunload`
  // uploads the other. After that nothing is stored, so the next minute adds no fourth upload.
  it('keeps errors until they have arrived, and drops only those that did', () => {
    answer = () => throwError(() => new Error('offline'));
    log('first');
    vi.advanceTimersByTime(60_000);
    // Logs from inside the upload, after the monitor has copied its records but before it hears of
    // the success.
    answer = () => {
      log('came meanwhile');
      return of(null);
    };
    vi.advanceTimersByTime(60_000);
    expect(lastUpload()).toEqual(['first']);
    answer = () => of(null);
    window.dispatchEvent(new Event('beforeunload'));
    expect(lastUpload()).toEqual(['came meanwhile']);
    vi.advanceTimersByTime(60_000);
    expect(uploads).toHaveLength(3);
  });

  it('describes a failed request without the token that it carried', () => {
    answer = () => of(null);
    const request = { headers: new HttpHeaders({ authorization: 'Bearer secret', Accept: 'text/html' }) };
    const response = new HttpErrorResponse({ status: 0, url: 'https://a.test/sign-in?key=secret' });
    // The message has no text, which brings the replacement text, and the details lie in a nested
    // list, which the monitor has to search. The token is in a header and the key in the address,
    // so both ways of leaving them out are tested.
    log({}, [{ stack: 'the stack' }, { type: 'unknown-error-details', value: { request, response } }]);
    vi.advanceTimersByTime(60_000);
    expect(uploads[0]?.[0]).toMatchObject({
      message: 'Error: no log message',
      stackTrace: 'the stack',
      lineNumber: '42',
      status: '0',
      requestHeaders: '{"Accept":["text/html"]}',
    });
    expect(JSON.stringify(uploads)).not.toContain('secret');
  });
});

// Runs the plain `AppLogger` with the real facility, so that both the console and the upload are
// covered.
it('says of a failed request neither the keys in its address nor its answer', () => {
  const print = vi.spyOn(console, 'error').mockReturnValue();
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  // The colon in `10:00` matters: if the removal stopped at the first colon, the key behind it
  // would remain in the message.
  const url = 'https://a.test/x?at=10:00&key=secret';
  const failure = new HttpErrorResponse({ status: 409, statusText: 'Conflict', url, error: { diagnosis: 'secret' } });
  // The failure is given twice, as the message and as an extra argument, because the console
  // prints both.
  TestBed.inject(AppLogger).error(failure, failure);
  // `expectOne` also fails if there is no request or more than one.
  const sent: unknown = TestBed.inject(HttpTestingController).expectOne(() => true).request.body;
  expect(sent).toMatchObject({ message: 'Http failure response for https://a.test/x?…: 409 Conflict' });
  expect(JSON.stringify([sent, print.mock.calls])).not.toContain('secret');
  print.mockRestore();
  expect(withoutSecrets('Failed: data:text/html;base64,c2VjcmV0 (net)')).toBe('Failed: data:… (net)');
  // A question mark in an ordinary sentence must not be taken for the start of a query.
  expect(withoutSecrets('Really? Yes = no')).toBe('Really? Yes = no');
  // Numbers of 14, 15 and 16 digits are replaced, also with spaces or hyphens between the groups,
  // while the date in the same message stays.
  for (const card of ['4111111111111111', '4111 1111 1111 1111', '3782-822463-10005', '30569309025904'])
    expect(withoutSecrets(new Error(`Card ${card}: declined on 2026-03-02`)).message).toBe(
      'Card …: declined on 2026-03-02',
    );
  // Long numbers are not removed as such: one of 20 digits and a time in milliseconds with 13
  // digits stay readable.
  expect(withoutSecrets('No 12345678901234567890 at 1772445600000')).toBe('No 12345678901234567890 at 1772445600000');
});

describe('GlobalErrorHandler', () => {
  // Returns the arguments of each toast, so an empty list means that nothing was shown. The
  // translation gives back its key, which lets the tests compare keys instead of texts.
  const shownFor = (error: unknown): unknown[][] => {
    const showDismissToast = vi.fn();
    TestBed.configureTestingModule({
      providers: [
        { provide: AppLogger, useValue: { error: vi.fn() } },
        { provide: Overlays, useValue: { showDismissToast } },
        { provide: WindowService, useValue: { reload: vi.fn() } },
        { provide: TranslateService, useValue: { instant: (key: string) => key } },
      ],
    });
    TestBed.inject(GlobalErrorHandler).handleError(error);
    return showDismissToast.mock.calls;
  };

  // Each row has a name, the error and the expected text; undefined stands for no toast. The rows
  // for noise need `SHOW_CLIENT_ERROR` to be off. Several pairs differ only in `FailedAction`: a
  // bare `TypeError` shows nothing, but the same error inside a `FailedAction` shows
  // `error.SERVER_ERROR`.
  it.each([
    ['an error of the practice', new Error('No such appointment'), 'No such appointment'],
    ['a titled error, even with a known text', new TitledError('Title', 'Not found'), 'Not found'],
    ['what a promise was rejected with', { message: 'Uncaught', rejection: new Error('Inner') }, 'Inner'],
    ['nothing for a fault of the program', new TypeError('x is undefined'), undefined],
    ['nothing for a lost connection', new Error('Http failure: 0 Unknown Error'), undefined],
    ['nothing without words', new Error(''), undefined],
    ['nothing when the practice should be called', new ContactPracticeError(), undefined],
    [
      'no address of a refused request',
      new HttpErrorResponse({ status: 409, url: 'https://a.test/1001' }),
      'error.SERVER_ERROR',
    ],
    [
      'a lost connection to somebody who waits',
      new FailedAction(new HttpErrorResponse({ status: 0 })),
      'login.NO_CONNECTION',
    ],
    [
      'no fault of the program to somebody who waits',
      new FailedAction(new TypeError('x is undefined')),
      'error.SERVER_ERROR',
    ],
    [
      'what was done, and why it failed',
      new FailedAction(new ExplainedError('Not saved: ', new HttpErrorResponse({ status: 0 }))),
      'Not saved: login.NO_CONNECTION',
    ],
    [
      'that the device is full',
      new DOMException('The current transaction exceeded its quota limitations.', 'QuotaExceededError'),
      'error.DEVICE_FULL',
    ],
    [
      'that the phone is full',
      new FailedAction(new CapacitorException("'writeFile' failed with: ENOSPC (No space left on device)")),
      'error.DEVICE_FULL',
    ],
    [
      'none of a plugin’s own words to somebody who waits',
      new FailedAction(new CapacitorException("'writeFile' failed with: EACCES")),
      'error.NOT_OPENED',
    ],
    ['nothing for a plugin’s failure that nobody waits for', new CapacitorException('Not ready'), undefined],
    [
      'somebody who waits whom to call',
      new FailedAction(new ContactPracticeError()),
      new ContactPracticeError().message,
    ],
  ])('shows %s', (_, error, shown) => {
    expect(shownFor(error)).toEqual(shown ? [[shown, 'error']] : []);
  });

  it('treats a request without an answer in time as a lost connection', async () => {
    // `NEVER` gives no value, so `timeout(0)` fails with the timeout error of RxJS, which `catch`
    // turns into an ordinary value.
    const tooSlow = await firstValueFrom(NEVER.pipe(timeout(0))).catch((failure: unknown) => failure);
    expect(shownFor(tooSlow)).toEqual([['login.NO_CONNECTION', 'error']]);
  });

  // No translation is provided here: the handler returns after the reload, before it needs any
  // words.
  it('starts the app again when the token has gone', () => {
    const reload = vi.fn();
    TestBed.configureTestingModule({
      providers: [
        { provide: AppLogger, useValue: { error: vi.fn() } },
        { provide: WindowService, useValue: { reload } },
      ],
    });
    TestBed.inject(GlobalErrorHandler).handleError(new MissingTokenError());
    expect(reload).toHaveBeenCalledOnce();
  });
});
