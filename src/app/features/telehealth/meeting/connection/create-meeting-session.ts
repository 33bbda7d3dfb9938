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

/** Where the meeting library begins: tests put a meeting of their own here. */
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
