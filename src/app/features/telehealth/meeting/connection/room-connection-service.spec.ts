/*
 * Runs `RoomConnectionService` against the fake meeting library and checks the store, the recorded
 * calls and the meeting events. A spec joins, which leaves the connection waiting for the library,
 * and then plays the library by calling the observer, presence and topic callbacks that the app
 * has subscribed. Time is faked there: advancing by 0 lets pending promises run, and larger steps
 * pass the limits for lost connections and attendees. The two specs at the end leave the app out
 * and run methods of the real `DefaultAudioVideoController`.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import {
  type DataMessage,
  DefaultAudioVideoController,
  MeetingSessionStatus,
  MeetingSessionStatusCode,
  VideoTileState,
} from 'amazon-chime-sdk-js';
import type { JoinSessionResponse } from '../../../../api/telehealth/join';
import { meetingEventSubject } from '../../visits/meeting-events';
import { TelehealthActions as TH } from '../../visits/telehealth-actions';
import type { TelehealthState } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { ConsentChannel } from '../consent/consent-channel';
import { AudioVideoController } from '../devices/audio-video-controller';
import { TelehealthEventLog } from '../event-log/telehealth-event-log';
import { FakeMeeting } from './fake-meeting.testing';
import { RoomConnectionService } from './room-connection-service';

/**
 * The expected names come from here: 'Patient|1001|' matches `patientRid` 1001 and is listed as
 * 'Maya', and a provider is listed as 'Dr. Ruiz'.
 */
const visit = {
  sessionId: 's1',
  startTime: '',
  providerName: 'Dr. Ruiz',
  telehealthPatients: [{ patientRid: 1001, preferredName: 'Maya' }],
  room: {
    meeting: { meetingId: 'm', externalMeetingId: 'm', mediaRegion: '', mediaPlacement: {} },
    attendee: { attendeeId: 'me', externalUserId: 'Patient|1001|', joinToken: 't' },
  },
} as unknown as JoinSessionResponse;

const stopped = (code: MeetingSessionStatusCode) => new MeetingSessionStatus(code);

