/*
 * Tests when an idle session is warned about, ended or left alone. `open` builds the service on a
 * fake router, platform, overlays and session loader, and returns handles with which a test moves
 * between pages, answers the warning or reports that the app is back. Time passes in two ways:
 * `seconds` runs the timers, while `setSystemTime` moves the clock without them, as for an app in
 * the background. The numbers behind most cases are a warning after 285 seconds, sign-out at 300,
 * and an hour for pauses.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { type Observable, Subject } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { LoadAhead } from '../routes/load-ahead';
import { ForeignForm } from '../session/foreign-form';
import { InactivityWatch } from '../session/inactivity-watch';
import { SessionLoader } from '../session/session-loader';
import { SessionTokens } from '../session/session-tokens';
import { fillStorage } from '../storage/fill-storage.testing';
import { StorageHelper } from '../storage/storage-helper';
import { IdleService } from './idle-service';

/**
 * The async form also lets promises settle between timers. Signing out needs that, because it
 * first waits for `load`.
 */
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);
const touch = () => document.dispatchEvent(new Event('pointerdown'));
/**
 * Has the three dotted parts of a JSON web token, with the claims in the middle one; the tests
 * vary the scope to get a patient or a guest.
 */
const token = (scope: string) => `x.${btoa(JSON.stringify({ scope, PortalUserCustomClaim: 5 }))}.x`;
const tenHours = 36_000_000;

/**
 * Storage is filled before the service is created, so that the service finds the token from the
 * start. Pass `null` for nobody signed in.
 */
function open(url: string, storedToken: string | null = token('patient')) {
  fillStorage(null, [StorageHelper.tokenKey, storedToken]);
  // One plain object that the service and the test share: setting its `url` later moves the person
  // to another page.
  const router = { url };
  const resume = new Subject<void>();
  const logOut = vi.fn(() => Promise.resolve());
  const load = vi.fn(() => Promise.resolve({ logOut }));
  // Does nothing until a warning opens; from then on it answers the latest one.
  let press: (answer: { dismissed: boolean }) => void = () => undefined;
  const isClosed = vi.fn();
  // Stands in for the warning. Its promise stays pending until `press` is called, and `isClosed`
  // records when `signedOut$` tells it to close.
  const openModal = vi.fn(
    (_load: unknown, { signedOut$ }: { signedOut$: Observable<void> }) =>
      new Promise((resolve) => {
        press = resolve;
        signedOut$.subscribe(isClosed);
      }),
  );
  TestBed.configureTestingModule({
    providers: [
      { provide: Router, useValue: router },
      { provide: Platform, useValue: { resume } },
      { provide: SessionLoader, useValue: { load } },
      { provide: LoadAhead, useValue: { next: (loadCode: () => unknown) => loadCode() } },
      {
        provide: Overlays,
        useValue: { presentNotice: openModal, closeAllOverlays: () => undefined, endSession: () => undefined },
      },
      { provide: InactivityWatch, useExisting: IdleService },
    ],
  });
  return {
    router,
    idle: TestBed.inject(IdleService),
    resume,
    load,
    logOut,
    openModal,
    isClosed,
    // Wrapped in a function because `press` is reassigned with each warning; handing out the
    // variable itself would fix it to the first, empty function.
    press: (dismissed: boolean) => {
      press({ dismissed });
    },
  };
}

