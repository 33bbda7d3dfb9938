/*
 * Drives the notifier through its visible surface: stubbed hub messages and look-ups go in, and
 * the banner, the small button, the alert or a call to open the visit comes out. VisitWatch,
 * GuestEntrance, TelehealthStore and EmbeddedBrowserService are real, so these tests cover their
 * interplay with the component as well. The stubs are created once for the whole suite, while
 * TestBed builds the services anew for each test. Time is faked, so nothing renders, answers or
 * retries until a test moves the clock, mostly through `seen` or `after`.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { firstValueFrom, type Observable, of, Subject, throwError } from 'rxjs';
import type { Mock } from 'vitest';
import { NotFoundError } from '../../../../base/errors/errors';
import { Overlays } from '../../../../base/feedback/overlays';
import { EmbeddedBrowserService } from '../../../../base/native/embedded-browser-service';
import { AppLogger } from '../../../../core/logging/app-logger';
import { AppointmentActions } from '../../../appointments/appointment-actions';
import { FeedbackService } from '../../../feedback/feedback-service';
import type { HubCallback } from '../../realtime/hub-event';
import { PatientTelehealthSessionService } from '../../visits/patient-telehealth-session-service';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthGuestService } from '../../visits/telehealth-guest-service';
import { TelehealthRealtimeNotificationService } from '../../visits/telehealth-realtime-notification-service';
import { TelehealthStore } from '../../visits/telehealth-store';
import { TelehealthNotifierComponent } from './telehealth-notifier-component';

/**
 * The tags in the name check that it is displayed as text. If they were parsed as HTML,
 * `textContent` would read "Dr. Elena Ruiz is here" and the expectations would fail.
 */
const elena = { id: 'a', providerName: 'Dr. <i>Elena</i> Ruiz' };
const anh = { id: 'b', providerName: 'Anh Pham' };

