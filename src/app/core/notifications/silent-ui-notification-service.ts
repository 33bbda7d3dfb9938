import { Injectable } from '@angular/core';
import type { UiNotificationService } from './ui-notification-service';

const silence = (): void => undefined;

/** Shows nothing: in the app, screens show their own messages. */
@Injectable({ providedIn: 'root' })
export class SilentUiNotificationService implements UiNotificationService {
  /** @uncalled */
  readonly success = silence;
  /** @uncalled */
  readonly info = silence;
  /** @uncalled */
  readonly warn = silence;
  /** @uncalled */
  readonly error = silence;
  /** @uncalled */
  readonly errorNonDismissable = silence;
  /** @uncalled */
  readonly validationError = silence;
  /** @uncalled */
  readonly apiError = silence;
}
