/** Shows messages of the desktop components. */
export abstract class UiNotificationService {
  /** @uncalled */
  abstract success(message: string, title?: string, details?: unknown): void;
  /** @uncalled */
  abstract info(message: string, title?: string, details?: unknown): void;
  /** @uncalled */
  abstract warn(message: string, title?: string, details?: unknown): void;
  /** @uncalled */
  abstract error(message: string, title?: string, details?: unknown): void;
  /** @uncalled */
  abstract errorNonDismissable(message: string, title?: string, details?: unknown): void;
  /** @uncalled */
  abstract validationError(message: string, details?: unknown): void;
  /** @uncalled */
  abstract apiError(message: string, error?: unknown, details?: unknown): void;
}
