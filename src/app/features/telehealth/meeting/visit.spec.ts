import { HttpErrorResponse } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Capacitor } from '@capacitor/core';
import { TranslateService } from '@ngx-translate/core';
import { MeetingSessionStatusCode } from 'amazon-chime-sdk-js';
import { defer, NEVER, type Observable, of, Subject, throwError } from 'rxjs';
import english from '../../../../../public/assets/i18n/en.json';
import vietnamese from '../../../../../public/assets/i18n/vi.json';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { BackgroundModeService } from '../devices/background-mode-service';
import { clearMeetingEvents, type MeetingEventName, meetingEventSubject } from '../visits/meeting-events';
import { SignalStrengthMonitoringService } from '../visits/signal-strength-monitoring-service';
import { TelehealthActions as TH } from '../visits/telehealth-actions';
import type { RemotePreferences } from '../visits/telehealth-constants';
import { initialTelehealthState, type TelehealthParticipant } from '../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../visits/telehealth-store';
import { everyoneRecipient } from './chat/chat-recipients';
import { VisitWorld } from './visit-world.testing';
import { WhiteboardTelehealthService } from './whiteboard/whiteboard-telehealth-service';

/**
 * Moves the fake clock and lets promise callbacks run in between, so nothing here takes real time.
 * `wait(0)` moves no time but still lets pending promises and timers that are already due finish,
 * which is needed before reading the screen after a synchronous action.
 */
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const way = (...steps: string[]) => steps;
/**
 * The three steps of an ended visit, in the order they must come. Tests spread this into longer
 * lists, for example a question followed by `...home`.
 */
const home = way('disconnect', 'tell the practice', 'go home');

/**
 * Assigned in `beforeEach`, so it is still undefined while the tables of `it.each` are built. Rows
 * that need it therefore hold functions which read it later.
 */
let world: VisitWorld;

beforeEach(() => {
  // The fake clock has to be in place before the world is built, or timers started in its
  // constructor would run on real time and `wait` would not move them.
  vi.useFakeTimers();
  world = new VisitWorld();
});
afterEach(() => {
  TestBed.resetTestingModule();
  // `meetingEventSubject` is a module constant and outlives the TestBed injector, so resetting the
  // module alone would leave it as the last test left it.
  clearMeetingEvents();
  vi.useRealTimers();
  // Also puts back spies that no test restores itself, such as the getter of `document.hidden`
  // replaced in `showPage`.
  vi.restoreAllMocks();
});

