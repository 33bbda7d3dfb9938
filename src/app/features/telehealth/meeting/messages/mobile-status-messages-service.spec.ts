/*
 * Sends events through the shared meetingEventSubject, as a meeting would, and reads the resulting
 * message from the service's signals. No translations are loaded, so each text comes out as its
 * own key, and the helpers build the expected messages from keys. Fake timers stand in for the
 * three-second notices. The subject lives outside the tests, so each test clears it afterwards to
 * keep its last event from the next one.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { MeetingSessionStatusCode } from 'amazon-chime-sdk-js';
import { clearMeetingEvents, meetingEventSubject } from '../../visits/meeting-events';
import { MobileStatusMessagesService } from './mobile-status-messages-service';

describe('what a visit tells the patient', () => {
  let messages: MobileStatusMessagesService;
  // The name is spread in last, so `fields` can add a status code but can't replace the event's
  // name.
  const happens = (eventName: string, fields = {}) => {
    meetingEventSubject.next({ ...fields, eventName });
  };
  const popup = (key: string) => `telehealth.popups.${key}`;
  const warning = (key: string, showSpinner = false) => ({ type: 'warning', message: popup(key), showSpinner });
  const info = (key: string, description: string) => ({
    type: 'info',
    message: popup(key),
    description: popup(description),
  });

  // The fake clock has to be in place before the service starts a timer, or advancing the time
  // wouldn't make its notices expire.
  beforeEach(() => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({ providers: [provideTranslateService(), MobileStatusMessagesService] });
    messages = TestBed.inject(MobileStatusMessagesService);
    messages.init();
  });
  afterEach(() => {
    vi.useRealTimers();
    clearMeetingEvents();
  });

  // The first notice would end at 3000 ms. The second replaces it at 2000 ms and is due to end at
  // 5000 ms, so it still shows at 4000 ms and is gone at 5000 ms.
  it('says for three seconds that the provider has muted or unmuted them', () => {
    happens('providerMuteLocalAudio');
    vi.advanceTimersByTime(2000);
    happens('providerUnmuteLocalAudio');
    vi.advanceTimersByTime(2000);
    expect(messages.currentStatusMessage()).toEqual(warning('PROVIDER_UNMUTED_YOU'));
    vi.advanceTimersByTime(1000);
    expect(messages.currentStatusMessage()).toBeNull();
  });

  // The mute notice comes first on purpose: its timer, due at 3 seconds, must not take away the
  // reconnecting warning that replaced it. That one has no time limit and is still there after 10
  // seconds.
  it('says that the connection is being mended until it is', () => {
    happens('providerMuteLocalAudio');
    happens('audioVideoReconnecting');
    vi.advanceTimersByTime(10_000);
    expect(messages.currentStatusMessage()).toEqual(warning('RECONNECT_TO_PROVIDER', true));
    expect(messages.isReconnecting()).toBe(true);
    happens('meetingReconnected');
    expect(messages.currentStatusMessage()).toBeNull();
    expect(messages.isReconnecting()).toBe(false);
  });

  // Each row holds an event, its status code and the whole message expected. A code that is
  // neither Left nor an explained end counts as a lost connection. MeetingEnded gives a single
  // blank, which shows a page without words. A stop without a code, like an event that the service
  // doesn't handle, leaves the message null.
  it.each([
    ['reconnectTimeout', undefined, info('CONNECTION_LOST', 'RETURNING_ZUNA')],
    ['meetingStartFailed', undefined, info('UNABLE_CONNECT_SESSION', 'SORRY_LOST_CONNECTION')],
    ['audioVideoDidStop', MeetingSessionStatusCode.TaskFailed, info('CONNECTION_LOST', 'RETURNING_ZUNA')],
    ['audioVideoDidStop', MeetingSessionStatusCode.SignalingBadRequest, info('CONNECTION_LOST', 'RETURNING_ZUNA')],
    [
      'audioVideoDidStop',
      MeetingSessionStatusCode.SignalingChannelClosedUnexpectedly,
      info('CONNECTION_LOST', 'RETURNING_ZUNA'),
    ],
    ['audioVideoDidStop', MeetingSessionStatusCode.AudioCallAtCapacity, info('CONNECTION_LOST', 'RETURNING_ZUNA')],
    ['audioVideoDidStop', MeetingSessionStatusCode.Left, info('THANK_YOU_FOR_ATTENDING', 'YOU_WILL_BE_BROUGHT')],
    ['audioVideoDidStop', MeetingSessionStatusCode.MeetingEnded, { type: 'info', message: ' ', description: null }],
    ['audioVideoDidStop', undefined, null],
    ['connectedToAudioDevice', undefined, null],
  ])('says why the visit stops: %s %s', (event, chimeStatusCode, expected) => {
    happens(event, { chimeStatusCode });
    expect(messages.currentStatusMessage()).toEqual(expected);
  });

  // Left would normally bring the thanks, but the message already shown has words in it, so it
  // stays.
  it('doesn’t thank a patient who couldn’t be connected', () => {
    messages.showUnableToConnect();
    happens('audioVideoDidStop', { chimeStatusCode: MeetingSessionStatusCode.Left });
    expect(messages.infoMessage()).toContain('UNABLE_CONNECT_SESSION');
  });

  // The stop clears the warning, which would otherwise outrank the information. The later
  // meetingFailed must not bring the warning back.
  it('doesn’t go back to mending a connection that is lost', () => {
    happens('audioVideoReconnecting');
    happens('audioVideoDidStop', { chimeStatusCode: MeetingSessionStatusCode.TaskFailed });
    happens('meetingFailed');
    expect(messages.currentStatusMessage()).toEqual(info('CONNECTION_LOST', 'RETURNING_ZUNA'));
  });

  // The warning is set with a spinner, yet showSpinner() turns false once the ended message
  // outranks it.
  it('says the most important thing only', () => {
    messages.setInfoMessage('information');
    messages.setWarningMessage('warning', true);
    expect(messages.currentStatusMessage()?.message).toBe('warning');
    messages.setMeetingEndedMessage('ended');
    expect(messages.currentStatusMessage()).toEqual({ type: 'meeting-ended', message: 'ended' });
    expect(messages.showSpinner()).toBe(false);
    messages.clearAllMessages();
    expect(messages.currentStatusMessage()).toBeNull();
  });
});
