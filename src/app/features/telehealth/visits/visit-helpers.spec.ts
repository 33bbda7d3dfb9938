/*
 * Checks the small rules around a visit, mostly as tables with one case per row: who has started,
 * what a participant is called, who counts as new, how large a picture is sent, which camera is
 * used and how a signal is rated. The functions get plain objects that hold only the fields they
 * read, hence the casts.
 */
import type { ConnectionHealthData } from 'amazon-chime-sdk-js';
import type { ParticipantSummary } from '../../../api/telehealth/participant';
import { getParticipantDisplayName, isNewAttendee } from './attendee-identity';
import { hasHostStarted } from './has-host-started';
import { bitrateKbpsForSourceCount, roundUpToMultiple, videoHeightForSourceCount } from './meeting-configuration';
import { isNamedEventArray } from './meeting-events';
import { SignalStrengthMonitoringService } from './signal-strength-monitoring-service';
import { switchVideoDeviceIfNeeded } from './video-devices';

// A start time in the year 1 counts as not started, with or without the `Z`, just like null or no
// time. The second row shows that a real time counts only for a host.
it.each<[started: boolean, who: Partial<ParticipantSummary>]>([
  [true, { isHost: true, startedTime: '2026-07-01T10:00:00' }],
  [false, { isHost: false, startedTime: '2026-07-01T10:00:00' }],
  [false, { isHost: true, startedTime: '0001-01-01T00:00:00' }],
  [false, { isHost: true, startedTime: '0001-01-01T00:00:00Z' }],
  [false, { isHost: true, startedTime: null }],
  [false, { isHost: true }],
])('says %s to whether the provider has started: %o', (started, who) => {
  expect(hasHostStarted([who as ParticipantSummary])).toBe(started);
});

// The parts of an id are separated by `|`. A guest's name is all that follows the second one, so
// `Guest|g1|Ann|Lee` gives `Ann|Lee`. Patient 1003 isn't in the session and gets null.
it.each([
  ['Provider|7|', 'Dr. Lee'],
  ['Patient|1001|', 'May'],
  ['Patient|1002|', 'Minh Tran'],
  ['Patient|1003|', null],
  ['Guest|g1|Ann|Lee', 'Ann|Lee'],
  ['Guest|g1', null],
  ['Observer|1|', null],
  [null, null],
])('calls %s by the name %s', (externalUserId, name) => {
  // The names stand either inside `name` or on the patient itself, and both must be found. The
  // preferred name wins, but an empty one gives way to the full name, as for 1002.
  const session = {
    providerName: 'Dr. Lee',
    telehealthPatients: [
      { patientRid: 1001, name: { preferredName: 'May', fullNamePreferred: 'Maya Tran' } },
      { patientRid: 1002, preferredName: '', fullNamePreferred: 'Minh Tran' },
    ],
  };
  expect(getParticipantDisplayName(externalUserId, session)).toBe(name);
});

it('takes neither recorders nor shared screens nor known people for new ones', () => {
  const participants = { data: [{ attendeeId: 'a' }] };
  const isNew = (attendeeId: string, externalUserId = 'Provider|7|') =>
    isNewAttendee(attendeeId, externalUserId, participants);
  // In turn: an unknown person, one already in the list, a shared screen, known by `#content` in
  // its attendee id, and a recorder, known by its external user id.
  expect([isNew('b'), isNew('a'), isNew('b#content'), isNew('b', 'aws:MediaPipeline-1')]).toEqual([
    true,
    false,
    false,
    false,
  ]);
});

// The rows sit on both sides of each limit: 4 and 5, then 8 and 9. The last column is the count
// rounded up to a multiple of 4, so 5 becomes 8.
it.each([
  [4, 540, 500, 4],
  [5, 360, 250, 8],
  [8, 360, 250, 8],
  [9, 240, 100, 12],
])('with %d pictures sends one %d high at %d kbps', (count, height, kbps, places) => {
  expect([videoHeightForSourceCount(count), bitrateKbpsForSourceCount(count)]).toEqual([height, kbps]);
  expect(roundUpToMultiple(count, 4)).toBe(places);
});

describe('after a change of the cameras', () => {
  const camera = (deviceId: string, label = deviceId) => ({ deviceId, label }) as MediaDeviceInfo;
  // In the third row the camera in use is still there, but the label `Default - USB` contains
  // `USB`, so the default entry is chosen instead. With no cameras left, or none selected before,
  // nothing is chosen.
  it.each([
    ['has gone', camera('front'), [camera('back')], 'back'],
    ['is still there', camera('front'), [camera('back'), camera('front')], null],
    [
      'is what the phone prefers',
      camera('usb', 'USB'),
      [camera('usb', 'USB'), camera('default', 'Default - USB')],
      'default',
    ],
    ['is the default', camera('default'), [camera('back'), camera('default')], 'default'],
    ['has gone, and all others too', camera('front'), [], null],
    ['was never chosen', null, [camera('back')], null],
  ])('when the one in use %s', (_, selected, cameras, expected) => {
    const choose = vi.fn<(chosen: { deviceId: string }) => void>();
    expect(switchVideoDeviceIfNeeded(selected, cameras, choose)).toBe(expected !== null);
    // Without a call to `choose` this is null, so the same column also proves that no camera was
    // chosen.
    expect(choose.mock.calls[0]?.[0].deviceId ?? null).toBe(expected);
  });
});

// Packet loss is set in the first three rows too: it makes a warning only when no other finding
// applies.
it.each([
  ['strong', { good: true, loss: true }],
  ['weak', { weak: true, loss: true }],
  ['unknown', { none: true, loss: true }],
  ['warning', { loss: true }],
  ['moderate', {}],
])(
  'calls a signal %s after %o',
  (status, { good = false, weak = false, none = false, loss = false }: Record<string, boolean>) => {
    const service = new SignalStrengthMonitoringService();
    service.updateFromConnectionHealth({
      isGoodSignalRecent: () => good,
      isWeakSignalRecent: () => weak,
      isNoSignalRecent: () => none,
      isLastPacketLossRecent: () => loss,
    } as unknown as ConnectionHealthData);
    expect(service.getCurrentSignalStrength()).toEqual({ status });
    // Only `warning` and `weak` count as not good, so an unknown signal passes as good.
    expect(service.isCurrentSignalGood()).toBe(!['warning', 'weak'].includes(status));
  },
);

it('treats only lists of named events as events', () => {
  expect([[], [{ name: 'a' }]].map(isNamedEventArray)).toEqual([true, true]);
  // One bad entry per case: null, a name that isn't a string, a nested array; then values that
  // aren't arrays.
  expect([[null], [{ name: 1 }], [['a']], { name: 'a' }, 'a', null].map(isNamedEventArray)).not.toContain(true);
});