describe('the way into a visit', () => {
  it('leads through the provider, once they have started', async () => {
    await world.enter();
    expect(world.did).toEqual(['ask to be let in']);
    // No translations are loaded here, so the screen shows the keys themselves and a part of a key
    // is enough to find a message.
    expect(world.screen).toContain('WAITING_FOR');
    await world.hear('AdmitOrDenyRequestJoinSession', { admittedRequestJoin: true });
    // The first answer counts: a refusal that arrives after the admission must neither undo the
    // join nor add a step.
    await world.hear('AdmitOrDenyRequestJoinSession', { admittedRequestJoin: false }); // too late
    expect(world.did).toEqual(['ask to be let in', 'join']);
  });

  it('says “your provider” where the provider has no name', async () => {
    // Real texts are needed here, as a bare key would not show what was filled in for
    // `{{someone}}`. With `providerName` null, the text of `YOUR_PROVIDER` takes that place,
    // giving “We told your provider”.
    const popups = { WAITING_FOR: 'We told {{someone}}', YOUR_PROVIDER: 'your provider' };
    TestBed.inject(TranslateService).setTranslation('en', { telehealth: { popups } });
    TestBed.inject(TranslateService).use('en');
    world.sessions.getSessionInfo.mockReturnValue(of({ id: 's1', status: 'Started', providerName: null }));
    await world.enter();
    expect(world.screen).toContain('We told your provider');
  });

  // Each of these start-up steps may reject without keeping the patient out: the request to join
  // must still be made, and made once.
  it.each<[string, () => void]>([
    ['no saved visit that can be read', () => world.statePersist.restoreStateDataIfAny.mockRejectedValue('broken')],
    ['nobody who tells of microphones', () => world.permissions.checkAllPermissions.mockRejectedValue('broken')],
    ['no connection to the hub', () => world.hub.openConnection.mockRejectedValue('broken')],
  ])('is open with %s', async (_, breakIt) => {
    // Has to come before `enter()`, which is when these calls are made.
    breakIt();
    await world.enter();
    expect(world.did).toEqual(['ask to be let in']);
  });

  it('is open after five seconds without an answer about feature flags', async () => {
    // `NEVER` neither emits nor completes, so only a time limit in the code being run can get the
    // patient past this question.
    world.flag$ = NEVER;
    await world.enter();
    await wait(4000);
    expect(world.did).toEqual(['ask to be let in']);
  });

  it.each([
    ['still in the visit', () => Promise.resolve(), true],
    ['gone by then', () => world.tap('LEAVE'), false],
  ])('lets the visit run in the background though the practice allows it late: patient %s', async (_, act, isOn) => {
    // A Subject lets the flag arrive long after the visit has gone on without it. A late yes must
    // still switch on the background mode for a patient who is there, but not for one who left in
    // between.
    const flag$ = new Subject<boolean>();
    world.flag$ = flag$;
    await world.enter();
    await wait(4000);
    await act();
    flag$.next(true);
    expect(TestBed.inject(BackgroundModeService).enableRunInBackground).toBe(isOn);
  });

  it.each([
    ['the visit is unknown', 'getSessionInfo', 0],
    ['the practice says nothing', 'isProviderStarted', 0],
    ['nobody can be asked, after four tries', 'sendRequestJoinSession', 15_000],
  ] as const)('ends with a word that can be read when %s', async (_, question, ms) => {
    // The failure is the same whichever question it hits. The request to join is repeated before
    // it counts as failed, so its row needs 15 seconds until the message appears, while the others
    // show it at once.
    world.sessions[question].mockReturnValue(throwError(() => 'gone'));
    await world.enter();
    await wait(ms);
    expect(world.screen).toContain('UNABLE_CONNECT_SESSION');
    await wait(2600); // the word could be seen only after 0.7 seconds
    // The message has to stay long enough to be read: 2600 ms after it was seen the visit is
    // disconnected but the patient is still on the page, and by 3700 ms they are home.
    expect(world.did).toEqual(['disconnect', 'tell the practice']);
    await wait(1100);
    expect(world.did).toEqual(home);
  });

  it('leads home without a word of failure when the link names no visit', async () => {
    const unknown = throwError(() => 'unknown');
    world.sessions.getSessionInfo.mockReturnValue(unknown);
    world.sessions.isProviderStarted.mockReturnValue(unknown);
    await world.enter('/');
    expect(world.screen).not.toContain('UNABLE_CONNECT_SESSION');
    // There is no wait before this check: without a message to read, all three steps are done by
    // the time `enter()` returns.
    expect(world.did).toEqual(home);
  });

  it('doesn’t matter to a patient who has left when it fails at last', async () => {
    const answer = new Subject<boolean>();
    world.sessions.isProviderStarted.mockReturnValue(answer);
    await world.enter();
    await world.tap('LEAVE');
    world.closePage();
    // Resets the state as the next visit would. If the error of the old visit still had an effect,
    // it would move the status away from `init`.
    world.send(TH.INIT_MEETING());
    answer.error('offline');
    await wait(1000);
    expect(TestBed.inject(TelehealthStore).selectSignal(TelehealthSelectors.status)()).toBe('init');
  });

  it('begins only when it is known whether the provider is there, also for a patient who wanted to leave and stayed', async () => {
    const answer = new Subject<boolean>();
    world.sessions.isProviderStarted.mockReturnValue(answer);
    // Answers the question about leaving with no, so the patient stays while it is still open
    // whether the provider is there.
    world.answer = 'no';
    await world.enter();
    await world.tap('LEAVE');
    // Neither a join nor a request may have begun yet, since the answer decides between them:
    // false leads to `join unheard`, true to `ask to be let in`.
    expect(world.did).toEqual(['telehealth.ARE_YOU_SURE_LEAVE']);
    answer.next(false);
    await wait(1000);
    expect(world.did.slice(1)).toEqual(['join unheard']);
  });

  it('is open when the provider answers, even if the practice’s answer gets lost', async () => {
    const answer = new Subject<null>();
    world.sessions.sendRequestJoinSession.mockReturnValue(answer);
    await world.enter();
    await world.hear('AdmitOrDenyRequestJoinSession', { admittedRequestJoin: true });
    // The replaced mock logs no `ask to be let in`, so `join` stands alone although the request
    // was sent.
    expect(world.did).toEqual(['join']);
    // Status 0 is how Angular reports a request that got no response. Once the patient is in, this
    // failure must not lead to another request, which the count of one call proves.
    answer.error(new HttpErrorResponse({ status: 0 }));
    await wait(5000);
    expect(world.sessions.sendRequestJoinSession).toHaveBeenCalledOnce();
    expect(world.did).toEqual(['join']);
  });

  it.each([
    ['what visit it is', 'getSessionInfo'],
    ['whether the provider is there', 'isProviderStarted'],
    ['the request to join', 'sendRequestJoinSession'],
  ] as const)('is open though the first answer gets lost: %s', async (_, question) => {
    // The good answer is fetched from the mock before the next line replaces it; afterwards the
    // same call would return the deferred observable.
    const answers = [throwError(() => new HttpErrorResponse({ status: 0 })), world.sessions[question]()];
    // `defer` picks an answer at each subscription, so a retry that subscribes again to the same
    // observable gets the second one instead of the first error.
    world.sessions[question].mockReturnValue(defer(() => answers.shift() as Observable<never>));
    await world.enter();
    await wait(1000);
    expect(world.did).toEqual(['ask to be let in']);
  });

  it.each([
    ['one of its reports gets lost', [throwError(() => 'lost'), of(null)], 2000, []],
    ['nobody takes its last report', [throwError(() => 'lost')], 15_000, ['reportStartFailed']],
  ])('leads in though %s', async (_, answers, ms, log) => {
    // Takes answers off the list until one is left and then repeats that one. With [error, null]
    // the second attempt succeeds; with [error] each attempt fails and `reportStartFailed` is
    // logged. In both cases the visit must count as started.
    world.sessions.meetingStartedEvent.mockReturnValue(
      defer(() => (answers.length > 1 ? answers.shift() : answers[0]) ?? NEVER),
    );
    await world.enter();
    await world.hear('AdmitOrDenyRequestJoinSession', { admittedRequestJoin: true });
    await wait(ms);
    expect(world.did).toEqual(['ask to be let in', 'join', ...log]);
    expect(TestBed.inject(TelehealthStore).selectSignal(TelehealthSelectors.status)()).toBe('started');
  });

  it.each([
    ['installed app', true, 'HEADS_UP_NAVIGATION_AWAY'],
    ['browser', false, 'HEADS_UP_IN_VISIT'],
  ])('promises only what holds in the %s', async (_, isInstalled, text) => {
    await world.enter();
    world.send(TH.ENABLE_MICROPHONE({ enabled: true }), TH.ENABLE_CAMERA({ enabled: true }));
    // Replaced only after entering, so the start runs alike for both rows and just the message on
    // admission depends on the platform.
    const isNative = vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(isInstalled);
    await world.hear('AdmitOrDenyRequestJoinSession', { admittedRequestJoin: true });
    expect(world.screen).toContain(text);
    isNative.mockRestore();
  });

  it('ends with a word on how to be heard and seen, as far as the provider allows it', async () => {
    await world.enter();
    // Without a provider among the participants, the hint on microphone and camera would give way
    // to the message that the provider is away.
    world.send(TH.NEW_PARTICIPANT({ participant: { attendeeId: 'elena', type: 'Provider' } as TelehealthParticipant }));
    await world.hear('AdmitOrDenyRequestJoinSession', { admittedRequestJoin: true });
    await wait(6000);
    expect(world.screen).toContain('TURN_ON_BOTH');
    // The hint follows the permissions while it is shown: with the camera taken away it names just
    // the microphone. Once the camera is allowed again and the microphone is on, just the camera
    // is left to mention.
    allow({ 'Start Camera': false })();
    await wait(0);
    expect(world.screen).toContain('TURN_ON_MICROPHONE');
    allow({ 'Start Camera': true })();
    world.send(TH.ENABLE_MICROPHONE({ enabled: true }));
    await wait(7000);
    expect(world.screen).toContain('TURN_ON_CAMERA');
    // The hint is still there 7000 ms after the last change and gone at 8500 ms, so it ends by
    // itself even if the patient does nothing.
    await wait(1500);
    expect(world.screen).not.toContain('TURN_ON');
  });

  // The hints quote the button labels, so a label renamed in one language file without its hints
  // breaks this test. The match is exact, including upper and lower case.
  it.each([english, vietnamese])('calls the buttons in that word by their names', ({ telehealth }) => {
    const { UNMUTE, CAMERA, popups } = telehealth;
    const { TURN_ON_BOTH, TURN_ON_MICROPHONE, TURN_ON_CAMERA } = popups;
    const named = [TURN_ON_BOTH, TURN_ON_MICROPHONE, TURN_ON_CAMERA].map((text) =>
      [UNMUTE, CAMERA].filter((name) => text.includes(name)),
    );
    // One list per hint: the first must name both buttons, and the other two must name their own
    // button and not the other.
    expect(named).toEqual([[UNMUTE, CAMERA], [UNMUTE], [CAMERA]]);
  });

  it('leads into a running visit, whatever the practice can’t tell of it', async () => {
    await world.enter();
    // Fails only from here on, since entering needs a good answer. The admission itself has to be
    // enough to record that the provider has started.
    world.sessions.isProviderStarted.mockReturnValue(throwError(() => 'offline'));
    await world.hear('AdmitOrDenyRequestJoinSession', { admittedRequestJoin: true });
    const { providerStarted } = TestBed.inject(TelehealthStore).selectSignal(TelehealthSelectors.waitRoom)();
    expect(providerStarted).toBe(true);
  });

  it('ends for a patient who leaves on it, whatever still answers', async () => {
    const answer = new Subject<null>();
    // Holds back the reply to the report that the patient has joined. When it comes after leaving,
    // it must not turn the status from `ended` back to `started`.
    world.sessions.meetingStartedEvent.mockReturnValue(answer);
    world.isProviderThere = false;
    await world.enter();
    await world.tap('LEAVE');
    answer.next(null);
    await wait(5000);
    expect(world.did).toEqual(['join unheard', 'telehealth.ARE_YOU_SURE_LEAVE', ...home]);
    expect(TestBed.inject(TelehealthStore).selectSignal(TelehealthSelectors.status)()).toBe('ended');
  });

  it('isn’t taken when the phone may not show that a visit runs', async () => {
    // A refused notification permission stops the visit before any request to join. As no visit
    // took place, the patient isn't asked how it was.
    world.permissions.requestNotificationPermissionIfNeeded.mockResolvedValue(false);
    await world.enter();
    expect(world.did).toEqual(home);
    expect(world.askForFeedback).not.toHaveBeenCalled();
  });

  it('is asked for again when the provider’s answer may have been missed, until the visit is over', async () => {
    const visit = (status: string) => of({ id: 's1', status });
    // One answer per query: entering uses the first, the first reconnection the second, and the
    // second reconnection meets the error and gets `Ended` on its retry. That is why two requests
    // to join are logged before the visit is closed.
    const answers = [visit('Started'), visit('Started'), throwError(() => 'offline'), visit('Ended')];
    world.sessions.getSessionInfo.mockReturnValue(defer(() => answers.shift() ?? NEVER));
    await world.enter();
    world.hub.reconnected$.next();
    await wait(1000);
    expect(world.did).toEqual(['ask to be let in', 'ask to be let in']);
    world.hub.reconnected$.next();
    await wait(5000);
    expect(world.did.slice(2)).toEqual(['disconnect', 'tell the practice', 'say why: forced-ended', 'go home']);
  });

  it('isn’t begun again for a patient who is let in meanwhile', async () => {
    // Stays open until the patient has been let in. Its `Started` would otherwise be a reason to
    // ask to be let in once more, which must not happen after `join`.
    const answer = new Subject<object>();
    const answers = [of({ id: 's1', status: 'Started' }), answer];
    world.sessions.getSessionInfo.mockReturnValue(defer(() => answers.shift() ?? NEVER));
    await world.enter();
    await world.hear('TelehealthSessionStarted');
    await world.hear('AdmitOrDenyRequestJoinSession', { admittedRequestJoin: true });
    answer.next({ id: 's1', status: 'Started' });
    await wait(1000);
    expect(world.did).toEqual(['ask to be let in', 'join']);
  });

  it('has its connection opened again when the app or the network is back, and every minute', async () => {
    await world.enter();
    world.resume.next();
    window.dispatchEvent(new Event('online'));
    await wait(1000);
    // One call from entering, one from the app coming back and one from the network coming back.
    // The next minute adds the fourth.
    expect(world.hub.openConnection).toHaveBeenCalledTimes(3);
    await wait(60_000);
    expect(world.hub.openConnection).toHaveBeenCalledTimes(4);
  });

  it('has an old token renewed when the hub refuses it a connection', async () => {
    await world.enter();
    // Forgets the calls made on entering but keeps the mock's answer, so the count below covers
    // just the renewal.
    world.sessions.getSessionInfo.mockClear();
    world.hub.openConnection.mockRejectedValueOnce('too old');
    world.resume.next();
    await wait(1000);
    expect(world.sessions.getSessionInfo).toHaveBeenCalledOnce();
  });

  describe('after a cold start', () => {
    beforeEach(() => {
      // Imitates a saved visit by putting it into the store before the promise resolves, so code
      // that waits for the restore finds a running session.
      world.statePersist.restoreStateDataIfAny.mockImplementation(() => {
        const activeSession = { sessionId: 's1', status: 'started' } as const;
        const waitRoom = { chatEnabled: false, providerStarted: true };
        world.send(TH.RESUME_MEETING({ ...initialTelehealthState, activeSession, waitRoom }));
        return Promise.resolve();
      });
    });

    // The question is asked only if the visit is still running. In the last row the answer would
    // be yes, but a visit that has ended leads straight home with no `telehealth.REJOIN`.
    it.each([
      ['yes', 'Started', ['telehealth.REJOIN', 'ask to be let in']],
      ['no', 'Started', ['telehealth.REJOIN', 'sign out', ...home]],
      ['yes', 'Ended', home],
    ])('begins with a question: %s, %s', async (answer, status, steps) => {
      world.answer = answer;
      world.sessions.getSessionInfo.mockReturnValue(of({ id: 's1', status }));
      await world.enter();
      expect(world.did).toEqual(steps);
    });

    it('asks how a visit was that has ended meanwhile', async () => {
      world.sessions.getSessionInfo.mockReturnValue(of({ id: 's1', status: 'Ended' }));
      await world.enter();
      expect(world.askForFeedback).toHaveBeenCalledOnce();
    });

    // Differs from a visit known to have ended: the patient sees an error, and since nobody knows
    // whether the visit took its course, no feedback is asked for.
    it('fails, but asks nothing, when nobody can tell whether the visit goes on', async () => {
      world.sessions.getSessionInfo.mockReturnValue(throwError(() => new HttpErrorResponse({ status: 500 })));
      await world.enter();
      expect(world.screen).toContain('UNABLE_CONNECT_SESSION');
      await wait(5000);
      expect(world.did).toEqual(home);
      expect(world.askForFeedback).not.toHaveBeenCalled();
    });

    it('is open when the provider answers before the practice does', async () => {
      const answer = new Subject<null>();
      world.sessions.sendRequestJoinSession.mockReturnValue(answer);
      await world.enter();
      await world.hear('AdmitOrDenyRequestJoinSession', { admittedRequestJoin: true });
      // The reply to the request comes after the admission and must add no step: the patient has
      // already joined.
      answer.next(null);
      await wait(0);
      expect(world.did).toEqual(['telehealth.REJOIN', 'join']);
    });

    it('is over for a patient who leaves before anybody knows whether the provider is there', async () => {
      const answer = new Subject<boolean>();
      // The query is made twice on this way in. The first call is answered at once, the second is
      // still open when the patient leaves, and its late yes must not start anything in the state
      // reset for the next visit.
      world.sessions.isProviderStarted.mockReturnValueOnce(of(true)).mockReturnValueOnce(answer);
      await world.enter();
      await world.tap('LEAVE');
      world.closePage();
      world.send(TH.INIT_MEETING());
      answer.next(true);
      await wait(1000);
      expect(world.did).toEqual(['telehealth.REJOIN', 'telehealth.ARE_YOU_SURE_LEAVE', ...home]);
    });

    it('is open to a patient who wanted to leave first, and stayed', async () => {
      const visit = new Subject<object>();
      world.sessions.getSessionInfo.mockReturnValue(visit);
      await world.enter();
      // Keeps the usual dialog, which logs the question and answers it, so it can be put back
      // later.
      const { askAlert } = world.overlays;
      let stay: (answer: string) => void = () => undefined;
      // Hands the resolver to the test, which keeps the leave question open while the answer about
      // the visit comes in. This dialog logs nothing, so the leave question is missing from the
      // steps below.
      world.overlays.askAlert = () => new Promise((resolve) => (stay = resolve));
      await world.tap('LEAVE');
      visit.next({ id: 's1', status: 'Started' });
      // Must be back before `stay('no')`: the rejoin question comes after that and needs the
      // dialog that logs and answers.
      world.overlays.askAlert = askAlert;
      stay('no');
      await wait(1000);
      expect(world.did).toEqual(['telehealth.REJOIN', 'ask to be let in']);
    });
  });
});

