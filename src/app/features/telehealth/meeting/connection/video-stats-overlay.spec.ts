/*
 * Runs the overlay on a fake tile in a real document and reads the finished table back from the
 * page.
 */
import { type AudioVideoFacade, NoOpLogger, TargetDisplaySize } from 'amazon-chime-sdk-js';
import { Subject } from 'rxjs';
import { type VideoMetrics, VideoStatsOverlay } from './video-stats-overlay';

it('shows how a picture travels, in one table beside it', () => {
  const place = document.createElement('div');
  const boundVideoElement = place.appendChild(document.createElement('video'));
  document.body.append(place);
  const tile = { boundAttendeeId: 'doc#content', boundVideoElement, localTile: false, paused: false };
  const audioVideo = { getAllVideoTiles: () => [{ state: () => tile }] } as unknown as AudioVideoFacade;
  const metrics$ = new Subject<VideoMetrics>();
  const preferences = { getAttendeeTargetDisplaySize: () => TargetDisplaySize.High };
  new VideoStatsOverlay().show(new NoOpLogger(), audioVideo, metrics$, preferences);

  // Two measurements in a row show that the second replaces the first: with heights 180 and 540,
  // one table is left and it says 540. If tables piled up, the first rows would still show 180.
  for (const height of [180, 540]) metrics$.next({ 'doc#content': { 7: { videoDownstreamFrameHeight: height } } });
  const rows = [...place.querySelectorAll('tr')].map(({ cells }) => [...cells].map(({ textContent }) => textContent));
  expect(rows.slice(0, 2)).toEqual([
    ['Video statistics', 'Downstream 1'],
    ['Frame Height', '540'],
  ]);
  expect(rows.at(-1)).toEqual(['Target Size', 'High']);
  // The `#` of the attendee id has become a hyphen, and the container directly follows the video.
  expect(place.querySelector('#stats-info-doc-content')?.previousSibling).toBe(boundVideoElement);
  place.remove();
});
