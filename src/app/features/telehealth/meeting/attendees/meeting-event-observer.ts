import { inject, Injectable } from '@angular/core';
import type { EventAttributes, EventName, EventObserver } from 'amazon-chime-sdk-js';
import { AppLogger } from '../../../../core/logging/app-logger';
import { MeetingEventName, meetingEventSubject } from '../../visits/meeting-events';
import { SignalStrengthMonitoringService } from '../../visits/signal-strength-monitoring-service';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthStore } from '../../visits/telehealth-store';
import { AudioVideoController } from '../devices/audio-video-controller';
import { TelehealthEventLog } from '../event-log/telehealth-event-log';

/** Passes the meeting library's events on to the rest of the app. */
@Injectable({ providedIn: 'root' })
export class MeetingEventObserver implements EventObserver {
  private readonly store = inject(TelehealthStore);
  private readonly audioVideoController = inject(AudioVideoController);
  private readonly eventLog = inject(TelehealthEventLog);
  private readonly signalStrength = inject(SignalStrengthMonitoringService);
  private readonly logger = inject(AppLogger);

  eventDidReceive(name: EventName, attributes: EventAttributes): void {
    this.react(name, attributes);
    meetingEventSubject.next({ eventName: name });
    this.eventLog.addTelehealthEventLogs(name, { ...this.eventLog.defaultChimeEventAttributes(), ...attributes });
    this.store.dispatch(TelehealthActions.EVENT_ATTRIBUTES_RECEIVED({ name, attributes }));
  }

  private react(name: EventName, attributes: EventAttributes): void {
    switch (name) {
      case MeetingEventName.audioInputFailed:
        this.logger.error(`Failed to choose microphone: ${String(attributes.audioInputErrorMessage)} in `, attributes);
        break;
      case MeetingEventName.videoInputFailed:
        this.logger.error(`Failed to choose camera: ${String(attributes.videoInputErrorMessage)} in `, attributes);
        break;
      case MeetingEventName.meetingStartFailed:
        this.logger.error(`Failed to start a meeting: ${String(attributes.meetingErrorMessage)} in `, attributes);
        this.store.dispatch(TelehealthActions.LEAVE_MEETING());
        break;
      case MeetingEventName.meetingFailed:
        this.logger.error(`Failed during a meeting: ${String(attributes.meetingErrorMessage)} in `, attributes);
        break;
      case MeetingEventName.sendingAudioFailed:
        this.logger.error(`${name} event occurred.`, attributes);
        this.audioVideoController.restartAudioInput();
        break;
      case MeetingEventName.meetingReconnected:
        this.logger.warn('Meeting reconnected', attributes);
        this.audioVideoController.restartAudioInput();
        this.signalStrength.reset();
        break;
      default:
        this.logger.warn(`${name} event occurred.`, attributes);
    }
  }
}
