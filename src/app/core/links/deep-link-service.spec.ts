/*
 * Runs the real DeepLinkService and LinkTable against faked neighbours and checks where each link
 * leads and what ends on the way. The helper open sets up the test module; the fakes for closing
 * connections, forgetting the visit and signing out push their names into one shared list, so a
 * spec can compare their order as well as their presence. Page changes are read from the
 * navigateRoot mock. A spec alters the situation after open, through a spied router address, a
 * changed mock or a property put on an injected object, and then sends a link through
 * processDeepLink or processColdStart.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import type { AppPlugin } from '@capacitor/app';
import { NavController } from '@ionic/angular/nav-controller';
import { BehaviorSubject, firstValueFrom, of } from 'rxjs';
import { DeviceBiometrics } from '../biometrics/device-biometrics';
import { appEnvironment, EnvironmentToken } from '../config/environment';
import { AppLogger } from '../logging/app-logger';
import { AuthService } from '../session/auth-service';
import { ExistingConnections } from '../session/existing-connections';
import { InactivityWatch } from '../session/inactivity-watch';
import { SavedVisit } from '../session/saved-visit';
import { SessionTokens } from '../session/session-tokens';
import { fillStorage } from '../storage/fill-storage.testing';
import { DeepLinkService } from './deep-link-service';
import { TappedLinks } from './tapped-links';

/**
 * processDeepLink looks for this name anywhere in the address and keeps what follows its last
 * occurrence, so the paths in the tables below begin right after it.
 */
const domain = 'www.example.com';

/**
 * Builds a fresh setup for one spec; flags override single feature flags. The router has not
 * navigated yet, so LinkTable leaves the page without calling navigateRoot, and the recorded calls
 * hold just the targets.
 */
function open(flags: Partial<typeof appEnvironment.featureFlags> = {}) {
  const steps: unknown[] = [];
  // Makes a fake that records its name when it is called, not when it is set up. It returns an
  // observable with one value because the sign-out is read with firstValueFrom, which rejects when
  // nothing is emitted.
  const step = (name: string) => () => {
    steps.push(name);
    return of(null);
  };
  const environment = {
    ...appEnvironment,
    DEEP_LINKS: [domain],
    featureFlags: { ...appEnvironment.featureFlags, ...flags },
  };
  // Returns undefined, which is enough while the result goes unused. A spec in which the router
  // has navigated would need it to resolve to true, or leaving the page would count as refused.
  const navigateRoot = vi.fn();
  const error = vi.fn();
  // False means that no session has timed out, so the way to the link's page has no stop at the
  // sign-in form.
  const endOverdue = vi.fn(() => Promise.resolve(false));
  const isOpenedBy = (key: string) => key === 'used';
  // A BehaviorSubject is needed: DeepLinkService reads its current value and, while waiting, skips
  // that one to react to the next.
  const isAsking$ = new BehaviorSubject(false);
  TestBed.configureTestingModule({
    providers: [
      { provide: EnvironmentToken, useValue: environment },
      { provide: AppLogger, useValue: { info: () => undefined, error } },
      { provide: NavController, useValue: { navigateRoot } },
      { provide: InactivityWatch, useValue: { endOverdue } },
      { provide: DeviceBiometrics, useValue: { isAsking$ } },
      { provide: AuthService, useValue: { logOut$: step('sign out'), isOpenedBy } },
      { provide: SavedVisit, useValue: { read: () => null, remove: step('forget the visit') } },
    ],
  });
  // Records its step one microtask late on purpose. If forgetVisit did not await the closing,
  // 'forget the visit' would come first in the list and the comparisons with signedOut would fail.
  TestBed.inject(ExistingConnections).register(async () => {
    await Promise.resolve();
    steps.push('close the connections');
  });
  return { links: TestBed.inject(DeepLinkService), steps, navigateRoot, endOverdue, error, isAsking$ };
}

// These specs' browser keeps no record of how its page was opened.
Object.assign(Performance.prototype, { getEntriesByType: () => [] });

