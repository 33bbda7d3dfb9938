import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import type { DataMessage, VolumeIndicatorCallback } from 'amazon-chime-sdk-js';
import { Subject } from 'rxjs';
import { emptyGuid } from '../../../../base/helpers/guid';
import { AppLogger } from '../../../../core/logging/app-logger';
import { BackgroundModeService } from '../../devices/background-mode-service';
import type { DataMessageTopic } from '../../visits/data-message-topic';
import { clearMeetingEvents, meetingEventSubject } from '../../visits/meeting-events';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { DataTopicHandler } from '../connection/data-topic-handler';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { AudioVideoController } from '../devices/audio-video-controller';
import { AttendeeService } from './attendee-service';

const session = {
  providerName: 'Dr. Elena Ruiz',
  telehealthPatients: [
    { patientRid: 1001, name: { preferredName: 'Maya' } },
    { patientRid: 1002, name: { preferredName: 'Sam' } },
  ],
};

function openVisit() {
  const sendDataMessage = vi.fn();
  const realtimeSubscribeToVolumeIndicator = vi.fn<(id: string, callback: VolumeIndicatorCallback) => void>();
  const showOnly = vi.fn();
  const phone = { pause: new Subject<void>(), resume: new Subject<void>() };
  TestBed.configureTestingModule({
    providers: [
      {
        provide: AudioVideoController,
        useValue: { sendDataMessage, audioVideo: { realtimeSubscribeToVolumeIndicator } },
      },
      { provide: MeetingMediaService, useValue: { videoPreferenceManager: { showOnly } } },
      { provide: AppLogger, useValue: { warn: vi.fn() } },
      { provide: Platform, useValue: phone },
    ],
  });
  const store = TestBed.inject(TelehealthStore);
  const attendees = TestBed.inject(AttendeeService);
  store.dispatch(TelehealthActions.MY_SESSION_MODIFIED({ attendeeId: 'maya' }));
  attendees.addAttendee('maya', 'Patient|1001|', session, true);
  attendees.patchParticipant('maya', { isPortrait: true });
  attendees.addAttendee('provider', 'Provider|7|', session);
  return {
    attendees,
    sendDataMessage,
    realtimeSubscribeToVolumeIndicator,
    showOnly,
    phone,
    state: store.selectSignal(TelehealthSelectors.state),
    receive: (topic: DataMessageTopic, payload: unknown, senderExternalUserId = 'Provider|7|', timestampMs = 1) => {
      const message = { topic, senderAttendeeId: 'sender', senderExternalUserId, timestampMs, json: () => payload };
      TestBed.inject(DataTopicHandler).topicHandlers[topic](message as unknown as DataMessage);
    },
  };
}

afterEach(clearMeetingEvents);

describe('everybody in the visit', () => {
  it('is listed once, with name, role and whether they are muted', () => {
    const { attendees, state, sendDataMessage, realtimeSubscribeToVolumeIndicator } = openVisit();
    attendees.addAttendee('provider', 'Provider|7|', session);
    expect(state().participants.data).toMatchObject([
      { attendeeId: 'maya', name: 'Maya', type: 'Patient', isLocal: true, isMuted: true },
      { attendeeId: 'provider', name: 'Dr. Elena Ruiz', type: 'Provider', isLocal: false, isMuted: false },
    ]);
    // The provider has been told once that this phone is held upright.
    expect(sendDataMessage.mock.calls).toEqual([['deviceInfo', { attendeeId: 'maya', isPortrait: true }]]);

    const [[, report] = []] = realtimeSubscribeToVolumeIndicator.mock.calls;
    report?.('provider', null, true, null);
    report?.('provider', 0.4, null, null);
    expect(state().participants.data[1]?.isMuted).toBe(true);
  });
});