describe('the connection to a meeting', () => {
  let meeting: FakeMeeting;
  let service: RoomConnectionService;
  let state: () => TelehealthState;

  beforeEach(() => {
    // Comes before the services are built, so that the timers they start are fake as well.
    vi.useFakeTimers();
    meeting = new FakeMeeting();
    TestBed.configureTestingModule({ providers: [...meeting.providers, provideTranslateService()] });
    // Needs the configured TestBed, and puts the fake device controller in place before a spec
    // connects.
    meeting.prepare();
    service = TestBed.inject(RoomConnectionService);
    state = TestBed.inject(TelehealthStore).selectSignal(TelehealthSelectors.state);
  });

  afterEach(async () => {
    // Not awaited at once: leaving may wait for a fake timer, which only the next line moves on.
    const leaving = service.disconnect();
    await vi.runAllTimersAsync();
    await leaving;
    vi.useRealTimers();
    // The subject belongs to its module and not to the TestBed, so the last event has to be
    // cleared by hand.
    meetingEventSubject.next(null);
  });

  /** Joins up to the point where the meeting library waits for an answer. */
  async function join(outsideWaitingRoom = true) {
    // An object, so the caller sees `text` change after `join` has returned: from 'connecting' to
    // 'connected' or to the error's text.
    const outcome = { text: 'connecting' };
    // Not awaited, because it settles only after the spec has answered for the library; waiting
    // here would block the spec.
    service.connectToRoom(visit, outsideWaitingRoom).then(
      () => (outcome.text = 'connected'),
      (error: unknown) => (outcome.text = String(error)),
    );
    await vi.advanceTimersByTimeAsync(0);
    return outcome;
  }

  // Left out, the argument is undefined, and `join` takes its default of true.
  async function enter(outsideWaitingRoom?: boolean) {
    await join(outsideWaitingRoom);
    meeting.observer.audioVideoDidStart?.();
    await vi.advanceTimersByTimeAsync(0);
  }

  const names = () => state().participants.data.map(({ name }) => name);

  it('is there when sound and picture are, not when it was asked for', async () => {
    const outcome = await join();
    // The library has been told to start but hasn't answered, so the promise must still be open.
    expect(meeting.calls).toContain('start');
    expect(outcome.text).toBe('connecting');
    meeting.observer.audioVideoDidStart?.();
    await vi.advanceTimersByTimeAsync(0);
    expect(outcome.text).toBe('connected');
    expect([state().menu.sessionReady, names()]).toEqual([true, ['Maya']]);
  });

  it('fails when the meeting stops first', async () => {
    const outcome = await join();
    // Stops before `audioVideoDidStart` was ever called, so the waiting promise has to reject.
    meeting.observer.audioVideoDidStop?.(stopped(MeetingSessionStatusCode.TaskFailed));
    await vi.advanceTimersByTimeAsync(0);
    expect(outcome.text).toContain('The meeting stopped');
  });

  it('is not made for a patient who leaves while the system asks for the microphone', async () => {
    let allow: (value?: unknown) => void = () => undefined;
    // Holds the microphone open request: `allow` becomes its resolver once `open` is called.
    meeting.open = () => new Promise((resolve) => (allow = resolve));
    const outcome = await join();
    // Leaving begins while the microphone is pending, and only then is it allowed. The connection
    // has to notice this after its wait and not go on to `start`.
    const leaving = service.disconnect();
    allow();
    await leaving;
    await vi.advanceTimersByTimeAsync(0);
    expect(outcome.text).toContain('The patient has left');
    expect(meeting.calls).not.toContain('start');
    // Stems from a call on the fake device controller, as the fake session's own `destroy` isn't
    // recorded.
    expect(meeting.calls).toContain('destroy');
  });

  it('lists nobody from before the app was closed', async () => {
    const participant = {
      name: 'gone',
      externalId: '7',
      type: 'Guest',
      isConnected: true,
      isLocal: false,
      isMuted: false,
    };
    const store = TestBed.inject(TelehealthStore);
    // Puts somebody in the store before connecting; joining has to clear the list and not add to
    // it.
    store.dispatch(TH.NEW_PARTICIPANT({ participant: { ...participant, attendeeId: 'gone' } }));
    await enter();
    expect(names()).toEqual(['Maya']);
  });

  it('keeps the sound of the meeting from the waiting room', async () => {
    await enter(false);
    // Compares whole entries. An element isn't a string, so a call would be recorded as just this
    // name.
    expect(meeting.calls).not.toContain('bindAudioElement');
  });

  it('takes a microphone that was opened while it connected, and leaves any other alone', async () => {
    const microphones = () => meeting.calls.filter((call) => /^(start|stop)AudioInput/.test(call));
    const controller = TestBed.inject(AudioVideoController);
    await join();
    // Runs a first connection and a reconnection, with the microphone chosen only after each has
    // started.
    for (const isReconnecting of [false, true]) {
      meeting.observer.audioVideoDidStartConnecting?.(isReconnecting);
      meeting.observer.audioVideoDidStart?.();
      await vi.advanceTimersByTimeAsync(0);
      await controller.chooseAudioInputDevice();
    }
    // One start comes from joining and one from `chooseAudioInputDevice` in each round, so
    // `audioVideoDidStart` adds none.
    expect(microphones()).toEqual(Array(3).fill('startAudioInput phone'));
    // Drops the three entries from above, so the next check sees the last round alone.
    meeting.calls.length = 0;
    meeting.observer.audioVideoDidStartConnecting?.(true);
    // Now the microphone is opened between connecting and started. The meeting must take it anew,
    // which shows as a stop and a second start.
    await controller.chooseAudioInputDevice();
    meeting.observer.audioVideoDidStart?.();
    await vi.advanceTimersByTimeAsync(0);
    expect(microphones()).toEqual(['startAudioInput phone', 'stopAudioInput', 'startAudioInput phone']);
  });

  it('tells the practice’s log of each picture that comes or is paused', async () => {
    await enter();
    // Spies only after entering, so events from joining aren't counted.
    const record = vi.spyOn(TestBed.inject(TelehealthEventLog), 'record');
    const picture = { tileId: 1, boundAttendeeId: 'doc', active: true };
    for (const paused of [false, true])
      meeting.observer.videoTileDidUpdate?.(Object.assign(new VideoTileState(), { ...picture, paused }));
    const event = ['AudioVideoObserver', 'videoTileDidUpdate'];
    // Compares complete arguments: the log gets these four fields and not the whole tile state.
    expect(record.mock.calls).toEqual([
      [...event, { ...picture, paused: false }],
      [...event, { ...picture, paused: true }],
    ]);
  });

  it('outlives a message that nobody can read, and hears none of its own again', async () => {
    await enter();
    const chat = meeting.topics.get('chatDataTopic');
    // Parsing throws inside the topic's handler. Without a `timestampMs` the comparison with the
    // mark is false, so the message does get that far.
    const message = { text: '{}', throttled: false, json: () => JSON.parse('no json') as unknown };
    expect(() => chat?.(message as unknown as DataMessage)).not.toThrow();
    const read = vi.fn();
    // A throttled message is the sender's own, and must be dropped before its content is read.
    chat?.({ throttled: true, json: read } as unknown as DataMessage);
    expect(read).not.toHaveBeenCalled();
  });

  describe('that is lost', () => {
    // Returns an array that goes on filling, so a spec can look at it again after moving the time.
    const timeouts = () => {
      const heard: string[] = [];
      meetingEventSubject.subscribe((event) => event?.eventName === 'reconnectTimeout' && heard.push(event.eventName));
      return heard;
    };

    it('for half a minute is given up, counted from the last try', async () => {
      await enter();
      const heard = timeouts();
      meeting.observer.audioVideoDidStartConnecting?.(true);
      await vi.advanceTimersByTimeAsync(20_000);
      // The second try after 20 seconds starts the count again, so nothing may be heard 29,999 ms
      // later, which is 49,999 ms after the first.
      meeting.observer.audioVideoDidStartConnecting?.(true);
      await vi.advanceTimersByTimeAsync(29_999);
      expect(heard).toEqual([]);
      await vi.advanceTimersByTimeAsync(60_000);
      // Exactly one entry: the first try's count must not fire on its own, nor the event repeat in
      // the minute that passes.
      expect(heard).toEqual(['reconnectTimeout']);
    });

    it('keeps the last picture until the next one comes, or until its sender has gone', async () => {
      await enter();
      const show = (tileId: number) => {
        const tile = { tileId, boundAttendeeId: 'doc', boundExternalUserId: 'Provider|7|' };
        meeting.observer.videoTileDidUpdate?.(Object.assign(new VideoTileState(), tile));
      };
      const tiles = () => state().videoTileStates.data.map(({ tileId }) => tileId);
      show(1);
      meeting.observer.audioVideoDidStartConnecting?.(true);
      // The library removes the tile during the loss, but the store has to keep it, so the last
      // picture stays.
      meeting.observer.videoTileWasRemoved?.(1);
      expect(tiles()).toEqual([1]);
      meeting.observer.audioVideoDidStart?.();
      // A new tile from the same attendee replaces the kept one, so 1 is gone and only 2 is left.
      show(2);
      expect(tiles()).toEqual([2]);
      // No source is left, so 'doc' sends no picture any more and the tile goes.
      meeting.observer.remoteVideoSourcesDidChange?.([]);
      expect(tiles()).toEqual([]);
    });

    it('says when answers are heard again', async () => {
      await enter();
      const isHeard = vi.fn();
      meeting.observer.audioVideoDidStartConnecting?.(true);
      // Subscribes during the loss, so a call before the connection is back would be wrong.
      TestBed.inject(ConsentChannel).isOpen$.subscribe(isHeard);
      expect(isHeard).not.toHaveBeenCalled();
      meeting.observer.audioVideoDidStart?.();
      expect(isHeard).toHaveBeenCalledOnce();
    });

    it('doesn’t matter to a patient who has left, nor to their next visit', async () => {
      await enter();
      const heard = timeouts();
      meeting.observer.audioVideoDidStartConnecting?.(true);
      await service.disconnect();
      // Twice the limit of half a minute: a count that outlived `disconnect` would have fired by
      // now.
      await vi.advanceTimersByTimeAsync(60_000);
      expect(heard).toEqual([]);
    });

    it('brings nothing a second time when it is back', async () => {
      await enter();
      // Uses the time as the id too, so the chat list shows directly which messages passed.
      const say = (timestampMs: number) => {
        const json = () => ({ id: timestampMs, receiver: { attendeeId: 'me' } });
        meeting.topics.get('chatDataTopic')?.({ timestampMs, json } as unknown as DataMessage);
      };
      const heard = () => state().chatMessages.data.map(({ id }) => id);
      // Two messages may be sent in the same millisecond. While the connection holds, both are
      // kept.
      [1, 2, 2].forEach(say);
      expect(heard()).toEqual([1, 2, 2]);
      // Sets the mark to 2, the time of the newest message so far.
      meeting.observer.audioVideoDidStartConnecting?.(true);
      // The repeats of 1, 2 and 2 are at or below the mark and are dropped; 3 is new.
      [1, 2, 2, 3].forEach(say);
      meeting.observer.audioVideoDidStart?.();
      say(4);
      expect(heard()).toEqual([1, 2, 2, 3, 4]);

      // A patient who comes back gets the old messages again.
      await service.disconnect();
      // Clears the first visit's chat, so the last check lists only what arrives afterwards.
      TestBed.inject(TelehealthStore).dispatch(TH.LEAVE_MEETING());
      meeting.prepare();
      await enter();
      // The new session's marks are back at 0, so both pass although they were heard in the visit
      // before.
      [3, 4].forEach(say);
      expect(heard()).toEqual([3, 4]);
    });

    it('for less goes on', async () => {
      await enter();
      const heard = timeouts();
      meeting.observer.audioVideoDidStartConnecting?.(true);
      // One second short of the limit. The start that follows must cancel the count, which the
      // further minute proves.
      await vi.advanceTimersByTimeAsync(29_000);
      meeting.observer.audioVideoDidStart?.();
      await vi.advanceTimersByTimeAsync(60_000);
      expect(heard).toEqual([]);
    });
  });

  // The patient's own leaving gives 'init' again, an end of the meeting or a join from another
  // device 'forced-ended', a removal 'kicked', and a failed connection 'ended'. The library's code
  // is kept beside it in `chimeStatus`.
  it.each([
    [MeetingSessionStatusCode.Left, 'init'],
    [MeetingSessionStatusCode.MeetingEnded, 'forced-ended'],
    [MeetingSessionStatusCode.AudioJoinedFromAnotherDevice, 'forced-ended'],
    [MeetingSessionStatusCode.AudioAttendeeRemoved, 'kicked'],
    [MeetingSessionStatusCode.ConnectionHealthReconnect, 'ended'],
  ])('that stops with %s leaves the visit %s', async (code, status) => {
    await enter();
    meeting.observer.audioVideoDidStop?.(stopped(code));
    expect(state().activeSession).toMatchObject({ status, chimeStatus: code });
  });

  it('ends no other visit when the provider hangs up in the same moment as the patient', async () => {
    await enter();
    await service.disconnect();
    // The observer stays registered after leaving, so this late report still arrives. It must not
    // turn 'init' into 'forced-ended'.
    meeting.observer.audioVideoDidStop?.(stopped(MeetingSessionStatusCode.MeetingEnded));
    expect(state().activeSession.status).toBe('init');
  });

  it('stops looking for speakers when the patient leaves', async () => {
    await enter();
    expect(meeting.speakerSearches.size).toBe(1);
    await service.disconnect();
    // Falls to 0 only if the very function that was subscribed is passed again; another one would
    // leave the search running.
    expect(meeting.speakerSearches.size).toBe(0);
  });

  describe('knows who is there:', () => {
    // Attendee id first, then the external id. The middle part of the external id tells persons
    // apart, while the attendee id differs for each join.
    const provider = ['doc', 'Provider|7|'] as const;
    const guest = ['ann', 'Guest|g|Ann'] as const;
    const come = async ([id, who]: readonly [string, string]) => {
      meeting.presence(id, true, who);
      await vi.advanceTimersByTimeAsync(0);
    };
    // `isDropped` tells a lost connection from a deliberate leaving. The specs expect a wait after
    // the first and none after the second.
    const go = async ([id, who]: readonly [string, string], isDropped = false) => {
      meeting.presence(id, false, who, isDropped);
      await vi.advanceTimersByTimeAsync(0);
    };

    it('everybody once, no recorder, no shared screen', async () => {
      await enter();
      // The guest is reported twice but listed once. The recorder is left out, and the '#content'
      // attendee counts as a shared screen and not as a person.
      for (const one of [
        provider,
        guest,
        guest,
        ['rec', 'aws:MediaPipeline-1'],
        ['doc#content', 'Provider|7|'],
      ] as const)
        await come(one);
      expect(names()).toEqual(['Maya', 'Dr. Ruiz', 'Ann']);
      expect(state().sharingAttribute).toMatchObject({ isActive: true, attendeeId: 'doc#content' });
      // Ends the sharing, while the three participants stay, 'doc' among them.
      await go(['doc#content', 'Provider|7|']);
      expect([names().length, state().sharingAttribute.isActive]).toEqual([3, false]);
    });

    it('nobody who has left, though their picture still arrives, until they come back', async () => {
      await enter();
      await come(guest);
      await go(guest);
      const [boundAttendeeId, boundExternalUserId] = guest;
      const tile = { tileId: 3, boundAttendeeId, boundExternalUserId };
      // A late tile names the guest who has left. It must not bring them back into the list; only
      // a new presence report does.
      meeting.observer.videoTileDidUpdate?.(Object.assign(new VideoTileState(), tile));
      expect(names()).toEqual(['Maya']);
      await come(guest);
      expect(names()).toEqual(['Maya', 'Ann']);
    });

    it('somebody who drops out is missed after 35 seconds, somebody who comes back is not', async () => {
      await enter();
      await come(guest);
      await go(guest, true);
      // Somebody who dropped out stays listed and is only marked while the app waits for them.
      expect(state().participants.data[1]?.isReconnecting).toBe(true);
      // One second short of the 35. Coming back must cancel the wait, so the minute that follows
      // removes nobody.
      await vi.advanceTimersByTimeAsync(34_000);
      await come(guest);
      await vi.advanceTimersByTimeAsync(60_000);
      expect(state().participants.data[1]).toMatchObject({ name: 'Ann', isReconnecting: false });
      await go(guest, true);
      // The second drop gets its own full wait and ends exactly at 35 seconds.
      await vi.advanceTimersByTimeAsync(35_000);
      expect(names()).toEqual(['Maya']);
    });

    it('shows the screen that is still shared, and waits for none that is gone', async () => {
      const theirs = ['doc#content', 'Provider|7|'] as const;
      const anns = ['ann#content', 'Guest|g|Ann'] as const;
      const shown = () => (state().sharingAttribute.isActive ? state().sharingAttribute.attendeeId : 'nothing');
      await enter();
      // The positions serve as tile ids: 0 for the provider's screen and 1 for Ann's, which comes
      // last.
      for (const [at, screen] of [theirs, anns].entries()) {
        const tile = { tileId: at, boundAttendeeId: screen[0], boundExternalUserId: screen[1], isContent: true };
        await come(screen);
        meeting.observer.videoTileDidUpdate?.(Object.assign(new VideoTileState(), tile));
      }
      await go(theirs);
      // The provider's app also says that it has stopped sharing.
      const json = () => ({ isActive: false, isActiveShareScreen: false });
      const message = { json, senderAttendeeId: 'doc', senderExternalUserId: 'Provider|7|' };
      meeting.topics.get('isActiveWhiteboardTopic')?.(message as unknown as DataMessage);
      // Ann's screen stays: the provider's own has gone, and the message that sharing has stopped
      // comes from 'doc' and not from her.
      expect(shown()).toBe('ann#content');
      meeting.observer.videoTileWasRemoved?.(0);
      // A dropped screen disappears at once, without the 35 seconds that a person gets.
      await go(anns, true);
      expect(shown()).toBe('nothing');
      await come(anns);
      // Her tile 1 was never removed, only tile 0, so the screen can be shown again once its
      // attendee is back.
      expect(shown()).toBe('ann#content');
    });

    it.each([
      ['ends', true, 'forced-ended'],
      ['goes on for a patient who came through the waiting room', false, 'init'],
    ])('without the provider the visit %s', async (_, outsideWaitingRoom, status) => {
      // Both cases play the same events; only this argument differs, and it decides whether the
      // provider's leaving ends the visit.
      await enter(outsideWaitingRoom);
      await come(provider);
      await go(provider);
      expect(state().activeSession.status).toBe(status);
      expect(names()).not.toContain('Dr. Ruiz');
    });

    it.each([
      ['another one is there', ['sup', 'Provider|8|'], false],
      ['another one has just dropped out', ['sup', 'Provider|8|'], true],
      ['the same one is back', ['new', 'Provider|7|'], false],
    ] as const)('the visit goes on when a provider leaves while %s', async (_, other, isDropped) => {
      // In the third case 'new' and 'doc' share the external id 'Provider|7|': one provider who
      // has joined twice.
      await enter();
      await come(provider);
      await come(other);
      if (isDropped) await go(other, true);
      // The other provider still counts, even in the case where they have only dropped out and are
      // being waited for.
      await go(provider);
      expect(state().activeSession.status).toBe('init');
      // Now the last one leaves for good, which ends the visit without any further time passing.
      await go(other);
      expect(state().activeSession.status).toBe('forced-ended');
    });

    it('the visit ends at once when its provider leaves after loading the page again', async () => {
      await enter();
      await come(provider);
      // The old attendee 'doc' is being waited for when the same provider joins again as 'new'.
      await go(provider, true);
      await come(['new', 'Provider|7|']);
      await go(['new', 'Provider|7|']);
      // The wait for 'doc' must not hold the visit open, because 'new' has taken its place. A
      // different provider who had dropped out would.
      expect(state().activeSession.status).toBe('forced-ended');
    });

    it('nobody who dropped out ends the next visit', async () => {
      await enter();
      await come(provider);
      await go(provider, true);
      await service.disconnect();
      // Well past the 35 seconds: a wait that outlived `disconnect` would have ended the visit
      // here.
      await vi.advanceTimersByTimeAsync(60_000);
      expect(state().activeSession.status).toBe('init');
    });
  });
});

