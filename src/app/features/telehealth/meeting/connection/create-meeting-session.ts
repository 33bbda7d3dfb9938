import { InjectionToken } from '@angular/core';
import {
  DefaultMeetingSession,
  type Destroyable,
  type DeviceControllerBasedMediaStreamBroker,
  type Logger,
  type MeetingSession,
  type MeetingSessionConfiguration,
} from 'amazon-chime-sdk-js';

export type VisitSession = MeetingSession & Destroyable;

/** Creates the meeting library's session. Tests replace it. */
export const createMeetingSession = new InjectionToken<
  (
    configuration: MeetingSessionConfiguration,
    logger: Logger,
    deviceController: DeviceControllerBasedMediaStreamBroker,
  ) => VisitSession
>('createMeetingSession', {
  providedIn: 'root',
  factory: () => (configuration, logger, deviceController) =>
    new DefaultMeetingSession(configuration, logger, deviceController),
});