describe('the waiting room', () => {
  beforeEach(() => {
    // Runs after the outer `beforeEach`, so the new world already exists. Here the patient joins
    // at once but unheard, instead of asking to be let in.
    world.isProviderThere = false;
  });

  it('opens when the provider starts', async () => {
    await world.enter();
    expect(world.screen).toContain('WELCOME_YOUR_PROVIDER');
    await world.hear('ProviderStarted');
    // The patient is connected from the start, so the provider's arrival adds `hear the others`
    // and not a second join.
    expect(world.did).toEqual(['join unheard', 'hear the others']);
    expect(world.screen).not.toMatch(/RIGHT_PLACE|WELCOME/);
  });

  // The provider's arrival decides whether there was a visit to ask about. It also changes the
  // reason given for a forced end, which is marked `late` if nobody came, while the one for a
  // timeout stays the same.
  it.each([
    ['the meeting ends before the provider comes', TH.FORCED_LEAVE_MEETING(), false, 'say why: forced-ended late', 0],
    ['the meeting ends after that', TH.FORCED_LEAVE_MEETING(), true, 'say why: forced-ended', 1],
    ['the time runs out before the provider comes', TH.MEETING_TIME_OUT(), false, 'say why: timeout', 0],
    ['the time runs out after that', TH.MEETING_TIME_OUT(), true, 'say why: timeout', 1],
    ['the patient leaves before the provider comes', TH.LEAVE_MEETING(), false, 'go home', 0],
    ['the patient leaves after that', TH.LEAVE_MEETING(), true, 'go home', 1],
  ])('asks only after a visit how it was: %s', async (_, end, hasCome, text, questions) => {
    await world.enter();
    if (hasCome) await world.hear('ProviderStarted');
    world.send(end);
    await wait(5000);
    expect(world.did).toContain(text);
    expect(world.askForFeedback).toHaveBeenCalledTimes(questions);
  });

  it('still says that the connection is lost when the provider starts meanwhile', async () => {
    await world.enter();
    // A lost connection outranks the news that the provider has started, so its message has to
    // stay on the screen.
    hear('audioVideoReconnecting')();
    await world.hear('ProviderStarted');
    expect(world.screen).toContain('RECONNECT_TO_PROVIDER');
  });

  it('is heard as well as seen when the spotlight comes first', async () => {
    const warnings = vi.spyOn(console, 'warn').mockReturnValue(); // the toast warns that nothing has a size here
    await world.enter();
    world.send(TH.SPOTLIGHT_MODIFIED({ attendeeId: 'provider', isSpotlight: true }));
    await wait(500);
    // The spotlight alone already takes the waiting room off the screen. The audio must still be
    // opened afterwards, so it can't depend on the waiting room being visible.
    expect(world.screen).not.toContain('RIGHT_PLACE');
    await world.hear('ProviderStarted');
    expect(world.did).toEqual(['join unheard', 'hear the others']);
    warnings.mockRestore();
  });

  it('opens when the patient is connected after that', async () => {
    const answer = new Subject<null>();
    // Two things are needed to open: the provider has started and the patient's own connection is
    // reported. Here the second comes last and has to complete the step.
    world.sessions.meetingStartedEvent.mockReturnValue(answer);
    await world.enter();
    await world.hear('ProviderStarted');
    expect(world.screen).toContain('RIGHT_PLACE');
    answer.next(null);
    await wait(0);
    expect(world.did).toEqual(['join unheard', 'hear the others']);
    expect(world.screen).not.toMatch(/RIGHT_PLACE|WELCOME/);
  });

  it('is what a patient in the visit is asked to do again while the provider is away', async () => {
    const participant = { attendeeId: 'elena', type: 'Provider' } as TelehealthParticipant;
    await world.enter();
    world.send(TH.NEW_PARTICIPANT({ participant }));
    await world.hear('ProviderStarted');
    world.send(TH.REMOVE_PATICIPANT(participant));
    await wait(5000);
    expect(world.screen).toContain('PROVIDER_AWAY');
    // The reconnection message covers `PROVIDER_AWAY` for a while. When it goes, the earlier
    // message has to return, because the provider is still missing.
    hear('audioVideoReconnecting')();
    hear('meetingReconnected')();
    await wait(0);
    expect(world.screen).toContain('PROVIDER_AWAY');
    world.send(TH.NEW_PARTICIPANT({ participant }));
    await wait(0);
    expect(world.screen).not.toContain('PROVIDER_AWAY');
  });

  it('has a chat once somebody has written', async () => {
    await world.enter();
    expect(world.controls).not.toContain('CHAT');
    const sender = { attendeeId: 'elena' } as TelehealthParticipant;
    world.send(TH.NEW_CHAT_MESSAGE({ message: { id: 'm1', content: 'Hello', sender, receiver: everyoneRecipient } }));
    await wait(0);
    expect(world.controls).toContain('CHAT');
  });

  it('asks for what may have been missed without a connection', async () => {
    await world.enter();
    world.isProviderThere = true;
    world.hub.reconnected$.next();
    await wait(1000);
    expect(world.did).toEqual(['join unheard', 'hear the others']);
  });

  it('asks again when the answer is lost, too', async () => {
    await world.enter();
    world.isProviderThere = true;
    // Fails the next call only; the one after that goes back to the usual answer, which is why
    // this takes a second longer than the plain reconnection.
    world.sessions.isProviderStarted.mockReturnValueOnce(throwError(() => 'offline'));
    world.hub.reconnected$.next();
    await wait(2000);
    expect(world.did).toEqual(['join unheard', 'hear the others']);
  });

  it('asks every five minutes, should the hub have said nothing', async () => {
    await world.enter();
    world.isProviderThere = true;
    // Ends short of the first five-minute check; the 2000 ms further down carry the clock past it.
    await wait(298_000);
    expect(world.did).toEqual(['join unheard']);
    await wait(2000);
    expect(world.did).toEqual(['join unheard', 'hear the others']);
    const { length } = world.sessions.isProviderStarted.mock.calls;
    // Three more intervals without a call show that the polling stops once the provider is known
    // to be there.
    await wait(900_000);
    expect(world.sessions.isProviderStarted).toHaveBeenCalledTimes(length);
  });

  it.each([
    [false, ['say why: timeout', 'go home']],
    [true, []],
  ])('closes at the end of the appointment (provider there: %s)', async (isThere, steps) => {
    await world.enter();
    if (isThere) await world.hear('ProviderStarted');
    world.send(TH.UPDATE_SESSION_READY({ ready: true }));
    await wait(500);
    // Drops the steps of entering, so the list holds what the end of the appointment causes.
    world.did = [];
    world.timeIsOver$.next();
    await wait(1000);
    // Leaves out `disconnect` and `tell the practice`, which come first when a visit closes.
    expect(world.did.slice(2)).toEqual(steps);
  });

  it('closes only once the practice’s settings are there, which may give the visit more time', async () => {
    const flag$ = new Subject<boolean>();
    world.flag$ = flag$;
    await world.enter();
    world.send(TH.UPDATE_SESSION_READY({ ready: true }));
    // Longer than entering waits for the flags. The patient gets in without them, but the end of
    // the appointment must not close the visit until they have arrived.
    await wait(6000);
    world.did = [];
    world.timeIsOver$.next();
    await wait(1000);
    expect(world.did).toEqual([]);
    flag$.next(true);
    world.timeIsOver$.next();
    await wait(1000);
    expect(world.did).toContain('say why: timeout');
  });

  it('opens at the end of the appointment for a patient who hasn’t heard that the provider came', async () => {
    await world.enter();
    world.send(TH.UPDATE_SESSION_READY({ ready: true }));
    await wait(500);
    // The provider is there but no hub event says so. At the end of the time the answer has to be
    // fetched again, and the visit opens instead of closing.
    world.isProviderThere = true;
    world.timeIsOver$.next();
    await wait(1000);
    expect(world.did).toEqual(['join unheard', 'hear the others']);
  });
});

