import { Injectable } from '@angular/core';
import type { UiNotificationService } from './ui-notification-service';

const silence = (): void => undefined;

/** Shows nothing: in the app, screens show their own messages. */
@Injectable({ providedIn: 'root' })
export class SilentUiNotificationService implements UiNotificationService {
  readonly success = silence;
  readonly info = silence;
  readonly warn = silence;
  readonly error = silence;
  readonly errorNonDismissable = silence;
  readonly validationError = silence;
  readonly apiError = silence;
}
