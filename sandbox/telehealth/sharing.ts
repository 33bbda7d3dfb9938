// Shares the provider's screen or whiteboard in a visit.
import type { WhiteboardShape } from '../../src/app/features/telehealth/visits/whiteboard-shape.ts';
import { joinAsProvider } from '../meeting/meeting.ts';
import type { Visit } from './telehealth-state.ts';

/** The size of what is shared and drawn on, in pixels. */
export const scene = { width: 1280, height: 720 };

/** Adds the provider's screen to the meeting as an attendee of its own. `tellSize` follows later. */
export function shareScreen(visit: Visit): void {
  const attendeeId = `${visit.participants[0].attendeeId}#content`;
  visit.sharedScreen = joinAsProvider(visit.id, attendeeId, 'Provider|7|');
}

export function tellSize(visit: Visit): void {
  visit.provider?.say('sharingResolution', scene);
}

export function shareWhiteboard(visit: Visit): void {
  visit.provider?.say('isActiveWhiteboardTopic', { isActive: true, isActiveShareScreen: false, ...scene });
}

export function stopSharing(visit: Visit): void {
  visit.sharedScreen?.leave();
  delete visit.sharedScreen;
  visit.provider?.say('isActiveWhiteboardTopic', { isActive: false, isActiveShareScreen: false });
}

/** Sends each shape in a message of its own, as the apps do. */
export function draw(visit: Visit, shapes: readonly WhiteboardShape[]): void {
  for (const shape of shapes) visit.provider?.say('whiteboardDataTopic', [shape]);
}