describe('TelehealthNotifierComponent', () => {
  // Holds one callback for each hub method, as the component has registered it. `after` calls it
  // to play the part of the server, and an empty map proves that the component has unsubscribed.
  const heard = new Map<string, HubCallback>();
  const hub = {
    reconnected$: new Subject<void>(),
    openConnection: vi.fn(() => Promise.resolve()),
    subscribe: vi.fn((method: string, callback: HubCallback) => {
      heard.set(method, callback);
      return callback;
    }),
    unsubscribe: vi.fn((method: string) => heard.delete(method)),
  };
  // Looks a visit up by its id. `knownSessionId` lives here and not in the component, so it
  // outlasts a destroyed notifier, which the tests about coming back to a page depend on.
  const sessions = {
    getActiveSessions: vi.fn(() => of<{ items: object[] }>({ items: [] })),
    getSessionInfo: vi.fn<(id: string) => Observable<object | undefined>>((id) =>
      of([elena, anh].find((visit) => visit.id === id)),
    ),
    sessionStartedOrEnded: vi.fn(),
    knownSessionId: null as string | null,
  };
  const guests = {
    getActiveSession: vi.fn(() => of<object | null>(null)),
    getTelehealthGuestLinkInfo: vi.fn(() => of({ telehealthSession: elena })),
    navigateToTelehealthInApp: vi.fn(() => Promise.resolve()),
  };
  const actions = {
    openVisit: vi.fn<AppointmentActions['openVisit']>(() => Promise.resolve()),
    // GuestEntrance looks the link up only after a true answer; with false it would stop early,
    // without navigating.
    preparePhone: () => Promise.resolve(true),
  };
  // Calls the `latestId` callbacks at the time of the check, not of the tap. The same single call
  // to `openVisit` can therefore give 'a' first and 'b' later, once a newer visit has replaced the
  // older one.
  const opened = () => actions.openVisit.mock.calls.map(([latestId]) => latestId());
  // Returns undefined unless a test queues an answer, which the component takes as not wanting to
  // join.
  const askAlert = vi.fn<Overlays['askAlert']>();
  let notifier: ComponentFixture<TelehealthNotifierComponent>;

  beforeEach(() => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: AppLogger, useValue: { error: vi.fn(), log: vi.fn() } },
        { provide: TelehealthRealtimeNotificationService, useValue: hub },
        { provide: PatientTelehealthSessionService, useValue: sessions },
        { provide: TelehealthGuestService, useValue: guests },
        { provide: AppointmentActions, useValue: actions },
        { provide: FeedbackService, useValue: { showFeedback$: new Subject() } },
        { provide: Overlays, useValue: { askAlert } },
      ],
    });
    const translate = TestBed.inject(TranslateService);
    // Only these sentences have a text. Other keys come out as they are, which is why some tests
    // look for JOIN_FAILED on the page.
    translate.setTranslation('en', {
      telehealth: { SOMEONE_STARTED_SESSION: '{{someone}} is here', YOUR_PROVIDER: 'Your provider' },
    });
    translate.use('en');
  });

  // Clearing the mocks forgets their calls but keeps what `mockReturnValue` has set, so a test
  // that sets a lasting answer has to put the usual one back. The known visit has to be reset by
  // hand, or the next test would not get its banner for the same id.
  afterEach(() => {
    vi.useRealTimers();
    vi.clearAllMocks();
    heard.clear();
    sessions.knownSessionId = null;
  });

  // Sets the inputs before the first rendering, because `ngOnInit` reads `guestId` and `linkId`
  // just once. Moving the clock by 0 ms then lets the scheduled work and the resolved promises
  // run.
  async function open(inputs: Record<string, string> = {}): Promise<void> {
    notifier = TestBed.createComponent(TelehealthNotifierComponent);
    for (const [name, value] of Object.entries(inputs)) notifier.componentRef.setInput(name, value);
    await vi.advanceTimersByTimeAsync(0);
  }
  const page = () => notifier.nativeElement as HTMLElement;

  /** Sends a message of the hub, and returns what the patient sees then. */
  async function after(method: string, visit: { id: string }): Promise<string> {
    // A message without a registered callback is dropped silently, as it would be before the
    // connection is open.
    heard.get(method)?.(visit);
    return seen();
  }
  // Reduces the page to one word or sentence: the text of the banner if there is one, else
  // 'button' for the small button in the corner, else 'nothing'. The 300 ms are enough for
  // rendering and answers, yet far from the look-up that comes after a minute.
  async function seen(): Promise<string> {
    await vi.advanceTimersByTimeAsync(300);
    const banner = page().querySelector('p')?.textContent.trim();
    return banner ?? (page().querySelector('.corner') ? 'button' : 'nothing');
  }
  // Dispatches the event that the backdrop would emit when tapped. Without a banner there is no
  // backdrop, and nothing happens.
  const wave = () => page().querySelector('ion-backdrop')?.dispatchEvent(new CustomEvent('ionBackdropTap'));
  const join = () => page().querySelector<HTMLElement>('ion-button')?.click();

  it('announces each visit once, until it has ended', async () => {
    await open();
    expect(await seen()).toBe('nothing');
    expect(await after('TelehealthSessionStarted', elena)).toBe('Dr. <i>Elena</i> Ruiz is here');
    // Both messages can report the same start. The second finds the id already in `knownSessionId`
    // and changes nothing.
    expect(await after('ProviderStarted', elena)).toBe('Dr. <i>Elena</i> Ruiz is here');
    wave();
    expect(await seen()).toBe('button');
    expect(await after('ProviderStarted', elena)).toBe('button');
    // The end of a visit other than the current one must not take the button away.
    expect(await after('TelehealthSessionEnded', anh)).toBe('button');
    expect(await after('TelehealthSessionStarted', anh)).toBe('Anh Pham is here');
    expect(await after('TelehealthSessionEnded', elena)).toBe('Anh Pham is here');
    expect(await after('TelehealthSessionEnded', anh)).toBe('nothing');
    // The same id is announced again because the end of the visit has cleared `knownSessionId`.
    expect(await after('TelehealthSessionStarted', anh)).toBe('Anh Pham is here');
    expect(await after('TelehealthSessionEnded', anh)).toBe('nothing');
    // Without a name from the record, the sentence falls back to the translated YOUR_PROVIDER.
    sessions.getSessionInfo.mockReturnValueOnce(of({ id: 'c', providerName: null }));
    expect(await after('TelehealthSessionStarted', { id: 'c' })).toBe('Your provider is here');
  });

  it('names the provider whose visit opens when two start one after the other', async () => {
    await open();
    await after('TelehealthSessionStarted', elena);
    actions.openVisit.mockRejectedValueOnce(new Error('offline'));
    join();
    await seen();
    expect(page().querySelector('[role="alert"]')).not.toBeNull();
    // The failure belonged to Elena's visit, so the news of Anh's has to clear it along with the
    // old name.
    expect(await after('TelehealthSessionStarted', anh)).toBe('Anh Pham is here');
    expect(page().querySelector('[role="alert"]')).toBeNull();
    join();
    expect(opened().at(-1)).toBe(anh.id);
  });

  // In both cases a second notifier finds the visit that the first has already announced. For the
  // patient the id is still known, which leaves the button; for the guest `ngOnInit` forgets it,
  // which brings the banner back.
  it.each([
    ['asks nobody back into the visit that they come from', {}, 'button'],
    ['tells a guest who comes back to the lobby', { guestId: 'g1', linkId: 'l1' }, 'Dr. <i>Elena</i> Ruiz is here'],
  ])('%s', async (_, inputs, expected) => {
    await open(inputs);
    await after('TelehealthSessionStarted', elena);
    notifier.destroy();
    sessions.getActiveSessions.mockReturnValueOnce(of({ items: [elena] }));
    guests.getActiveSession.mockReturnValueOnce(of(elena));
    await open(inputs);
    expect(await seen()).toBe(expected);
  });

  it('tells a patient who comes from a visit when its provider is back, once, even though the first answer gets lost', async () => {
    // Stands for the visit that the patient has just left. Finding it still running is no news, so
    // only the button appears.
    sessions.knownSessionId = elena.id;
    sessions.getActiveSessions.mockReturnValueOnce(of({ items: [elena] }));
    await open();
    expect(await seen()).toBe('button');
    // Is used up by the first message. The second one gets its answer and raises the banner; the
    // third, after the wave, must not raise it again.
    sessions.getSessionInfo.mockReturnValueOnce(throwError(() => new Error('offline')));
    await after('TelehealthSessionStarted', elena);
    expect(await after('ProviderStarted', elena)).toContain('Elena');
    wave();
    expect(await after('ProviderStarted', elena)).toBe('button');
  });

  it('asks over a modal, which would cover the banner, and takes the question back when the visit ends', async () => {
    const modal = document.body.appendChild(document.createElement('ion-modal'));
    // The first question is answered with joining, the second stays open for good so that its
    // signal can be watched.
    askAlert.mockResolvedValueOnce('join').mockReturnValueOnce(new Promise(() => undefined));
    await open();
    expect(await after('TelehealthSessionStarted', elena)).toBe('button');
    expect(askAlert.mock.lastCall?.[0].header).toBe('Dr. <i>Elena</i> Ruiz is here');
    // Has to be checked before the next visit starts, since `latestId` of this call would then say
    // 'b'.
    expect(opened()).toEqual(['a']);
    await after('TelehealthSessionStarted', anh);
    expect(askAlert.mock.lastCall?.[1]?.aborted).toBe(false);
    await after('TelehealthSessionEnded', anh);
    expect(askAlert.mock.lastCall?.[1]?.aborted).toBe(true);
    // The modal hangs on the body, outside the fixture. Left there, it would count as covering the
    // banner in the tests that follow.
    modal.remove();
  });

  it('also asks where something covers the news only later, and gives back a form that the patient hasn’t left for the visit', async () => {
    const form = { hide: vi.fn(), show: vi.fn() };
    await open();
    expect(await after('TelehealthSessionStarted', elena)).toContain('Elena');
    // The component ignores modals without `backdropDismiss`, and a bare element has no such
    // property, so it is set by hand.
    const modal = document.body.appendChild(
      Object.assign(document.createElement('ion-modal'), { backdropDismiss: true }),
    );
    // One answer for each time the component asks: when the modal opens, when the form opens, and
    // when the app comes back. Each new question aborts the one before, which gives the signals
    // true, true, false.
    const answers = [new Subject<string>(), new Subject<string>(), new Subject<string>()];
    for (const answer of answers) askAlert.mockReturnValueOnce(firstValueFrom(answer));
    modal.dispatchEvent(new Event('ionModalDidPresent', { bubbles: true }));
    expect(await seen()).toBe('button');
    TestBed.inject(EmbeddedBrowserService).phoneWindow.set(form as never);
    // `toObservable` passes the new window on from an effect, so the question about the form is
    // asked only once the clock moves.
    await seen();
    expect(form.hide).toHaveBeenCalledOnce();
    sessions.getActiveSessions.mockReturnValueOnce(of({ items: [elena] }));
    notifier.componentInstance.getAvailableTelehealthSessions(); // as when the app comes back to the front
    await seen();
    expect(form.hide).toHaveBeenCalledTimes(2);
    expect(askAlert.mock.calls.map(([, signal]) => signal?.aborted)).toEqual([true, true, false]);
    // The first question was asked before there was a form and has none to show. The second had
    // hidden it and shows it once, against two calls of `hide`. Neither may close the third
    // question, as they are no longer the latest.
    for (const answer of answers.slice(0, 2)) answer.next('cancel');
    await seen();
    expect(form.show).toHaveBeenCalledOnce(); // the form stays hidden until the last question is over
    answers[2]?.next('join');
    await seen();
    expect(actions.openVisit).toHaveBeenCalledOnce();
    expect(form.show).toHaveBeenCalledTimes(2);
    modal.remove();
  });

  it('goes back to the banner when the form closes by itself: what was sent can’t be lost any more', async () => {
    const { phoneWindow } = TestBed.inject(EmbeddedBrowserService);
    phoneWindow.set({ hide: () => Promise.resolve(), show: () => Promise.resolve() } as never);
    askAlert.mockReturnValueOnce(new Promise(() => undefined));
    await open();
    expect(await after('TelehealthSessionStarted', elena)).toBe('button');
    // Passes the filter because a question is open. `tell` then aborts it, finds nothing covering
    // the page any more and shows the banner.
    phoneWindow.set(null);
    expect(await seen()).toContain('Elena');
    expect(askAlert.mock.lastCall?.[1]?.aborted).toBe(true);
  });

  it('announces no visit that has ended while it was being looked up', async () => {
    await open();
    // Holds the look-up back, so that the end of the visit arrives between the question and its
    // answer.
    const answer = new Subject<object>();
    sessions.getSessionInfo.mockReturnValueOnce(answer);
    await after('TelehealthSessionStarted', elena);
    await after('TelehealthSessionEnded', elena);
    answer.next(elena);
    expect(await seen()).toBe('nothing');
  });

  // A 404 silences the visit even with a form open, a 403 only without one. A 429 says nothing
  // about the visit itself, so it is announced.
  it.each([
    [403, 'no form', 'nothing'],
    [403, 'a form', 'Dr. <i>Elena</i> Ruiz is here'],
    [404, 'a form', 'nothing'],
    [429, 'no form', 'Dr. <i>Elena</i> Ruiz is here'],
  ])('when the practice answers %i about a visit and %s is open, says: %s', async (status, what, expected) => {
    vi.spyOn(TestBed.inject(EmbeddedBrowserService), 'isPageInUse', 'get').mockReturnValue(what === 'a form');
    await open();
    sessions.getSessionInfo.mockReturnValueOnce(throwError(() => new HttpErrorResponse({ status })));
    expect(await after('TelehealthSessionStarted', elena)).toBe(expected);
  });

  it('only keeps the button ready for a patient who is in a visit', async () => {
    // Any status but Init makes the component return before it announces. The session is still
    // held, which is what keeps the button on the page.
    TestBed.inject(TelehealthStore).dispatch(TelehealthActions.WAITING());
    await open();
    expect(await after('TelehealthSessionStarted', elena)).toBe('button');
  });

  it('opens the visit once at a time', async () => {
    await open();
    await after('TelehealthSessionStarted', elena);
    const opening = new Subject<void>();
    // This promise can only fail, and does so when the test calls `opening.error`. Until then the
    // component counts as on its way into a visit.
    actions.openVisit.mockReturnValueOnce(new Promise((_, fail) => opening.subscribe({ error: fail })));
    join();
    expect(await seen()).toBe('button');
    join();
    expect(opened()).toEqual(['a']);
    await after('TelehealthSessionEnded', elena);
    // No banner for Anh, because the opening is still running. Its `latestId` callback already
    // points to the new visit, so one call has served both.
    expect(await after('TelehealthSessionStarted', anh)).toBe('button');
    expect(opened()).toEqual(['b']); // the patient is led into the newer visit
    opening.error(new Error('offline'));
    await seen();
    // The failure is reported since a visit, now Anh's, is still running; with none left it would
    // only be logged.
    expect(page().querySelector('[role=alert]')?.textContent).toContain('JOIN_FAILED');
    join();
    await seen();
    expect(actions.openVisit).toHaveBeenCalledTimes(2);
    expect(page().querySelector('[role=alert]')).toBeNull();
  });

  it('tells nobody of a visit that doesn’t open when its patient has signed out', async () => {
    const opening = new Subject<void>();
    actions.openVisit.mockReturnValueOnce(firstValueFrom(opening));
    await open();
    await after('TelehealthSessionStarted', elena);
    join();
    notifier.destroy();
    // With a modal present, telling the patient would mean an alert, which isn't bound to the
    // destroyed component. No call of `askAlert` therefore shows that the failure ended quietly.
    const modal = document.body.appendChild(document.createElement('ion-modal')); // opened by the next patient
    opening.error(new Error('offline'));
    await vi.advanceTimersByTimeAsync(0);
    expect(askAlert).not.toHaveBeenCalled();
    modal.remove();
  });

  it('announces a running visit without a connection to the hub, and tries again to open one', async () => {
    hub.openConnection.mockRejectedValue(new Error('offline'));
    sessions.getActiveSessions.mockReturnValue(of({ items: [elena] }));
    await open();
    expect(await seen()).toContain('Elena');
    const tries = [];
    // The waits double, and the counts include the try made by `open`. Each of the first five
    // waits holds one more try, from 2 up to 6; the 32 seconds hold two and the 64 seconds one.
    for (const seconds of [1, 2, 4, 8, 16, 32, 64]) {
      await vi.advanceTimersByTimeAsync(seconds * 1000);
      tries.push(hub.openConnection.mock.calls.length);
    }
    expect(tries).toEqual([2, 3, 4, 5, 6, 8, 9]); // the last ones come once a minute
    expect(hub.subscribe).not.toHaveBeenCalled();
    hub.openConnection.mockResolvedValue();
    // Being online again triggers a try at once: `seen` waits just 300 ms, much less than the next
    // regular try would take.
    window.dispatchEvent(new Event('online'));
    await seen();
    // One subscription for each method: TelehealthSessionStarted, ProviderStarted and
    // TelehealthSessionEnded.
    expect(hub.subscribe).toHaveBeenCalledTimes(3);
    // Puts the usual answer back, which clearing the mocks doesn't do.
    sessions.getActiveSessions.mockReturnValue(of({ items: [] }));
  });

  it('announces a visit that has started while the connection was lost', async () => {
    await open();
    expect(await seen()).toBe('nothing');
    sessions.getActiveSessions.mockReturnValueOnce(of({ items: [elena] }));
    hub.reconnected$.next();
    expect(await seen()).toContain('Elena');
  });

  it('announces a visit at once to a guest whose computer has slept', async () => {
    await open({ guestId: 'g1', linkId: 'l1' });
    expect(await seen()).toBe('nothing');
    guests.getActiveSession.mockReturnValueOnce(of(elena));
    // Messages sent during sleep are lost, so becoming visible has to start a look-up without
    // waiting for the next minute.
    document.dispatchEvent(new Event('visibilitychange'));
    expect(await seen()).toContain('Elena');
  });

  // Patient and guest use different services for the same two questions: whether a visit is
  // running, and what its record says. The rows carry the stubs themselves, which works because
  // they exist before the tests are set up.
  it.each([
    ['patient', {}, sessions.getActiveSessions, sessions.getSessionInfo, { items: [elena] }],
    ['guest', { guestId: 'g1', linkId: 'l1' }, guests.getActiveSession, guests.getTelehealthGuestLinkInfo, elena],
  ])('tells a %s within a minute of a visit when the answers about it got lost', async (...row) => {
    const [, inputs, lookUp, record, running] = row as [string, object, Mock, Mock, object];
    const lost = throwError(() => new Error('offline'));
    lookUp.mockReturnValueOnce(lost);
    await open({ ...inputs });
    expect(await seen()).toBe('nothing');
    // After a minute the look-up succeeds but the record fails. The visit must be announced all
    // the same.
    lookUp.mockReturnValueOnce(of(running));
    record.mockReturnValueOnce(lost);
    await vi.advanceTimersByTimeAsync(60_000);
    expect(await seen()).toContain('Elena');
    await vi.advanceTimersByTimeAsync(60_000);
    expect(await seen()).toContain('Elena');
  });

  it('hears within a minute that a visit has ended, though the hub refuses an old token', async () => {
    await open({ guestId: 'g1', linkId: 'l1' });
    await after('TelehealthSessionStarted', elena);
    // No message about the end arrives here; the guest learns of it from the look-up, which finds
    // no active session.
    hub.openConnection.mockRejectedValueOnce(new Error('401'));
    await vi.advanceTimersByTimeAsync(60_000);
    expect(await seen()).toBe('nothing');
  });

  it('stays with the visit heard of last while an older one is still open', async () => {
    await open();
    await after('TelehealthSessionStarted', elena);
    // Anh comes first in the list on purpose: taking the first entry would replace the visit that
    // the patient has been told about.
    sessions.getActiveSessions.mockReturnValueOnce(of({ items: [anh, elena] }));
    notifier.componentInstance.getAvailableTelehealthSessions();
    expect(await seen()).toContain('Elena');
    join();
    await seen();
    expect(opened()).toEqual(['a']);
  });

  it('comes back to life with the app, and believes the hub before an older look-up', async () => {
    await open();
    const answer = new Subject<{ items: object[] }>();
    sessions.getActiveSessions.mockReturnValueOnce(answer);
    notifier.componentInstance.getAvailableTelehealthSessions();
    await seen();
    await after('TelehealthSessionStarted', elena);
    // This look-up began before the hub reported Elena's visit, so its empty list is out of date
    // and must not end the visit.
    answer.next({ items: [] });
    expect(await seen()).toContain('Elena');
    const older = new Subject<{ items: object[] }>();
    sessions.getActiveSessions.mockReturnValueOnce(older);
    notifier.componentInstance.getAvailableTelehealthSessions();
    await after('TelehealthSessionEnded', elena);
    await after('TelehealthSessionStarted', anh);
    // The reverse case: the late answer still lists Elena, whose visit has ended meanwhile, and
    // must not displace Anh.
    older.next({ items: [elena] });
    expect(await seen()).toContain('Anh');
    // This look-up starts after the last message, so its empty list counts and ends the visit.
    notifier.componentInstance.getAvailableTelehealthSessions();
    expect(await seen()).toBe('nothing');
    // Looking again reuses the open connection; further subscriptions would handle each message
    // more than once.
    expect(hub.subscribe).toHaveBeenCalledTimes(3);
    notifier.destroy();
    expect(heard.size).toBe(0);
  });

  it('listens to nothing when it has gone before the connection was open', async () => {
    await open();
    // Drops the calls made by the notifier above, so that the check concerns only the late one.
    hub.subscribe.mockClear();
    const late = TestBed.createComponent(TelehealthNotifierComponent);
    // Renders directly instead of through `open`, which would wait and let the connection open
    // before the component is destroyed.
    late.detectChanges();
    late.destroy();
    await vi.advanceTimersByTimeAsync(0);
    expect(hub.subscribe).not.toHaveBeenCalled();
  });

  it('takes a guest in as long as the link holds', async () => {
    await open({ guestId: 'guest', linkId: 'link', practiceRoute: 'harbor-lane' });
    const linkInvalid = vi.fn();
    notifier.componentInstance.linkInvalid.subscribe(linkInvalid);
    expect(await after('ProviderStarted', elena)).toContain('Elena');
    join();
    await seen();
    // In the order of the parameters: guest, link, practice, name of the provider, and last the id
    // from the session that the link look-up returned.
    const place = ['guest', 'link', 'harbor-lane', elena.providerName, 'a'];
    expect(guests.navigateToTelehealthInApp.mock.calls).toEqual([place]);
    // A failed connection says nothing about the link, so the guest sees JOIN_FAILED and may try
    // again, and `linkInvalid` stays silent.
    guests.getTelehealthGuestLinkInfo.mockReturnValue(throwError(() => new Error('no connection')));
    join();
    await seen();
    expect(page().textContent).toContain('JOIN_FAILED');
    await after('ProviderStarted', elena);
    expect(linkInvalid).not.toHaveBeenCalled();
    // NotFoundError does mean a refused link. Then `linkInvalid` fires instead of an error on the
    // banner, both on joining and when a later message makes the component look the link up.
    guests.getTelehealthGuestLinkInfo.mockReturnValue(throwError(() => new NotFoundError()));
    join();
    await seen();
    expect(linkInvalid).toHaveBeenCalledOnce();
    await after('ProviderStarted', elena);
    expect(linkInvalid).toHaveBeenCalledTimes(2);
  });
});