describe('IdleService', () => {
  beforeEach(() => {
    vi.useFakeTimers();
  });
  afterEach(() => {
    // Pauses the service while the fake timers are still in place, before the real ones return.
    TestBed.inject(IdleService).pause();
    vi.useRealTimers();
  });

  // The touch at 200 seconds moves the warning to 485 and the end to 500. The touch during the
  // warning changes nothing, since only an answer to it keeps the session.
  it('warns 285 seconds after the last touch and signs out 15 seconds later, touched or not', async () => {
    const { idle, openModal, logOut, isClosed } = open('/app/pages/dashboard');
    idle.start();
    await seconds(200);
    touch();
    await seconds(284);
    expect(openModal).not.toHaveBeenCalled();
    await seconds(1);
    expect(openModal).toHaveBeenCalledOnce();
    touch();
    await seconds(14);
    expect(logOut).not.toHaveBeenCalled();
    await seconds(1);
    expect(logOut).toHaveBeenCalledOnce();
    expect(isClosed).toHaveBeenCalledOnce();
    await seconds(1000);
    expect(logOut).toHaveBeenCalledOnce();
  });

  // The whole 300 seconds double to 600 and the last 15 remain for the warning, so it comes after
  // 585. The count starts anew when the form opens at 200 seconds, which puts the first warning at
  // 785.
  it('gives twice the time while a form of others lies over the page', async () => {
    const { idle, openModal, press } = open('/app/pages/billing');
    const { isOpen$ } = TestBed.inject(ForeignForm);
    idle.start();
    await seconds(200);
    isOpen$.next(true);
    await seconds(584);
    expect(openModal).not.toHaveBeenCalled();
    await seconds(1);
    press(true);
    await seconds(584);
    expect(openModal).toHaveBeenCalledTimes(1);
    // With the form gone the shorter limit holds again, so the second warning has come by 285
    // seconds later.
    isOpen$.next(false);
    await seconds(285);
    expect(openModal).toHaveBeenCalledTimes(2);
  });

  // The answer comes 5 seconds into the warning, at 290, and the new count runs from there: the
  // next warning is due at 575, not at 570.
  it('begins again for whoever stays signed in', async () => {
    const { idle, openModal, logOut, press } = open('/app/pages/dashboard');
    idle.start();
    await seconds(290);
    press(true);
    await seconds(284);
    expect(openModal).toHaveBeenCalledTimes(1);
    await seconds(1);
    expect(openModal).toHaveBeenCalledTimes(2);
    expect(logOut).not.toHaveBeenCalled();
  });

  // The last column is the expected number of both warnings and sign-outs. A stored token is
  // enough to be counted on the sign-in pages; without one, or in a visit, 400 seconds pass
  // without either.
  it.each([
    ['/login/login', token('patient'), 1],
    ['/login/select-account', token('patient'), 1],
    ['/account-setup', token('patient'), 1],
    ['/login/login', null, 0],
    ['/app/telehealth?sessionId=7', token('patient'), 0],
  ])('at %s with the token %s ends %i sessions', async (url, storedToken, ended) => {
    const { idle, openModal, logOut } = open(url, storedToken);
    idle.start();
    await seconds(400);
    expect([openModal, logOut].map((step) => step.mock.calls.length)).toEqual([ended, ended]);
  });

  it('counts in a visit, too, when it is told to', async () => {
    const { idle, logOut } = open('/app/telehealth?sessionId=7');
    idle.forceIdle = true;
    idle.start();
    await seconds(300);
    expect(logOut).toHaveBeenCalledOnce();
  });

  // Nothing calls `start` here: opening the session pair begins the count. Four renewals take 4 ×
  // 70 = 280 seconds, and 20 more reach 300, so a renewal must not count as a sign of the patient.
  it('begins with a session, and not again with each renewed token', async () => {
    const { logOut } = open('/login/login');
    const tokens = TestBed.inject(SessionTokens);
    const pair = { token: token('patient'), refreshToken: 'refresh' };
    tokens.open(pair);
    for (let renewals = 0; renewals < 4; renewals += 1) {
      await seconds(70);
      tokens.store(pair);
    }
    expect(logOut).not.toHaveBeenCalled();
    await seconds(20);
    expect(logOut).toHaveBeenCalledOnce();
  });

  it('does not begin with a guest’s token', async () => {
    const { openModal } = open('/guest-access/lobby', token('guest'));
    TestBed.inject(SessionTokens).store({ token: token('guest') });
    await seconds(400);
    expect(openModal).not.toHaveBeenCalled();
  });

  // After 5 and 200 seconds the warning is still to come; after 290 it is already open.
  describe.each([5, 200, 290])('put away %i s after the last touch and taken up after ten hours', (away) => {
    it.each([
      'the phone tells that it is back',
      'the browser shows the page again',
      'a link comes first',
      'the patient taps',
    ])('signs out when %s', async (news) => {
      const { idle, resume, logOut, press } = open('/app/pages/dashboard');
      idle.start();
      await seconds(100);
      touch();
      await seconds(away);
      vi.setSystemTime(Date.now() + tenHours); // timers don't run while the app is in the background
      // Each kind of news has to notice the lost time by itself. With the warning open, the
      // patient's tap is an answer to it, so that case uses `press`, and even "stay" comes too
      // late.
      if (news.startsWith('the phone')) resume.next();
      else if (news.startsWith('the browser')) document.dispatchEvent(new Event('visibilitychange'));
      else if (news.startsWith('a link')) expect(await idle.endOverdue()).toBe(true);
      else if (away < 285) touch();
      else press(true);
      await vi.advanceTimersByTimeAsync(0);
      expect(logOut).toHaveBeenCalledOnce();
      // Gives timers left over from before the absence the chance to sign out a second time.
      await seconds(600);
      expect(logOut).toHaveBeenCalledOnce();
    });
  });

  // The limit is reached at exactly 60 minutes. During the pause neither the phone's return nor a
  // link ends the session; that is decided when the pause ends.
  it.each([
    [59, true],
    [60, false],
  ])('knows after a pause of %i minutes whether the same person is there: %s', async (minutes, isSignedIn) => {
    const { idle, resume, openModal, logOut } = open('/app/pages/clinical-forms');
    idle.start();
    idle.pause();
    await seconds(minutes * 60);
    resume.next();
    expect(await idle.endOverdue()).toBe(false);
    expect(logOut).not.toHaveBeenCalled();
    const linkAsks = () => idle.endOverdue(); // a link that closed the form goes on at once
    // The link asks one microtask after `endPause` has begun, so both must come to the same
    // decision: the one says whether the person stays, the other whether the session is over.
    expect(await Promise.all([idle.endPause(), Promise.resolve().then(linkAsks)])).toEqual([isSignedIn, !isSignedIn]);
    expect(logOut).toHaveBeenCalledTimes(isSignedIn ? 0 : 1);
    await seconds(285);
    // For whoever stays, the end of the pause starts a full count, with the warning 285 seconds
    // later.
    expect(openModal).toHaveBeenCalledTimes(isSignedIn ? 1 : 0);
  });

  // A visit isn't interrupted, but the silence isn't forgotten either. In the first case an hour
  // passes before the visit and in the second three hours in it; both end the session once the
  // address is a page again.
  it.each([
    ['an hour before the visit', 3600, 0],
    ['hours at its door', 0, 10_800],
  ])('after the visit signs out whoever went there from a form and was silent for %s', async (_, before, atDoor) => {
    const { idle, router, logOut } = open('/app/pages/dashboard');
    idle.pause();
    await seconds(before);
    router.url = '/app/telehealth?sessionId=7';
    idle.pause();
    expect(await idle.endPause()).toBe(true); // the form closes only now
    await seconds(atDoor);
    expect(logOut).not.toHaveBeenCalled();
    router.url = '/app/pages/dashboard';
    expect(await idle.endPause()).toBe(false);
    expect(logOut).toHaveBeenCalledOnce();
  });

  // `start` begins a new session's count, so the hour of silence before it must not be held
  // against the new person.
  it('leaves a session alone that has begun in a pause', async () => {
    const { idle, logOut } = open('/app/pages/dashboard');
    idle.pause();
    await seconds(3600);
    idle.start();
    expect(await idle.endPause()).toBe(true);
    expect(logOut).not.toHaveBeenCalled();
  });

  it('signs out as soon as it can when the code for it doesn’t come', async () => {
    const { idle, load, logOut } = open('/app/pages/dashboard');
    // The two queued failures are used up first; after them `load` gives its usual answer, and a
    // further try within two seconds of the deadline succeeds.
    load.mockRejectedValueOnce(new TypeError('offline')).mockRejectedValueOnce(new TypeError('offline'));
    idle.start();
    await seconds(300);
    expect(logOut).not.toHaveBeenCalled();
    await seconds(2);
    expect(logOut).toHaveBeenCalledOnce();
  });

  it('signs out without a connection, though the browser never asks again for code that failed once', async () => {
    const { idle, load, logOut } = open('/app/pages/dashboard');
    let isOnline = true;
    let code: Promise<{ logOut: typeof logOut }> | undefined;
    // `??=` keeps the first outcome, be it code or a failure, as the browser does for a module.
    // The test passes only if the code is requested in the first second, while there is a
    // connection.
    load.mockImplementation(
      () => (code ??= isOnline ? Promise.resolve({ logOut }) : Promise.reject(new TypeError('offline'))),
    );
    idle.start();
    await seconds(1);
    isOnline = false;
    await seconds(299);
    expect(logOut).toHaveBeenCalledOnce();
  });

  // The answer is true just after an idle sign-out. It is false before any session, on the address
  // of a visit, and again once a new session has started.
  it('tells a link only of the last session’s end', async () => {
    const { idle, router } = open('/app/pages/dashboard');
    expect(await idle.endOverdue()).toBe(false);
    idle.start();
    await seconds(300);
    expect(await idle.endOverdue()).toBe(true);
    router.url = '/app/telehealth?sessionId=7&linkId=5';
    expect(await idle.endOverdue()).toBe(false);
    router.url = '/app/pages/dashboard';
    idle.start();
    expect(await idle.endOverdue()).toBe(false);
  });

  // The app goes away at 286 seconds. Back after 60, it is past the deadline of 300 and signs out
  // within a second; back after 5, the clock stands at 291 and 9 seconds are left, although the
  // stopped timers would still count 14.
  it.each([
    ['after the deadline', 60, 0],
    ['before it', 5, 9],
  ])('holds the deadline by the clock when the app comes back %s', async (_, away, left) => {
    const { idle, resume, logOut } = open('/app/pages/dashboard');
    idle.start();
    await seconds(286);
    vi.setSystemTime(Date.now() + away * 1000); // timers don't run while the app is in the background
    resume.next();
    if (left) await seconds(left - 1);
    expect(logOut).not.toHaveBeenCalled();
    await seconds(1);
    expect(logOut).toHaveBeenCalledOnce();
  });

  // `endPause` is called without an earlier pause or `start`, and has to begin the count itself if
  // the token is a patient's.
  it.each([
    ['a patient', token('patient'), '/app/pages/dashboard', 1],
    ['a guest', token('guest'), '/guest-access/lobby', 0],
    ['nobody', null, '/guest-access/lobby', 0],
  ])('starts when %s comes out of a visit that the app was started into', async (_, storedToken, address, warnings) => {
    const { idle, openModal } = open(address, storedToken);
    await idle.endPause();
    await seconds(285);
    expect(openModal).toHaveBeenCalledTimes(warnings);
  });

  // Each row adds up to 10,800 seconds. What matters is the longest silence between two signs, not
  // the sum: 180 gaps of a minute keep the session, while one gap of two hours ends it even though
  // a sign follows.
  it.each([
    ['signs of the patient each minute', Array<number>(180).fill(60), 0],
    ['no sign', [10_800], 1],
    ['a sign only after two hours, as from a device that has slept', [7200, 3600], 1],
  ])('after three hours of pause, with %s, signs out %3$i times', async (_, silences, signOuts) => {
    const { idle, logOut } = open('/app/pages/dashboard');
    for (const silence of silences) {
      // Calling `pause` again during a pause is the sign that the patient is there.
      idle.pause();
      await seconds(silence);
    }
    await idle.endPause();
    expect(logOut).toHaveBeenCalledTimes(signOuts);
  });

  // An absence of 60 seconds is allowed and 61 is too long; a clock that went backwards counts as
  // too long as well. The last two columns are the sign-outs expected on return and after going to
  // the dashboard.
  it.each<[where: string, url: string, token: string | null, absence: number, atOnce: number, afterVisit: number]>([
    ['a minute from a page', '/app/pages/my-account', token('patient'), 60, 0, 0],
    ['longer from a page', '/app/pages/my-account', token('patient'), 61, 1, 1],
    ['longer, with the clock set back', '/app/pages/my-account', token('patient'), -3600, 1, 1],
    ['longer from a visit', '/app/telehealth?sessionId=7', token('patient'), 61, 0, 1],
    ['longer from a guest’s lobby', '/guest-access/lobby', token('guest'), 61, 0, 0],
    ['longer from the sign-in', '/login/login', null, 61, 0, 0],
    ['longer, for a code, from the sign-in', '/login/login?code', token('patient'), 61, 0, 0],
    ['longer, for a code, from a page', '/app/pages/my-account?code', token('patient'), 61, 1, 1],
  ])(
    'after "Back" from another site, away %s, signs out at once or after the visit, and shows the page again',
    async (_, url, stored, absence, atOnce, afterVisit) => {
      const report: Record<string, (event: object) => void> = {};
      // Catches the listeners that the service adds to the window while it is created, so the stub
      // has to surround `open` and can go right after it.
      vi.stubGlobal('addEventListener', (name: string, hear: () => void) => (report[name] = hear));
      const { idle, router, logOut } = open(url, stored);
      vi.unstubAllGlobals();
      // Waiting for a code excuses the absence on the sign-in page, but not on a patient's page,
      // as the last two rows show.
      idle.awaitsCode = url.endsWith('?code');
      idle.pause(); // as in a visit, or with a form of the practice over the page
      report['pagehide']?.({});
      vi.setSystemTime(Date.now() + absence * 1000); // the browser stops the timers of a page that it keeps
      // `persisted` means that the browser kept the page in memory and shows it again without
      // loading it.
      report['pageshow']?.({ persisted: true });
      await seconds(0);
      expect(logOut).toHaveBeenCalledTimes(atOnce);
      // The page is hidden while the session ends, so its old content isn't seen, and has to be
      // visible again a second later.
      expect(document.body.style.opacity).toBe(atOnce ? '0' : '');
      await seconds(1);
      expect(document.body.style.opacity).toBe('');
      // From here the count starts at zero, so rows with 1 in both columns expect a second call.
      logOut.mockClear();
      router.url = '/app/pages/dashboard';
      await idle.endPause();
      expect(logOut).toHaveBeenCalledTimes(afterVisit);
    },
  );

  // By the clock alone the deadline would now be more than a day away, so the service can't rely
  // on it alone. The 600 seconds are twice the usual limit.
  it('signs out in time although the clock is set back by a day', async () => {
    const { idle, logOut } = open('/app/pages/dashboard');
    idle.start();
    vi.setSystemTime(Date.now() - 24 * 3_600_000);
    await seconds(600);
    expect(logOut).toHaveBeenCalledOnce();
  });
});
