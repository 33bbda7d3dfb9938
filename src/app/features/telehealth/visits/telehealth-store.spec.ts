/*
 * Runs the store with its reducer, and in the second half the persistence as well, and compares
 * the resulting state or the saved entry. The first group sends a full visit and checks what is
 * left after it ends, and that lists hold nobody twice. The second group imitates a restart by
 * building a new set of services while the browser storage stays as it was. Since storage outlives
 * the services, it is cleared around each of those tests.
 */
import { TestBed } from '@angular/core/testing';
import type { Action } from '@ngrx/store';
import { firstValueFrom, of } from 'rxjs';
import { minutesToMs } from '../../../base/helpers/date-helpers';
import { AuthService } from '../../../core/session/auth-service';
import { SavedVisit } from '../../../core/session/saved-visit';
import { StatePersistService } from './state-persist-service';
import { TelehealthActions as TH } from './telehealth-actions';
import {
  initialTelehealthState,
  type TelehealthParticipant,
  type TelehealthState,
  type VideoTileState,
} from './telehealth-state';
import { TelehealthSelectors, TelehealthStore } from './telehealth-store';

/**
 * `more` is spread last, so it can override any default: `person('a', { name: 'a again' })` is the
 * same attendee under another name.
 */
const person = (attendeeId: string, more: Partial<TelehealthParticipant> = {}): TelehealthParticipant => ({
  attendeeId,
  name: attendeeId,
  externalId: '7',
  type: 'Provider',
  isConnected: true,
  isLocal: false,
  isMuted: false,
  ...more,
});
const tile = (tileId: number, boundAttendeeId: string): VideoTileState => ({
  tileId,
  boundAttendeeId,
  boundExternalUserId: '',
  active: true,
  paused: false,
});
const device = { deviceId: 'default', label: 'Front camera', kind: 'videoinput' } as MediaDeviceInfo;

/**
 * `now` reads the store at each call, so it shows the state after the latest dispatch. A result
 * kept in a variable stays as it was, because the reducer makes new objects.
 */
const openStore = () => {
  const store = TestBed.inject(TelehealthStore);
  return {
    store,
    now: () => store.selectSignal(TelehealthSelectors.state)(),
    send: (...actions: Action[]) => {
      for (const action of actions) store.dispatch(action);
    },
  };
};

/** Actions that change all parts of a visit. */
const visit = [
  TH.PREPARE_MEETING({ sessionId: 's1', providerName: 'Dr. Lee' }),
  TH.START_MEETING({ startTime: '2026-07-01T10:00:00Z' }),
  TH.NEW_PARTICIPANT({ participant: person('a') }),
  TH.ADD_VIDEO_STATE(tile(1, 'a')),
  TH.ACTIVE_SPEAKERS_CHANGED({ attendeeIds: ['a'] }),
  TH.CONNECT_MEDIA_DEVICES({ audio: [], video: [device] }),
  TH.SELECT_VIDEO_DEVICE({ device }),
  TH.ENABLE_MICROPHONE({ enabled: true }),
  TH.ENABLE_CAMERA({ enabled: true }),
  TH.UPDATE_LAYOUT_MODE({ layoutMode: 'gallery' }),
  TH.SPOTLIGHT_MODIFIED({ attendeeId: 'a', isSpotlight: true }),
  TH.UPDATE_REMOTE_PREFERENCES({ preferences: { Chat: false } }),
  TH.START_SHARING({ width: 800, height: 600 }),
  TH.NEW_CHAT_MESSAGE({
    message: { id: 'm1', content: 'Hello', sender: person('a'), receiver: { attendeeId: 'b', name: 'Maya' } },
  }),
];

describe('the state of a visit', () => {
  it.each([
    [TH.LEAVE_MEETING(), { status: 'ended' }],
    [TH.KICKED_BY_HOST(), { status: 'kicked' }],
    [TH.MEETING_TIME_OUT(), { status: 'timeout' }],
    [TH.FORCED_LEAVE_MEETING(), { status: 'forced-ended' }],
    [TH.FORCED_LEAVE_MEETING({ chimeStatusCode: 5 }), { status: 'forced-ended', chimeStatus: 5 }],
    [TH.INIT_MEETING(), { status: 'init' }],
  ])('keeps nothing of the visit after $type', (end, session) => {
    const { now, send } = openStore();
    send(...visit, end);
    // The whole state is compared, so anything left over from `visit` fails the test. An action
    // that fills a further part of the state belongs in `visit`, or its cleanup goes unchecked.
    expect(now()).toEqual({ ...initialTelehealthState, activeSession: { sessionId: '', ...session } });
  });

  it('has everybody once', () => {
    const { now, send } = openStore();
    const names = () => now().participants.data.map(({ name }) => name);
    send(...['a', 'b', 'c'].map((id) => TH.NEW_PARTICIPANT({ participant: person(id) })));
    send(TH.NEW_PARTICIPANT({ participant: person('a', { name: 'a again' }) }));
    // The second 'a' replaces the first and moves to the end.
    expect(names()).toEqual(['b', 'c', 'a again']);
    send(TH.UPDATE_PARTICIPANT({ participant: person('b', { name: 'b changed' }) }));
    // An update for somebody who isn't in the list must not add them.
    send(TH.UPDATE_PARTICIPANT({ participant: person('stranger') }));
    expect(names()).toEqual(['b changed', 'c', 'a again']);
    send(TH.REMOVE_PATICIPANT({ attendeeId: 'c' }));
    expect(names()).toEqual(['b changed', 'a again']);

    send(TH.ADD_VIDEO_STATE(tile(1, 'a')), TH.ADD_VIDEO_STATE(tile(2, 'b')), TH.ADD_VIDEO_STATE(tile(3, 'a')));
    // Tile 3 belongs to 'a' as well, so it has pushed out tile 1.
    expect(now().videoTileStates.data).toEqual([tile(2, 'b'), tile(3, 'a')]);
  });
});