it('a picture that starts before a microphone is replaced finds the newest one', async () => {
  const nothing = () => undefined;
  // Resolvers of the track replacements in the order they began, so the spec decides when each one
  // ends.
  const replaced: (() => void)[] = [];
  const meetingSessionContext = {
    activeAudioInput: 'old',
    peer: {},
    transceiverController: {
      replaceAudioTrack: () =>
        new Promise((resolve) => {
          replaced.push(() => {
            resolve(true);
          });
        }),
    },
  };
  // Skips the constructor and supplies only the fields that the method under test uses, so no real
  // session is needed.
  const meeting = Object.create(DefaultAudioVideoController.prototype) as DefaultAudioVideoController;
  Object.assign(meeting, {
    meetingSessionContext,
    connectionHealthData: { reset: nothing, setConnectionStartTime: nothing },
    _logger: { info: nothing },
  });
  const microphones = ['silence', 'new'].map((name) => ({ name, getAudioTracks: () => [name] }));
  // Starts both replacements before either has ended, first 'silence' and then 'new'.
  const replacing = microphones.map((one) => meeting.replaceLocalAudio(one as unknown as MediaStream));
  // The first turn ends nothing and checks the state while both are pending. The spread is read
  // once, here, so both replacements must already have reached `replaceAudioTrack`.
  for (const end of [nothing, ...replaced]) {
    end();
    // A real timer, as the fake ones belong to the block above. It lets the promise work that
    // follows a replacement finish.
    await new Promise((later) => setTimeout(later));
    // 'new' has to be active throughout, even right after the replacement by 'silence' ends.
    expect(meetingSessionContext.activeAudioInput).toMatchObject({ name: 'new' });
  }
  await Promise.all(replacing);
});

// The status code is the same in both cases. Only the error tells them apart: with one the
// connection was cut and may be tried again, with null the join was refused.
it.each([
  ['tries again when the connection is cut while it joins', new Error('closed'), 0],
  ['gives up when it is refused', null, 1],
])('a meeting %s', (_, error, times) => {
  const nothing = () => undefined;
  const disableReconnect = vi.fn();
  const meeting = Object.create(DefaultAudioVideoController.prototype) as DefaultAudioVideoController;
  Object.assign(meeting, {
    meetingSessionContext: { reconnectController: { disableReconnect } },
    // Reports that a reconnection is under way, so the method doesn't go on to end the meeting for
    // want of one.
    reconnect: () => true,
    _logger: { info: nothing, warn: nothing, error: nothing },
  });
  meeting.handleMeetingSessionStatus(new MeetingSessionStatus(MeetingSessionStatusCode.SignalingBadRequest), error);
  // Once reconnecting is disabled the library stops trying, so the count is 0 after a cut and 1
  // after a refusal.
  expect(disableReconnect).toHaveBeenCalledTimes(times);
});
