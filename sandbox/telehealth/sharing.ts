import type { WhiteboardShape } from '../../src/app/features/telehealth/visits/whiteboard-shape.ts';
import { joinAsProvider } from '../meeting/meeting.ts';
import type { Visit } from './telehealth-state.ts';

// What the provider shows to everybody in a visit.

/** What is shared, and drawn on, in pixels. */
export const scene = { width: 1280, height: 720 };

/** A shared screen is one more in the meeting, named after who shares it. Its size comes later. */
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

/** Each in a message of its own, as the apps do it. */
export function draw(visit: Visit, shapes: readonly WhiteboardShape[]): void {
  for (const shape of shapes) visit.provider?.say('whiteboardDataTopic', [shape]);
}