describe('a saved visit', () => {
  const refresh = vi.fn(() => of(true));
  const savedText = () => sessionStorage.getItem('tarnel/tarnel_db/current-user_telehealth-session');

  const saving = () =>
    vi.waitFor(() => {
      expect(savedText()).not.toBeNull();
    });

  // A second call within a test is a cold start: the old services are gone and the store begins
  // with the initial state, so whatever comes back must come from storage.
  const startApp = () => {
    TestBed.resetTestingModule();
    TestBed.configureTestingModule({ providers: [{ provide: AuthService, useValue: { refresh } }] });
    return { ...openStore(), persistence: TestBed.inject(StatePersistService) };
  };

  beforeEach(() => {
    sessionStorage.clear();
    localStorage.clear();
    refresh.mockClear();
  });
  afterEach(() => {
    // Resetting comes before clearing, so that anything written during the reset is wiped too.
    TestBed.inject(StatePersistService).reset();
    sessionStorage.clear();
    localStorage.clear();
  });

  it('comes back after a cold start, unseen and unheard, without what the provider may have changed since', async () => {
    const before = startApp();
    before.send(...visit);
    // The visit was sent before this call, so `init` has to save a state that is already there,
    // not just later changes.
    before.persistence.init();
    const left = before.now();

    const after = startApp();
    // The new store still has the status 'init' here. That status has `savedVisit: 'kept'`; with
    // 'removed' the entry could be lost before it is restored.
    after.persistence.init();
    await after.persistence.restoreStateDataIfAny();
    expect(await after.persistence.shouldResume()).toBe(true);
    // `visit` switched the microphone and camera on, so `left` has `muted: false` and `camera:
    // true`, and both must have flipped.
    expect(after.now()).toEqual({
      ...left,
      activeSession: { ...left.activeSession, status: 'resuming' },
      menu: { ...left.menu, muted: true, camera: false },
      sharingAttribute: initialTelehealthState.sharingAttribute,
      spotlight: initialTelehealthState.spotlight,
      remotePreferences: initialTelehealthState.remotePreferences,
    });
    expect(refresh).toHaveBeenCalledOnce();
    expect(savedText()).not.toBeNull(); // the visit page removes the saved visit after asking the server
  });

  it('tells a patient who is in it from one who still waits for the provider', async () => {
    const { persistence, send } = startApp();
    persistence.init();
    send(...visit);
    await saving();
    const isRunning = () => (JSON.parse(savedText() ?? '') as TelehealthState).waitRoom.providerStarted;
    expect(isRunning()).toBe(false);
    send(TH.PROVIDER_STARTED_SESSION({ providerStarted: true }));
    // An entry already exists, so `saving` would return at once. The wait has to be for the new
    // content.
    await vi.waitFor(() => {
      expect(isRunning()).toBe(true);
    });
  });

  it.each([
    TH.LEAVE_MEETING(),
    TH.FORCED_LEAVE_MEETING(),
    TH.KICKED_BY_HOST(),
    TH.MEETING_TIME_OUT(),
    TH.ADMITTED_OR_DENIED({ admitted: false }),
  ])('is gone after $type, even when it was just being written', async (end) => {
    const { persistence, send } = startApp();
    persistence.init();
    // Everything is sent in one go, so a write set off by the visit may still be under way when
    // the end arrives. A denial is the one case here that leaves the session in the state, with
    // just its status changed.
    send(...visit, end);
    // Waiting for null could succeed before a late write lands, so the test gives such a write
    // time to show up first.
    await new Promise((later) => setTimeout(later, 20));
    expect(savedText()).toBeNull();
  });

  it('counts as long as the patient is in it, and three hours more', async () => {
    // Comes before `startApp`, so that timers started by the persistence are fake as well.
    vi.useFakeTimers();
    const { persistence, send } = startApp();
    persistence.init();
    send(...visit);
    const saved = () => TestBed.inject(SavedVisit).read();
    // 300 minutes is well past the three hours, so the entry survives only if its time is extended
    // during the visit.
    await vi.advanceTimersByTimeAsync(minutesToMs(5 * 60));
    expect(saved()).not.toBeNull();
    persistence.reset();
    // 181 minutes, one more than the three hours allowed once nothing extends them.
    await vi.advanceTimersByTimeAsync(minutesToMs(3 * 60 + 1));
    expect(saved()).toBeNull();
    vi.useRealTimers();
  });

  it('comes back with what an earlier version of the app has left out', async () => {
    const { now, persistence } = startApp();
    // Only the session is stored. The reducer spreads `saved.menu`, and spreading undefined gives
    // no fields, so the missing parts must be filled in before the visit is resumed or
    // `layoutMode` and others would be absent.
    TestBed.inject(SavedVisit).store({ activeSession: { sessionId: 's1', status: 'started' } });
    await persistence.restoreStateDataIfAny();
    const activeSession = { sessionId: 's1', status: 'resuming' };
    expect(now()).toMatchObject({ ...initialTelehealthState, activeSession });
  });

  it('costs a guest no token', async () => {
    const { persistence, send } = startApp();
    persistence.init();
    // `guestId` makes this a guest's visit. START_MEETING is needed because 'standby' doesn't
    // write the visit, while 'started' does.
    send(TH.PREPARE_MEETING({ sessionId: 's1', guestId: 'g1' }), TH.START_MEETING({}));
    await saving();
    const after = startApp();
    await after.persistence.restoreStateDataIfAny();
    expect(await firstValueFrom(after.store.select(TelehealthSelectors.status))).toBe('resuming');
    expect(refresh).not.toHaveBeenCalled();
  });
});