/**
 * Sets `document.hidden` before firing the event, because listeners read it when they are called.
 * The event alone would carry no news.
 */
const showPage = (isVisible: boolean) => {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(!isVisible);
  document.dispatchEvent(new Event('visibilitychange'));
};
/**
 * Sends both signals of an app that is put away: the pause of the app and the hidden page. A pause
 * alone isn't enough to stop camera and microphone.
 */
const leaveApp = () => {
  world.pause.next();
  showPage(false);
};
/**
 * Returns a function instead of acting, so that a table row can hold it before `world` exists.
 * Called directly in a test, it needs the second pair of brackets.
 */
const allow = (preferences: Partial<RemotePreferences>) => () => {
  world.send(TH.UPDATE_REMOTE_PREFERENCES({ preferences }));
};
/**
 * Feeds the events of the meeting itself, whereas `world.hear` takes those of the hub. It returns
 * a function for the same reason as `allow`.
 */
const hear = (eventName: MeetingEventName) => () => {
  meetingEventSubject.next({ eventName });
};

// Stands outside the visits below because those begin with a patient who is already in, while here
// the app has to be left before the admission.
it.each<[string, () => void, string[]]>([
  ['hides a patient who is let in while the app is put away', () => undefined, ['stop the camera', 'mute']],
  [
    'shows a patient who is back by then',
    () => {
      world.resume.next();
      showPage(true);
    },
    [],
  ],
])('%s', async (_, comeBack, steps) => {
  await world.enter();
  // Both must be on beforehand, or there would be nothing to stop and the first row would prove
  // nothing.
  world.send(TH.ENABLE_MICROPHONE({ enabled: true }), TH.ENABLE_CAMERA({ enabled: true }));
  leaveApp();
  comeBack();
  await world.hear('AdmitOrDenyRequestJoinSession', { admittedRequestJoin: true });
  expect(world.did).toEqual(['ask to be let in', 'join', ...steps]);
});

