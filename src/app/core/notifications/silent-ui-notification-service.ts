import { Injectable } from '@angular/core';
import type { UiNotificationService } from './ui-notification-service';

const silence = (): void => undefined;

/** Says nothing: the app's own screens speak for themselves. */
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
