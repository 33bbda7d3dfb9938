import { Attendee, type VideoPreferences, VideoSource } from 'amazon-chime-sdk-js';
import { VideoPreferenceManager } from './video-preference-manager';

const sources = (...attendeeIds: string[]) =>
  attendeeIds.map((attendeeId) =>
    Object.assign(new VideoSource(), { attendee: Object.assign(new Attendee(), { attendeeId }) }),
  );
const cameras = (count: number) => Array.from({ length: count }, (_, at) => `camera ${String(at)}`);

/** A manager, with the sizes and priorities that it asked for last, by attendee. */
function createManager() {
  const chooseRemoteVideoSources = vi.fn<(preferences: VideoPreferences) => void>();
  const manager = new VideoPreferenceManager({ info: vi.fn() }, { chooseRemoteVideoSources });
  const wanted = () => [...(chooseRemoteVideoSources.mock.lastCall?.[0] ?? [])];
  return {
    manager,
    chooseRemoteVideoSources,
    sizes: () => Object.fromEntries(wanted().map(({ attendeeId, targetSize }) => [attendeeId, targetSize])),
    priorities: () => Object.fromEntries(wanted().map(({ attendeeId, priority }) => [attendeeId, priority])),
  };
}

describe('the pictures that a phone receives', () => {
  it.each([
    ['before the connection was measured', undefined, 2, 0, [0, 1]],
    ['two', 2000, 2, 2, [2, 2]],
    ['five share the connection like eight', 2000, 5, 2, [1, 2]],
    ['nine share it like twelve', 2000, 9, 1, [0, 1]],
  ])('are as large as the connection can carry: %s', (_, kbps, count, size, whileSharing) => {
    const { manager, sizes } = createManager();
    manager.setVideoSource(sources(...cameras(count)));
    manager.adjustPreferenceOnBandwidthUpdate(kbps && kbps * 1000);
    expect(sizes()).toEqual(Object.fromEntries(cameras(count).map((id) => [id, size])));

    manager.setVideoSource(sources(...cameras(count - 1), 'me#content')).ensureOptimalPreferences();
    expect([sizes()['camera 0'], sizes()['me#content']]).toEqual(whileSharing);
  });

  it('are those on the screen, and what is shared', () => {
    const { manager, sizes } = createManager();
    manager.setVideoSource(sources('provider', 'sam', 'sam#content'));
    manager.showOnly(2, ['provider']);
    expect(Object.keys(sizes()).sort()).toEqual(['provider', 'sam#content']);
    manager.showAllAttendees().ensureOptimalPreferences();
    expect(Object.keys(sizes())).toHaveLength(3);
  });

  it('matter most when shared, and then those of one person', () => {
    const { manager, priorities } = createManager();
    manager.setVideoSource(sources('provider', 'sam', 'sam#content'));
    manager.setAttendeePriority('provider', 2);
    manager.setAttendeePriority('sam', 3);
    expect(priorities()).toEqual({ provider: 5, sam: 3, 'sam#content': 1 });
  });

  it('are asked for again when their size has changed', () => {
    const { manager, chooseRemoteVideoSources } = createManager();
    manager.setVideoSource(sources('provider')).ensureOptimalPreferences();
    const [before] = chooseRemoteVideoSources.mock.lastCall ?? [];
    manager.adjustPreferenceOnBandwidthUpdate(2_000_000);
    expect(before && chooseRemoteVideoSources.mock.lastCall?.[0].equals(before)).toBe(false);
  });
});
