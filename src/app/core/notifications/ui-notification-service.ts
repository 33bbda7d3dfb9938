/** Shows messages of the desktop components. Nothing in this app calls this. */
export abstract class UiNotificationService {
  abstract success(message: string, title?: string, details?: unknown): void;
  abstract info(message: string, title?: string, details?: unknown): void;
  abstract warn(message: string, title?: string, details?: unknown): void;
  abstract error(message: string, title?: string, details?: unknown): void;
  abstract errorNonDismissable(message: string, title?: string, details?: unknown): void;
  abstract validationError(message: string, details?: unknown): void;
  abstract apiError(message: string, error?: unknown, details?: unknown): void;
}
