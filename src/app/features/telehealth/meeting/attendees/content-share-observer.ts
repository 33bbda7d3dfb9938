import { inject, Injectable } from '@angular/core';
import type { ContentShareObserver as MeetingContentShareObserver } from 'amazon-chime-sdk-js';
import { AppLogger } from '../../../../core/logging/app-logger';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthStore } from '../../visits/telehealth-store';
import { TelehealthEventLog } from '../event-log/telehealth-event-log';

/** Tells the visit when the patient stops sharing their screen. */
@Injectable({ providedIn: 'root' })
export class ContentShareObserver implements MeetingContentShareObserver {
  private readonly store = inject(TelehealthStore);
  private readonly eventLog = inject(TelehealthEventLog);
  private readonly logger = inject(AppLogger);

  contentShareDidStop(): void {
    this.logger.info('ChimeService | contentShareDidStop');
    this.eventLog.record('AudioVideoObserver', 'contentShareDidStop');
    this.store.dispatch(TelehealthActions.UPDATE_SHARING_ATTRIBUTE({ isActive: false }));
  }
}