describe('DeepLinkService', () => {
  beforeEach(() => {
    fillStorage();
  });

  // The order matters: connections close while the session still exists, and the sign-out comes
  // last.
  const signedOut = ['close the connections', 'forget the visit', 'sign out'];

  // Rows without a third entry expect that nothing has ended. '/zuna/home?' loses its trailing
  // question mark and matches the dashboard, whereas '/zuna/home?x=1' fits just the broad last
  // pattern and ends at the sign-in. The code '12a3' isn't all digits, so it goes there too. In
  // the last row the text after the second domain counts, '/zuna/billing'.
  it.each([
    ['/ZUNA/HOME', '/app/pages/dashboard'],
    ['/zuna/home?', '/app/pages/dashboard'],
    ['/zuna/home?x=1', '/login'],
    ['/zuna/acme/clinic/account-setup', '/account-setup/access-code'],
    ['/zuna/account-setup/activate-account?code=123', '/account-setup/activate-account?code=123', signedOut],
    ['/zuna/account-setup/activate-account?code=12a3', '/login'],
    ['/zuna/acme/appointment', '/app/pages/appointments'],
    ['/zuna/login?a=1&returnUrl=%2Fappointment', '/app/pages/appointments'],
    ['/zuna/billing', '/app/pages/billing'],
    ['/zuna/login?returnUrl=%2Fbilling%2F5', '/app/pages/billing'],
    ['/zuna/message', '/app/pages/messages'],
    ['/zuna/clinical-form', '/app/pages/clinical-forms'],
    ['/zuna/login/expired-link', '/login'],
    ['/zuna', '/login'],
    ['/portal/home', '/login'],
    ['', '/login'],
    [`/portal?next=https://${domain}/zuna/billing`, '/app/pages/billing'],
  ])('leads %s to %s', async (path, target, before: string[] = []) => {
    const { links, steps, navigateRoot } = open();
    await firstValueFrom(links.processDeepLink(`https://${domain}${path}`));
    expect(steps).toEqual(before);
    // Compares the whole list of calls, so a second navigation would fail as well as a wrong one.
    expect(navigateRoot.mock.calls).toEqual([[target]]);
  });

  // These handlers navigate themselves with query parameters. 'a%2Bb==' arrives decoded as
  // 'a+b=='. 'KEY' passes the pattern, which ignores case, but parameter names are case-sensitive,
  // so the key is null. The lobby link forgets the visit without signing out.
  it.each([
    ['/zuna/login/authorize?key=a%2Bb==', ['/login/authorize'], { key: 'a+b==' }, signedOut],
    ['/zuna/login/authorize?KEY=secret', ['/login/authorize'], { key: null }, signedOut],
    [
      '/zuna/acme/lobby?id=7',
      '/guest-access/lobby',
      { practiceRoute: 'acme', id: '7' },
      ['close the connections', 'forget the visit'],
    ],
    ['/zuna/acme/telehealth/9', '/login', { returnUrl: '/app/telehealth' }, signedOut],
  ])('leads %s on with what it carries', async (path, target, queryParams, before) => {
    const { links, steps, navigateRoot } = open();
    await firstValueFrom(links.processDeepLink(`https://${domain}${path}`));
    expect(steps).toEqual(before);
    // Matches the queryParams alone, so further options such as queryParamsHandling don't matter
    // here.
    expect(navigateRoot.mock.calls).toEqual([[target, expect.objectContaining({ queryParams })]]);
  });

  // The key 'a%2Bb%2F%3D' is split off before it is decoded, so its slash stays inside one
  // segment: 'a+b/='. The expired-link page needs the testing flag; without it the same link leads
  // to '/login', as in the first table.
  it.each([
    [{}, '/zuna/acme/reset-password/the-key', ['/reset-password', 'acme', 'the-key']],
    [{}, '/zuna/acme/reset-password/a%2Bb%2F%3D', ['/reset-password', 'acme', 'a+b/=']],
    [{ enableResetPassword: false }, '/zuna/acme/reset-password/the-key', '/login'],
    [{ useAdditionalDeepLinksForTesting: true }, '/zuna/login/expired-link', '/login/expired-link'],
  ])('with the flags %j leads %s to %s', async (flags, path, target) => {
    const { links, steps, navigateRoot } = open(flags);
    await firstValueFrom(links.processDeepLink(`https://${domain}${path}`));
    expect(steps).toEqual([]);
    expect(navigateRoot.mock.calls).toEqual([[target]]);
  });

  // The sign-in form has to come first and be awaited, or it would replace the page of the link.
  it('leads on from the sign-in page when the last session’s time is over', async () => {
    const { links, navigateRoot, endOverdue } = open();
    endOverdue.mockResolvedValue(true);
    await firstValueFrom(links.processDeepLink(`https://${domain}/zuna/message`));
    expect(navigateRoot.mock.calls).toEqual([['/login/login'], ['/app/pages/messages']]);
  });

  it('opens no page of the signed-in app for somebody who is led back into a visit, but lets somebody else sign in', async () => {
    const { links, steps, navigateRoot } = open();
    // Changes the very object that the services already hold, so it takes effect after open;
    // remove stays as it was.
    Object.assign(TestBed.inject(SavedVisit), { read: () => ({ activeSession: { sessionId: '7' } }) });
    for (const path of ['appointment', 'elsewhere']) {
      await firstValueFrom(links.processDeepLink(`https://${domain}/zuna/${path}`));
    }
    // Both links stop in mayOpen, which lets just one-time links through on the way back into a
    // visit.
    expect(navigateRoot).not.toHaveBeenCalled();
    await firstValueFrom(links.processDeepLink(`https://${domain}/zuna/login/authorize?key=a`));
    expect(steps).toEqual(signedOut);
    expect(navigateRoot).toHaveBeenCalledOnce();
  });

  it('leaves a sign-in alone, and later the session, when its link is tapped again', async () => {
    const { links, steps, navigateRoot } = open();
    // The fake isOpenedBy knows this key, so the link counts as done and the session stays.
    await firstValueFrom(links.processDeepLink(`https://${domain}/zuna/login/authorize?key=used`));
    // The key on screen and the key in the link are compared decoded, and its place among the
    // parameters doesn't matter. The faked AuthService has no isKeyWaiting, so the key counts as
    // being in use.
    vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue('/login/authorize?returnUrl=%2F&key=a%2Bb');
    await firstValueFrom(links.processDeepLink(`https://${domain}/zuna/login/authorize?key=a%2Bb`));
    expect([steps, navigateRoot.mock.calls]).toEqual([[], []]);
    // A different key is followed even during that sign-in: its mapper has no mapTo, so openPage
    // doesn't wait for the sign-in to end.
    await firstValueFrom(links.processDeepLink(`https://${domain}/zuna/login/authorize?key=other`));
    expect(steps).toEqual(signedOut);
    expect(navigateRoot).toHaveBeenCalledOnce();
  });

  // Without a linkId in the address, a telehealth link leads to the visit on screen and is
  // ignored. With linkId=5 the link's id must be 5 too: id=6 is followed, and so is a telehealth
  // link, which carries no id.
  it.each([
    ['a patient', 'sessionId=7', 'acme/telehealth/9', 0],
    ['a patient', 'sessionId=7', 'acme/lobby?id=5', 1],
    ['a guest', 'sessionId=7&linkId=5', 'acme/lobby?id=5', 0],
    ['a guest', 'sessionId=7&linkId=5', 'acme/lobby?id=6', 1],
    ['a guest', 'sessionId=7&linkId=5', 'acme/telehealth', 1],
  ])('for %s in a visit (%s) follows %s %i times', async (_, query, path, times) => {
    const { links, navigateRoot } = open();
    vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue(`/app/telehealth?${query}`);
    await firstValueFrom(links.processDeepLink(`https://${domain}/zuna/${path}`));
    expect(navigateRoot).toHaveBeenCalledTimes(times);
  });

  it('waits while the phone asks for face or finger, and goes on when it hasn’t recognised anybody', async () => {
    const { links, navigateRoot, isAsking$ } = open();
    vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue('/login/login');
    isAsking$.next(true);
    const opening = firstValueFrom(links.processDeepLink(`https://${domain}/zuna/message`));
    // A timer runs after the pending promise callbacks, so by now the link has got as far as it
    // can while the phone is asking.
    await new Promise((resolve) => setTimeout(resolve));
    expect(navigateRoot).not.toHaveBeenCalled();
    // No tokens are stored and nobody is being asked any more, so isSigningIn turns false and the
    // wait ends without a sign-in.
    isAsking$.next(false);
    await opening;
    expect(navigateRoot.mock.calls).toEqual([['/app/pages/messages']]);
  });

  it('leaves links of others alone', async () => {
    const { links, navigateRoot } = open();
    await firstValueFrom(links.processDeepLink('https://elsewhere.example/zuna/home'));
    expect(navigateRoot).not.toHaveBeenCalled();
  });

  // Both rows expect the same two pages. In the first one the phone names the starting link and
  // reports it as well, and that report must not open billing a second time.
  it.each([
    ['reports it again', ['billing', 'message']],
    ['only names it', ['message']],
  ])('follows the link that started the app once, if the phone %s, and then every further one', async (_, reported) => {
    const { links, navigateRoot, error } = open();
    let report: (event: { url: string }) => void = () => undefined;
    const app: Partial<AppPlugin> = {
      getLaunchUrl: () => Promise.resolve({ url: `https://${domain}/zuna/billing` }),
      addListener: (_name: string, listener: unknown) => {
        report = listener as typeof report;
        return Promise.resolve({ remove: () => Promise.resolve() });
      },
    };
    // Hands over the object itself, so replacing getLaunchUrl on it further down reaches the
    // service too.
    Object.assign(TestBed.inject(TappedLinks), { app });
    await links.processColdStart();
    links.registerDeepLinkMappers();
    for (const page of reported) report({ url: `https://${domain}/zuna/${page}` });
    // The listener subscribes and returns at once, so the pages turn up some time after report.
    await vi.waitFor(() => {
      expect(navigateRoot.mock.calls).toEqual([['/app/pages/billing'], ['/app/pages/messages']]);
    });

    // After a mere reload of the page, the phone still names the link that started the app.
    const entries = vi.spyOn(performance, 'getEntriesByType');
    entries.mockReturnValue([{ type: 'reload' } as PerformanceNavigationTiming]);
    await links.processColdStart();
    expect(navigateRoot).toHaveBeenCalledTimes(2);
    // The next start must not look like a reload as well.
    entries.mockRestore();

    app.getLaunchUrl = () => Promise.reject(new Error('no plugin'));
    // Doesn't reject: processColdStart catches the failure and logs it, so the app can go on
    // starting.
    await links.processColdStart();
    expect(error).toHaveBeenCalledWith('Error while handling cold-start deeplink', expect.any(Error));
  });

  it('follows the link that the phone named at the start when it is tapped much later', async () => {
    // Comes before open, so that the services see the fake clock from the beginning.
    vi.useFakeTimers();
    const { links, navigateRoot } = open();
    const url = `https://${domain}/zuna/billing`;
    let report: (event: { url: string }) => void = () => undefined;
    const addListener = (_name: string, listener: typeof report) => (report = listener);
    Object.assign(TestBed.inject(TappedLinks), { app: { getLaunchUrl: () => Promise.resolve({ url }), addListener } });
    await links.processColdStart();
    links.registerDeepLinkMappers();
    // A minute separates a new tap from the phone's repeated report of the starting link, which
    // the spec above expects to be dropped.
    await vi.advanceTimersByTimeAsync(60_000);
    report({ url });
    // Lets the promises that the report has set off run to their end.
    await vi.advanceTimersByTimeAsync(0);
    // Comes before the expectation, so that a failure doesn't leave the fake clock to later specs.
    vi.useRealTimers();
    expect(navigateRoot).toHaveBeenCalledTimes(2);
  });

  it('follows a link that works once until somebody has signed in, though the phone goes on naming it', async () => {
    // Plays one start of the app and returns how many pages were opened. The services are new each
    // time, but storage is filled just once per spec, so what was remembered there carries over.
    const startWith = async (path: string, isSignedIn: boolean) => {
      TestBed.resetTestingModule();
      const { links, navigateRoot } = open();
      Object.assign(TestBed.inject(TappedLinks), {
        app: { getLaunchUrl: () => Promise.resolve({ url: `https://${domain}/zuna/${path}` }) },
      });
      await links.processColdStart();
      // processDeepLink doesn't await remember, so the pause gives it time before the link may be
      // spent.
      await new Promise((resolve) => setTimeout(resolve)); // nobody signs in so soon
      vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue('/login/login');
      // DeepLinkService spends the link on this event only while a sign-in page is on screen,
      // hence the address set above.
      if (isSignedIn) TestBed.inject(SessionTokens).sessionBegun$.next();
      return navigateRoot.mock.calls.length;
    };
    // The second key must still be followed after the first is spent, so comparing the ends of
    // keys would not be enough.
    const keys = ['a', 'b'].map((start) => `login/authorize?key=${start}NDU2Nzg5MDEy==`); // with the same end
    for (const path of [...keys, 'account-setup/activate-account?code=1', 'acme/reset-password/a']) {
      // The first start opens the link and nobody signs in. The second opens it again and a
      // sign-in spends it, so the third opens nothing: 1, 1, 0.
      const followed = [await startWith(path, false), await startWith(path, true), await startWith(path, true)];
      expect(followed).toEqual([1, 1, 0]);
    }
    // An ordinary link isn't used up by a sign-in.
    expect([await startWith('billing', true), await startWith('billing', true)]).toEqual([1, 1]);
  });
});