describe('a visit', () => {
  // Returns the promise, so the tests start once the patient is in. `world.did` is empty by then,
  // and the lists below hold just what happens afterwards.
  beforeEach(() => world.join());

  it.each([
    ['the hub', TH.FORCED_LEAVE_MEETING(), ['tell the practice', 'say why: forced-ended']],
    ['the provider, for one', TH.KICKED_BY_HOST(), ['tell the practice', 'say why: kicked']],
    [
      'another device',
      TH.FORCED_LEAVE_MEETING({ chimeStatusCode: MeetingSessionStatusCode.AudioJoinedFromAnotherDevice }),
      ['say why: forced-ended 2'],
    ],
  ])('is ended once by %s', async (_, end, steps) => {
    // Three ends in one go: the first decides the reason, and the others must add neither a second
    // `disconnect` nor another message. If another device has taken over, the practice isn't told
    // that the patient left.
    world.send(end, TH.LEAVE_MEETING(), TH.FORCED_LEAVE_MEETING());
    await wait(5000);
    expect(world.did).toEqual(['disconnect', ...steps, 'go home']);
  });

  it.each([
    ['a patient who has left', TH.LEAVE_MEETING(), 'maya', 1],
    ['nobody who has signed in since', TH.LEAVE_MEETING(), 'ruth', 0],
    [
      'a patient whose meeting has ended',
      TH.FORCED_LEAVE_MEETING({ chimeStatusCode: MeetingSessionStatusCode.MeetingEnded }),
      'maya',
      1,
    ],
  ])('asks %s how it was', async (_, end, sub, times) => {
    world.send(end);
    // Changes who is signed in after the end was sent but before the question is due. The question
    // must go to the patient of this visit, so a different `sub` gets none.
    fillStorage({ sub });
    await wait(5000);
    expect(world.did).toContain('go home');
    expect(world.askForFeedback).toHaveBeenCalledTimes(times);
  });

  it('keeps the patient signed in each minute, until it is over', async () => {
    const pausesIn = async (minutes: number) => {
      // Clears the count first, so each call measures its own span: 90 minutes give 90 pauses, and
      // the two minutes after the end give none.
      world.idle.pause.mockClear();
      await wait(minutes * 60_000);
      return world.idle.pause.mock.calls.length;
    };
    expect(await pausesIn(90)).toBe(90);
    world.send(TH.FORCED_LEAVE_MEETING());
    expect(await pausesIn(2)).toBe(0);
  });

  it('is no longer shown as running when it is over, though its last word hasn’t been read', async () => {
    const disable = vi.spyOn(TestBed.inject(BackgroundModeService), 'disable');
    // A notice that nobody closes. The background mode has to be switched off without waiting for
    // it.
    world.overlays.presentNotice = () => new Promise(() => undefined);
    await world.hear('TelehealthSessionEnded');
    expect(disable).toHaveBeenCalledOnce();
  });

  it('takes its question back when it ends, also one that isn’t open yet', async () => {
    let question: AbortSignal | undefined;
    // Keeps the signal and never answers, as if the patient had left the dialog open. The end of
    // the visit must abort it, or the question would outlast the visit.
    world.overlays.askAlert = (_, signal) => {
      question = signal;
      return new Promise(() => undefined);
    };
    await world.tap('LEAVE');
    expect(question?.aborted).toBe(false);
    await world.hear('TelehealthSessionEnded');
    expect(question?.aborted).toBe(true);
  });

  // The patient was let in but no provider is among the participants. The hint on the buttons
  // comes first and gives way within three seconds.
  it('asks to wait when the provider has dropped out before the patient was let in', async () => {
    expect(world.screen).toContain('TURN_ON_BOTH');
    await wait(3000);
    expect(world.screen).toContain('PROVIDER_AWAY');
  });

  const question = 'telehealth.ARE_YOU_SURE_LEAVE';
  // `navigateByUrl` resolves to false when the navigation is held back. The question is due only
  // while a signed-in patient is in a running visit; in the last two rows the page is left without
  // it.
  it.each<[string, () => unknown, string[], boolean]>([
    ['a patient who stays', () => (world.answer = 'no'), [question], false],
    ['a patient who leaves', () => (world.answer = 'yes'), [question], true],
    ['a patient who has been signed out', () => fillStorage(), [], true],
    ['a patient whose visit is over', () => world.hear('TelehealthSessionEnded'), [], true],
  ])('is left for another page after a question: %s', async (_, prepare, questions, isLeft) => {
    await prepare();
    expect(await TestBed.inject(Router).navigateByUrl('/elsewhere')).toBe(isLeft);
    expect(world.did.filter((step) => step === question)).toEqual(questions);
  });

  it('leaves no drawings for the next one', () => {
    world.send(TH.UPDATE_WHITEBOARD_DATA({ data: [{ id: 'a', action: 1 }] }));
    const { whiteboardData$ } = TestBed.inject(WhiteboardTelehealthService);
    expect(whiteboardData$.value).toHaveLength(1);
    // The service is still the same after the page has closed, so drawings left in it would show
    // up in the next visit.
    world.closePage();
    expect(whiteboardData$.value).toEqual([]);
  });

  // Telling the practice is given up when the signal is weak or no reply comes. Either way the
  // patient must be home within three seconds of leaving.
  it.each<[string, () => void]>([
    [
      'bad',
      () => {
        TestBed.inject(SignalStrengthMonitoringService).signalStrength$.next({ status: 'warning' });
      },
    ],
    ['dead', () => world.sessions.leaveSessionNoError.mockReturnValue(NEVER)],
  ])('doesn’t wait for the practice on a %s connection', async (_, breakConnection) => {
    breakConnection();
    await world.tap('LEAVE');
    await wait(3000);
    expect(world.did).toEqual(['telehealth.ARE_YOU_SURE_LEAVE', 'disconnect', 'go home']);
  });

  it.each<[string, () => void, string[]]>([
    ['the app goes to the background', leaveApp, ['stop the camera', 'mute']],
    [
      'Android asks over the page, which stays visible',
      () => {
        // The pause comes without a hidden page, as when a system dialog lies over the app.
        // Stopping the camera here would interrupt a patient who is still looking at the page.
        world.pause.next();
      },
      [],
    ],
    ['the provider takes the camera', allow({ 'Start Camera': false }), ['stop the camera']],
    ['the provider takes the microphone', allow({ 'Unmute Themselves': false }), ['mute']],
    ['the meeting takes no more cameras', hear('videoSendDidBecomeUnavailable'), ['stop the camera']],
    ['the provider mutes', hear('providerMuteLocalAudio'), ['mute']],
    ['the provider unmutes a patient who can be heard', hear('providerUnmuteLocalAudio'), []],
  ])('switches what runs when %s', (_, act, steps) => {
    world.send(TH.ENABLE_MICROPHONE({ enabled: true }), TH.ENABLE_CAMERA({ enabled: true }));
    // There is no `await` in this test, so the steps have to be taken while the event is being
    // handled. The second call shows that what is already off isn't switched off again.
    act();
    expect(world.did).toEqual(steps);
    act();
    expect(world.did).toEqual(steps);
  });

  it('lets nobody who can’t mute themselves be heard', async () => {
    allow({ 'Unmute Themselves': false })();
    // Lets the page take in the new permission before the button is tapped.
    await wait(0);
    await world.tap('UNMUTE');
    expect(world.did).toEqual([]);
    // The provider may unmute a patient who can't do it themselves. Muting stays possible, so the
    // patient can always withdraw from being heard.
    hear('providerUnmuteLocalAudio')();
    await wait(0);
    await world.tap('MUTE');
    expect(world.did).toEqual(['unmute', 'mute']);
  });

  it('tells a muted patient who comes back how to be heard, but takes no other message away', async () => {
    const comeBack = async (message: string) => {
      leaveApp();
      // Ten seconds outlast the hint shown on joining, so the one found after coming back must be
      // new.
      await wait(10_000);
      world.resume.next();
      showPage(true);
      await wait(0);
      expect(world.screen).toContain(message);
    };
    world.send(TH.NEW_PARTICIPANT({ participant: { attendeeId: 'elena', type: 'Provider' } as TelehealthParticipant }));
    await comeBack('TURN_ON_BOTH');
    hear('audioVideoReconnecting')();
    // While the connection is lost, its message is the one that matters, and coming back must not
    // replace it with the hint.
    await comeBack('RECONNECT_TO_PROVIDER');
    hear('meetingReconnected')();
    world.send(TH.ENABLE_MICROPHONE({ enabled: true }));
    // The camera is still off, yet no hint comes: on return it is meant for patients who can't be
    // heard.
    showPage(true);
    await wait(0);
    expect(world.screen).not.toContain('TURN_ON');
  });

  it('starts nothing that the provider takes while the phone asks for it', async () => {
    const requests: ((isGranted: boolean) => void)[] = [];
    // Collects the resolvers instead of answering, so both permission questions stay open until
    // the provider has taken both rights away.
    const request = () => new Promise<boolean>((resolve) => requests.push(resolve));
    world.permissions.requestMicrophonePermissionIfNeeded = request;
    world.permissions.requestCameraPermissionIfNeeded = request;
    await world.tap('UNMUTE');
    await world.tap('CAMERA');
    allow({ 'Unmute Themselves': false, 'Start Camera': false })();
    for (const answer of requests) answer(true);
    await wait(0);
    // The count of two proves that both questions were really asked; without it, an empty list of
    // steps could also mean that the taps did nothing.
    expect([requests.length, world.did]).toEqual([2, []]);
  });
});
