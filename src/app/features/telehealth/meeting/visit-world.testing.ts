/*
 * Runs the real telehealth routes and store with fakes for the services around them. A spec
 * creates the world, calls `enter` or `join`, acts with `send`, `tap` or `hear`, and then reads
 * `did`, `controls` or `screen`. Many fakes write what they were asked to do into `did`, in order,
 * so one list shows how several services work together. Time passes only through the fake clock,
 * which the spec has to switch on first.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { Platform } from '@ionic/angular/platform';
import type { Action } from '@ngrx/store';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject, defer, NEVER, type Observable, of, Subject } from 'rxjs';
import { vi } from 'vitest';
import { Overlays } from '../../../base/feedback/overlays';
import { appEnvironment, EnvironmentToken } from '../../../core/config/environment';
import { IdleService } from '../../../core/idle/idle-service';
import { AppLogger } from '../../../core/logging/app-logger';
import { AuthService } from '../../../core/session/auth-service';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { JoinTimingService } from '../../appointments/list/join-timing-service';
import { FeedbackService } from '../../feedback/feedback-service';
import { DevicePermissionService } from '../devices/device-permission-service';
import { TelehealthFeatureFlagService } from '../flags/telehealth-feature-flag-service';
import type { HubCallback, HubEvent } from '../realtime/hub-event';
import type { TelehealthHubEvent } from '../realtime/telehealth-hub-event';
import { PatientTelehealthSessionService } from '../visits/patient-telehealth-session-service';
import { StatePersistService } from '../visits/state-persist-service';
import { TelehealthActions } from '../visits/telehealth-actions';
import { TelehealthRealtimeNotificationService } from '../visits/telehealth-realtime-notification-service';
import { TelehealthStore } from '../visits/telehealth-store';
import { MeetingMediaService } from './connection/meeting-media-service';
import { RoomConnectionService } from './connection/room-connection-service';
import { AudioVideoController } from './devices/audio-video-controller';
import { VideoFilterService } from './effects/video-filter-service';
import { TelehealthEventLog } from './event-log/telehealth-event-log';
import { telehealthRoutes } from './telehealth-routes';

/**
 * Its id returns in `room` and in the default address of `enter`. Change the three together.
 */
const session = {
  id: 's1',
  status: 'Started',
  providerName: 'Dr. Elena Ruiz',
  appointmentCheckInInfo: { startUtc: '2026-07-01T10:00:00Z', endUtc: '2026-07-01T10:50:00Z' },
};
const room = { sessionId: 's1', room: { meeting: { meetingId: 'm', externalMeetingId: 's1' } } };

const nothing = () => undefined;
/**
 * Needs fake timers. The async variant also lets promises settle between the timers, which the
 * resolved promises of the fakes rely on.
 */
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/** Everything around a visit in unit specs: the practice, the meeting, the phone and its owner. */
export class VisitWorld {
  /**
   * `join` replaces this array instead of emptying it, so read it from the world each time and do
   * not keep a reference.
   */
  did: string[] = [];
  /** The answer to every question. */
  answer = 'yes';
  /**
   * Read at each question, so a spec can change it in the middle of a visit.
   */
  isProviderThere = true;
  /** The answer about each feature flag. */
  flag$: Observable<boolean> = of(false);
  readonly timeIsOver$ = new Subject<void>();
  readonly pause = new Subject<void>();
  readonly resume = new Subject<void>();
  /**
   * One callback for each hub method: a second subscription to the same method replaces the first.
   */
  private readonly heard = new Map<string, HubCallback>();
  private page: HTMLElement | undefined;
  /** Removes the visit's page, as going home does. */
  closePage: () => void = nothing;

  /**
   * Writes at once and returns a resolved promise, so it can stand in for an asynchronous method.
   * Fakes that return a stream wrap it in `defer`, so that a request is noted when somebody
   * subscribes and not when it is merely created.
   */
  private readonly note = (what: string) => {
    this.did.push(what);
    return Promise.resolve();
  };

