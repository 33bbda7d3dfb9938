import { type ErrorHandler, inject, Injectable } from '@angular/core';
import { Overlays } from '../../shared/feedback/overlays';
import { appEnvironment } from '../config/environment';
import { ContactPracticeError, MissingTokenError, TitledError } from '../errors/errors';
import { WindowService } from '../window/window-service';
import { LoggingErrorHandler } from './logging-error-handler';

/** Nothing a person could do about them; several come from a phone's camera and sound. */
const knownErrorTexts = [
  'Failed to replace audio track',
  'parameters are not valid',
  'Not found',
  '0 Unknown Error',
  'No connection found',
  'Failed to set sinkId',
  'A user gesture is required',
];
const builtInScriptErrorTypes = [SyntaxError, RangeError, ReferenceError, TypeError, URIError, EvalError];

/** Where every error ends that no screen catches: it is logged, and shown if it tells the person something. */
@Injectable({ providedIn: 'root' })
export class GlobalErrorHandler extends LoggingErrorHandler implements ErrorHandler {
  private readonly overlays = inject(Overlays);
  private readonly window = inject(WindowService);

  override handleError(value: unknown): void {
    const error = (value as { rejection?: unknown } | null | undefined)?.rejection ?? value;
    super.handleError(error);
    if (error instanceof MissingTokenError) {
      this.window.reload();
      return;
    }
    const message = textOf(error);
    if (
      message &&
      (error instanceof TitledError || appEnvironment.SHOW_CLIENT_ERROR || !isNoise(error, textOf(value)))
    ) {
      void this.overlays.showDismissToast(message, 'error');
    }
  }
}

function isNoise(error: unknown, received: string): boolean {
  return (
    error instanceof ContactPracticeError ||
    builtInScriptErrorTypes.some((type) => error instanceof type) ||
    knownErrorTexts.some((text) => received.includes(text))
  );
}

function textOf(error: unknown): string {
  const message = (error as { message?: unknown } | null | undefined)?.message;
  return typeof message === 'string' ? message : '';
}
