/*
 * Tests how a card is entered through the processor's form, with the service that loads and opens
 * this form left real. Only the surroundings are replaced: the `PayWithConverge` global, the API,
 * the platform, the logger and the timeout. A test subscribes, fires events on the script tag that
 * appears in the document, and then answers through the callbacks given to the opened form.
 */
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { of, throwError } from 'rxjs';
import { EnvironmentToken } from '../../../core/config/environment';
import { AppLogger } from '../../../core/logging/app-logger';
import { CardApiService } from './card-api-service';
import { CardEntryService } from './card-entry-service';
import { IosLightboxProxyService } from './ios-lightbox-proxy-service';

type Callbacks = Record<
  'onReady' | 'onCancelled' | 'onApproval' | 'onDeclined' | 'onError',
  (answer?: unknown) => void
>;

/**
 * The last part of the script test reads the name of a function on `window` from the `callback`
 * parameter of the loaded address.
 */
const address = 'https://checkout.test/script.js?callback=CALLBACK_PLACEHOLDER';
/**
 * Searches the document anew on every call, so the counts include tags added since the last one.
 */
const scripts = () => [...document.querySelectorAll<HTMLScriptElement>('script[src^="https://checkout.test"]')];

function setUp(token$ = of('transaction-1')) {
  const lightbox = vi.fn<(fields: object, callbacks: Callbacks) => void>();
  vi.stubGlobal('PayWithConverge', { open: lightbox });
  const logger = { error: vi.fn() };
  const api = {
    elavonCredentialsGetTokenForPaymentCardTokenization: () => token$,
    elavonPayWithConvergeJsUrl: () => of(address),
  };
  // `is` answers false, so the service takes the way that isn't for iPhones, and an empty object
  // is enough for the iOS proxy.
  TestBed.configureTestingModule({
    providers: [
      { provide: Platform, useValue: { is: () => false } },
      { provide: IosLightboxProxyService, useValue: {} },
      { provide: CardApiService, useValue: api },
      { provide: AppLogger, useValue: logger },
      { provide: EnvironmentToken, useValue: { DEFAULT_TIMEOUT_MS: 30_000 } },
    ],
  });
  const service = TestBed.inject(CardEntryService);
  const enter = (firstName: string | null = 'Ann & Lee', onReady = vi.fn()) => {
    const reader = { next: vi.fn(), complete: vi.fn(), error: vi.fn() };
    service.enter(firstName, null, onReady).subscribe(reader);
    return reader;
  };
  // Answers the form that was opened last; if none was opened, nothing happens.
  const answer = (callback: keyof Callbacks, value?: unknown) => {
    lightbox.mock.lastCall?.[1][callback](value);
  };
  return { enter, lightbox, logger, answer };
}

describe('CardEntryService', () => {
  // Script tags outlive a test in the shared document. One left over would upset the counts and be
  // found first by `scripts()[0]`.
  afterEach(() => {
    for (const script of scripts()) script.remove();
    vi.unstubAllGlobals();
    vi.useRealTimers();
  });

  it('takes the card from the processor’s form, whose script loads once', () => {
    const { enter, lightbox, answer } = setUp();
    const reader = enter();
    scripts()[0]?.dispatchEvent(new Event('load'));
    // The first name arrives percent-encoded, "Ann & Lee" as "Ann%20%26%20Lee", and a missing last
    // name as an empty text.
    expect(lightbox.mock.lastCall?.[0]).toEqual({
      ssl_txn_auth_token: 'transaction-1',
      ssl_add_token: 'Y',
      ssl_first_name: 'Ann%20%26%20Lee',
      ssl_last_name: '',
      ssl_transaction_type: 'ccgettoken',
      ssl_bin_lookup: 'N',
    });
    answer('onApproval', { ssl_token: 'token-1', ssl_card_number: '40**********1234', ssl_exp_date: '1128' });
    expect(reader.next).toHaveBeenCalledExactlyOnceWith({
      token: 'token-1',
      last4Digits: '1234',
      expirationDate: '1128',
    });
    expect(reader.complete).toHaveBeenCalledOnce();

    // The second entry needs no load event: the form opens again at once and there is still one
    // tag.
    enter();
    expect(lightbox).toHaveBeenCalledTimes(2);
    expect(scripts()).toHaveLength(1);
  });

  it.each(['onCancelled', 'onDeclined', 'onError'] as const)('ends without a card after %s', (callback) => {
    const { enter, answer } = setUp();
    const reader = enter();
    scripts()[0]?.dispatchEvent(new Event('load'));
    answer(callback, 'why');
    expect([reader.next, reader.error, reader.complete].map(({ mock }) => mock.calls.length)).toEqual([0, 0, 1]);
  });

  // The first failure fires an error on the newest tag; the second lets pass the 30,000 ms that
  // `setUp` gives as the timeout.
  it.each([
    ['didn’t load', () => scripts().at(-1)?.dispatchEvent(new Event('error'))],
    ['hangs', () => vi.advanceTimersByTime(30_000)],
  ])('asks again for a script that %s in four tries, and says so', (_, fail) => {
    // The clock must be replaced before `enter` starts the timer, or advancing it would have no
    // effect.
    vi.useFakeTimers();
    const told = vi.fn();
    vi.stubGlobal('reportError', told);
    const { enter, lightbox, logger } = setUp();
    const reader = enter();
    for (let tries = 1; tries <= 4; tries += 1) {
      expect(scripts()).toHaveLength(tries);
      fail();
    }
    expect(told).toHaveBeenCalledOnce();
    expect(reader.complete).toHaveBeenCalledOnce();
    expect(logger.error).toHaveBeenCalledOnce();

    // Giving up isn't final: the next entry adds a fresh tag. This time the script reports through
    // its function on `window`, which must be gone afterwards.
    enter();
    const callback = new URL(scripts().at(-1)?.src ?? '').searchParams.get('callback') ?? '';
    (window as unknown as Record<string, () => void>)[callback]?.();
    expect(lightbox).toHaveBeenCalledOnce();
    expect(window).not.toHaveProperty(callback);
  });

  // A failed token request must also end as a completion, not as an error, after one report.
  it('says so when the processor’s form can’t be asked for', () => {
    const told = vi.fn();
    vi.stubGlobal('reportError', told);
    const reader = setUp(throwError(() => new Error('No connection found'))).enter();
    expect(told).toHaveBeenCalledOnce();
    expect(reader.complete).toHaveBeenCalledOnce();
  });
});