  /**
   * The members made with `vi.fn` can be given another answer by a spec, and their calls can be
   * counted.
   */
  readonly sessions = {
    room$: new BehaviorSubject<unknown>(null),
    sessionInfo$: new BehaviorSubject<unknown>(session),
    roomOf: () => this.sessions.room$.value,
    getSessionInfo: vi.fn<() => Observable<unknown>>(() => of(session)),
    isProviderStarted: vi.fn(() => of(this.isProviderThere)),
    isChatEnabled: () => of(false),
    getSessionParticipantSummary: () => of([]),
    sendRequestJoinSession: vi.fn<() => Observable<unknown>>(() => defer(() => this.note('ask to be let in'))),
    joinSession: () => of(room),
    meetingStartedEvent: vi.fn<() => Observable<unknown>>(() => of(null)),
    leaveSessionNoError: vi.fn<() => Observable<unknown>>(() => defer(() => this.note('tell the practice'))),
    navigateAwayTelehealthInAppAndResetState: (isSignedIn: boolean) =>
      this.note(isSignedIn ? 'go home' : 'go to the sign-in page'),
  };
  readonly connection = {
    // Joining from the waiting room is noted as "join unheard" and leaves the audio element
    // unbound. `bindAudioElement` of the controller binds it later and notes "hear the others".
    connectToRoom: (_: unknown, outsideWaitingRoom: boolean) => {
      this.controller.isAudioElementBound = outsideWaitingRoom;
      return this.note(outsideWaitingRoom ? 'join' : 'join unheard');
    },
    disconnect: () => this.note('disconnect'),
    localAttendeeAdded$: NEVER,
  };
  private readonly controller = {
    // Also updates the store, so that the controls on the page follow. The camera's fakes below
    // only write a note.
    muteLocalAudio: () => {
      void this.note('mute');
      this.send(TelehealthActions.ENABLE_MICROPHONE({ enabled: false }));
    },
    unmuteLocalAudio: () => {
      void this.note('unmute');
      this.send(TelehealthActions.ENABLE_MICROPHONE({ enabled: true }));
    },
    startCamera: () => this.note('start the camera'),
    stopCamera: () => this.note('stop the camera'),
    isAudioElementBound: false,
    bindAudioElement: () => {
      this.controller.isAudioElementBound = true;
      return this.note('hear the others');
    },
  };
  readonly overlays = {
    askAlert: (async ({ message }) => {
      // The question is noted before the answer is read, so `did` shows it even when `answer` is
      // undefined.
      await this.note(message);
      return this.answer;
    }) as (options: { message: string }, signal?: AbortSignal) => Promise<string | undefined>,
    // A "Started" session without a chime status and with a late provider becomes "say why:
    // Started late". `filter(Boolean)` drops what is missing, and would drop a chime status of 0
    // as well.
    presentNotice: (_: unknown, why: { sessionStatus: string; chimeStatus?: number; isProviderLate: boolean }) =>
      this.note(
        `say why: ${[why.sessionStatus, why.chimeStatus, why.isProviderLate && 'late'].filter(Boolean).join(' ')}`,
      ),
    closeAllOverlays: nothing,
  };
  /**
   * `NEVER` neither emits nor completes, so whatever waits for the feedback goes on waiting unless
   * a spec returns something else.
   */
  readonly askForFeedback = vi.fn(() => NEVER);
  readonly permissions = {
    requestNotificationPermissionIfNeeded: vi.fn(() => Promise.resolve(true)),
    checkAllPermissions: vi.fn(() => Promise.resolve({ hasMicrophonePermission: true, hasCameraPermission: true })),
    requestMicrophonePermissionIfNeeded: () => Promise.resolve(true),
    requestCameraPermissionIfNeeded: () => Promise.resolve(true),
  };
  readonly statePersist = {
    init: nothing,
    restoreStateDataIfAny: vi.fn(() => Promise.resolve()),
    cleanupStorage: () => of(null),
  };
  readonly idle = { pause: vi.fn(), endPause: () => Promise.resolve(true) };
  readonly hub = {
    reconnected$: new Subject<void>(),
    openConnection: vi.fn(() => Promise.resolve()),
    subscribe: (method: string, callback: HubCallback) => {
      this.heard.set(method, callback);
      return callback;
    },
    // After this `hear` finds no callback for the method and only lets time pass.
    unsubscribe: (method: string) => this.heard.delete(method),
  };