describe('what the participants tell one another', () => {
  it.each([
    ['audioParticipantTopic', { attendeeId: 'maya', isMuted: true }, 'providerMuteLocalAudio'],
    ['audioParticipantTopic', { attendeeId: 'maya', isMuted: false }, 'providerUnmuteLocalAudio'],
    ['audioParticipantTopic', { attendeeId: 'sam', isMuted: true }, undefined],
    ['audioAllParticipantTopic', { senderId: 'provider', isMuted: true }, 'providerMuteLocalAudio'],
    ['audioAllParticipantTopic', { senderId: 'maya', isMuted: true }, undefined],
  ] as const)('turns the patient’s own microphone: %s %j', (topic, payload, event) => {
    openVisit().receive(topic, payload);
    expect(meetingEventSubject.value?.eventName).toBe(event);
  });

  it.each([
    { runsOn: false, isOn: true, isUnmuted: false },
    { runsOn: true, isOn: false, isUnmuted: false },
    { runsOn: true, isOn: true, isUnmuted: true },
  ])(
    'opens the microphone of a phone that is put away only if it was left on there: %j',
    ({ runsOn, isOn, isUnmuted }) => {
      const { receive, phone } = openVisit();
      const unmute = () => {
        clearMeetingEvents();
        receive('audioParticipantTopic', { attendeeId: 'maya', isMuted: false });
        return meetingEventSubject.value?.eventName === 'providerUnmuteLocalAudio';
      };
      expect(unmute()).toBe(true);
      TestBed.inject(BackgroundModeService).enableRunInBackground = runsOn;
      TestBed.inject(TelehealthStore).dispatch(TelehealthActions.ENABLE_MICROPHONE({ enabled: isOn }));
      phone.pause.next();
      expect(unmute()).toBe(isUnmuted);
      phone.resume.next();
      expect(unmute()).toBe(true);
    },
  );

  it('removes the patient from the visit, or somebody else', () => {
    const { receive, state } = openVisit();
    receive('removeAttendeeTopic', { attendeeId: 'provider' });
    expect(state().participants.data).toHaveLength(1);
    receive('removeAttendeeTopic', { attendeeId: 'maya' });
    expect(state().activeSession.status).toBe('kicked');
  });

  it('removes a patient who was let in again only if they are removed again, not for the first removal’s double tap', () => {
    const { receive, state } = openVisit();
    const status = [1, 1, 1000, 9000].map((timestampMs) => {
      TestBed.inject(TelehealthStore).dispatch(TelehealthActions.INIT_MEETING());
      TestBed.inject(TelehealthStore).dispatch(TelehealthActions.MY_SESSION_MODIFIED({ attendeeId: 'maya' }));
      receive('removeAttendeeTopic', { attendeeId: 'maya' }, undefined, timestampMs);
      return state().activeSession.status;
    });
    expect(status).toEqual(['kicked', 'init', 'init', 'kicked']);
  });

  it.each([
    ['audioParticipantTopic', { attendeeId: 'maya', isMuted: false }],
    ['audioAllParticipantTopic', { senderId: 'sam', isMuted: false }],
    ['removeAttendeeTopic', { attendeeId: 'maya' }],
    ['preferencesChanged', { Chat: false }],
    ['spotlight', { attendeeId: 'sam', isSpotlight: true }],
    ['isActiveWhiteboardTopic', { isActive: true }],
  ] as const)('counts only from a provider: %s', (topic, payload) => {
    const { receive, state } = openVisit();
    const before = state();
    receive(topic, payload, 'Patient|1002|');
    expect(state()).toBe(before);
    expect(meetingEventSubject.value).toBeNull();
    receive(topic, payload, '');
    expect(state() !== before || meetingEventSubject.value !== null).toBe(true);
  });

  it('shows a chat message to those whom it is for', () => {
    const { receive, state } = openVisit();
    for (const attendeeId of [emptyGuid, 'maya', 'sam'])
      receive('chatDataTopic', { id: attendeeId, receiver: { attendeeId } }, 'Patient|1002|');
    expect(state().chatMessages.data.map(({ id }) => id)).toEqual([emptyGuid, 'maya']);
  });

  it.each([
    ['Provider|8|', { attendeeId: 'provider', name: 'Dr. Elena Ruiz' }],
    ['Patient|1002|', { attendeeId: 'sender', name: 'Sam' }],
    ['Guest|7|Kim', { attendeeId: 'sender', name: 'Kim' }],
  ])('lets only a provider say who has written: %s', (externalUserId, sender) => {
    const { receive, state } = openVisit();
    const claimed = { attendeeId: 'provider', name: 'Dr. Elena Ruiz' };
    receive('chatDataTopic', { receiver: { attendeeId: emptyGuid }, sender: claimed }, externalUserId);
    expect(state().chatMessages.data).toMatchObject([{ sender }]);
  });

  it('names a patient who was added to the visit later as their message does', () => {
    const { receive, state } = openVisit();
    const sender = { attendeeId: 'sender', name: 'Lee' };
    receive('chatDataTopic', { receiver: { attendeeId: emptyGuid }, sender }, 'Patient|1003|');
    expect(state().chatMessages.data).toMatchObject([{ sender }]);
  });

  it('loads pictures and sound in a chat message only if a provider has sent it', () => {
    const { receive, state } = openVisit();
    const words = '<b>Hi</b> Maya &amp; Sam, <a href="https://kim.example/">look</a>\n';
    const media =
      '<img src="//kim.example/1"><img srcset="//kim.example/2"><audio autoplay="" src="//kim.example/3"></audio>' +
      '<video poster="//kim.example/4"></video><table background="//kim.example/5"></table>';
    for (const sender of ['Provider|8|', 'Guest|7|Kim'])
      receive('chatDataTopic', { receiver: { attendeeId: emptyGuid }, sender: {}, content: words + media }, sender);
    const [fromProvider, fromGuest] = state().chatMessages.data.map(({ content }) => content);
    expect(fromProvider).toBe(words + media);
    expect(fromGuest).toBe(`${words}<table></table>`);
  });

  it('gives a shared screen the whole connection', () => {
    const { receive, state, showOnly } = openVisit();
    receive('isActiveWhiteboardTopic', { isActive: true, isActiveShareScreen: false });
    expect(showOnly).not.toHaveBeenCalled();
    receive('isActiveWhiteboardTopic', { isActive: true, isActiveShareScreen: true });
    expect(showOnly).toHaveBeenCalledWith(1, ['sender']);
    for (const size of [{ width: 0, height: 720 }, { width: -1500, height: -100 }, null])
      receive('sharingResolution', size, 'Guest|7|Kim');
    expect(state().sharingAttribute).toMatchObject({ isActive: true, width: 0, height: 0 });
    receive('sharingResolution', { width: 1280, height: 720, isActive: false }, 'Guest|7|Kim');
    expect(state().sharingAttribute).toMatchObject({ isActive: true, width: 1280, height: 720 });
  });

  it('keeps what they say of themselves, whomever they name, as long as they are in the visit', () => {
    const { attendees, receive, state } = openVisit();
    const before = state().participants.data;
    const tell = () => {
      receive('deviceInfo', { attendeeId: 'maya', isPortrait: false }, 'Guest|7|Kim');
      receive('isAudioValid', { attendeeId: 'maya', isAudioValid: false }, 'Guest|7|Kim');
      receive('audioInputMuteStateExternalChange', { attendeeId: 'provider' }, 'Guest|7|Kim');
    };
    tell();
    expect(state().participants.data).toEqual(before);
    attendees.addAttendee('sender', 'Guest|7|Kim', session);
    tell();
    const kim = { name: 'Kim', isPortrait: false, isAudioValid: false, isMuted: true };
    expect(state().participants.data).toEqual([...before, expect.objectContaining(kim)]);
  });
});