  constructor() {
    fillStorage({ sub: 'maya' });
    // Takes `unknown` on purpose, so that a fake needs only the members in use. The compiler
    // therefore does not notice when a real service changes: adapt the fakes by hand.
    const provide = (token: unknown, useValue: unknown) => ({ provide: token, useValue });
    // Must come before the first injection, since a `TestBed` in use cannot be configured again.
    // Create the world before injecting anything in a spec.
    TestBed.configureTestingModule({
      providers: [
        provideRouter([...telehealthRoutes, { path: 'elsewhere', children: [] }]),
        provideTranslateService(),
        provide(EnvironmentToken, appEnvironment),
        provide(AppLogger, { error: nothing, info: nothing, warn: nothing, log: nothing }),
        provide(Platform, { pause: this.pause, resume: this.resume }),
        provide(Overlays, this.overlays),
        provide(IdleService, this.idle),
        provide(FeedbackService, { checkAndEmitFeedbackDisplay: this.askForFeedback }),
        provide(AuthService, { logOut: () => this.note('sign out') }),
        provide(JoinTimingService, {
          initialize: () => this.flag$,
          getTimerForAutomaticallyEnd: () => this.timeIsOver$,
        }),
        provide(TelehealthFeatureFlagService, {
          // These are functions, so `flag$` is read when a feature asks. Replace it before that
          // moment; one value answers for all the flags.
          hasUseNoiseSuppression: () => this.flag$,
          hasEnableAudioButton: () => this.flag$,
          getAudioButtonHideForDeviceModels: () => of([]),
          hasEnableEchoReduction: () => this.flag$,
          hasEnableRunInBackground: () => this.flag$,
          hasUseVP9: () => this.flag$,
          hasEnableChatButtonRelocation: () => this.flag$,
        }),
        provide(PatientTelehealthSessionService, this.sessions),
        provide(RoomConnectionService, this.connection),
        provide(AudioVideoController, this.controller),
        provide(MeetingMediaService, {
          init: nothing,
          fetchMediaDeviceInfo: () => Promise.resolve(),
          connectRemoteGuestUser: nothing,
          startVideoStream: () => NEVER,
          startVideoInputPreviewStream: () => Promise.resolve(null),
        }),
        provide(VideoFilterService, { initialize: () => new Promise(nothing), isSupportVideoFilter$: NEVER }),
        provide(DevicePermissionService, this.permissions),
        provide(StatePersistService, this.statePersist),
        provide(TelehealthRealtimeNotificationService, this.hub),
        provide(TelehealthEventLog, {
          belongTo: nothing,
          lookUpNearestRegion: nothing,
          sendLogsPeriodically: nothing,
          // Logged operations stand in `did` among the other notes, so a new log entry can change
          // the list that a spec expects.
          record: (_: string, operation: string) => this.note(operation),
        }),
      ],
    });
  }

  /**
   * Dispatches without waiting. `settled` signals and timers follow only after the clock moves on,
   * as `tap` and `hear` make it do.
   */
  send(...actions: Action[]): void {
    for (const action of actions) TestBed.inject(TelehealthStore).dispatch(action);
  }

  async enter(address = '/?sessionId=s1'): Promise<void> {
    const harness = await RouterTestingHarness.create(address);
    this.page = harness.fixture.nativeElement as HTMLElement;
    // Does nothing until a page has been entered. Destroying the fixture also destroys the routed
    // page inside it.
    this.closePage = () => {
      harness.fixture.destroy();
    };
    // Longer than the 200 ms for which `settled` waits, so the page has its first state when this
    // returns.
    await wait(1000);
  }

  /** Joins a meeting in which the provider is, and empties `did`. */
  async join(): Promise<void> {
    // The room has to be there before the page opens, so that the page finds it at its start.
    this.sessions.room$.next(room);
    await this.enter();
    this.send(TelehealthActions.UPDATE_SESSION_READY({ ready: true }));
    await wait(500);
    // Drops the notes about joining, so that a spec sees only what happens afterwards.
    this.did = [];
  }

  async tap(name: string): Promise<void> {
    const buttons = [...(this.page?.querySelectorAll('button') ?? [])];
    // Takes the first button whose text contains the name, so "mute" would also find "Unmute". If
    // none matches, nothing is clicked and no error is thrown.
    buttons.find(({ textContent }) => textContent.includes(name))?.click();
    await wait(1000);
  }

  async hear(method: TelehealthHubEvent, event: HubEvent = {}): Promise<void> {
    // Plays the server's part by calling the page's callback directly. Without a subscription the
    // event is lost silently.
    this.heard.get(method)?.(event);
    await wait(1000);
  }

  /**
   * Empty before `enter` and on a page without a footer, so an expected absence of words also
   * holds when nothing was rendered.
   */
  get controls(): string {
    return this.page?.querySelector('ion-footer')?.textContent ?? '';
  }

  /** The words on the screen, without those of the controls. */
  get screen(): string {
    // Trimmed, unlike `controls`, because templates leave white space around the words.
    return this.page?.querySelector('ion-content')?.textContent.trim() ?? '';
  }
}
