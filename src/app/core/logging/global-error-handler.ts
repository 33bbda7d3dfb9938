/*
 * Decides what becomes of an error that reaches Angular's error handler: it is unwrapped, logged,
 * and then leads to a reload, an offer to restart, a toast or nothing. A `FailedAction` marks a
 * failure that somebody waits for, so it gets a toast even where the same error would otherwise
 * pass silently. `isNoise` decides about silence and `wordsFor` about the words, and the two are
 * independent of each other.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { type ErrorHandler, inject, Injectable, Injector } from '@angular/core';
import type { CapacitorGlobal } from '@capacitor/core';
import { TranslateService } from '@ngx-translate/core';
import {
  ContactPracticeError,
  ExplainedError,
  FailedAction,
  IncompleteRequestError,
  isUnanswered,
  LockedError,
  MissingTokenError,
  NotFoundError,
  TitledError,
} from '../../base/errors/errors';
import { Overlays } from '../../base/feedback/overlays';
import { appEnvironment } from '../config/environment';
import { isMissingPart, RestartOffer } from '../window/restart-offer';
import { WindowService } from '../window/window-service';
import { LoggingErrorHandler } from './logging-error-handler';

/** Parts of messages that aren't shown, because a patient can't do anything about them. */
const knownErrorTexts = [
  'Failed to replace audio track',
  'parameters are not valid',
  'Not found',
  '0 Unknown Error',
  'No connection found',
  'Failed to set sinkId',
  'A user gesture is required',
];
/** Messages of Android and iOS for a full device. */
const fullPhone = /ENOSPC|no space left|out of space/i;
/**
 * Used twice: these types count as noise when nobody waits, and as technical when somebody does,
 * so their own messages stay hidden.
 */
const builtInScriptErrorTypes = [SyntaxError, RangeError, ReferenceError, TypeError, URIError, EvalError];
/**
 * The English sentence is itself the key that is given to the translation service.
 */
const whenLocked = 'This account is locked for now. Please contact your practice.';
/** Errors whose messages are for programmers. */
const technicalErrorTypes = [HttpErrorResponse, IncompleteRequestError, NotFoundError, ...builtInScriptErrorTypes];

/** Handles every error that no screen catches: logs it, and shows it if that helps the patient. */
@Injectable({ providedIn: 'root' })
export class GlobalErrorHandler extends LoggingErrorHandler implements ErrorHandler {
  private readonly injector = inject(Injector);
  private readonly overlays = inject(Overlays);
  private readonly window = inject(WindowService);
  private readonly restartOffer = inject(RestartOffer);

  override handleError(value: unknown): void {
    const isAwaited = value instanceof FailedAction;
    // A rejected promise can arrive inside a wrapper that holds the real error in `rejection`.
    // Anything without that property, even null, is taken as it is.
    const error = isAwaited
      ? value.failure
      : ((value as { rejection?: unknown } | null | undefined)?.rejection ?? value);
    // Logging comes before the early returns below, so an error that leads to a reload or a
    // restart is logged too.
    super.handleError(error);
    if (error instanceof MissingTokenError) {
      this.window.reload();
      return;
    }
    if (isMissingPart(error)) {
      void this.restartOffer.show();
      return;
    }
    // The noise check gets the text of `value`, as it was received, while the types are checked on
    // the unwrapped `error`. A `TitledError` is told even if its text is in `knownErrorTexts`.
    const isWorthTelling =
      error instanceof TitledError || appEnvironment.SHOW_CLIENT_ERROR || !isNoise(error, textOf(value));
    // Without a `FailedAction`, an error with no text shows nothing. With one, `wordsFor` falls
    // back to a general text.
    const message = isAwaited || (textOf(error) && isWorthTelling) ? this.wordsFor(error) : '';
    if (message) void this.overlays.showDismissToast(message, 'error');
  }

  private wordsFor(error: unknown): string {
    // The cause goes through the same rules again, so "Not saved: " around a request with status 0
    // ends with the words for a lost connection.
    if (error instanceof ExplainedError) return this.text(error.what) + this.wordsFor(error.cause);
    if (isUnanswered(error)) return this.text('login.NO_CONNECTION');
    // Must come before the plugin check: a plugin that fails with ENOSPC would otherwise be
    // reported as `error.NOT_OPENED`.
    if (isDeviceFull(error)) return this.text('error.DEVICE_FULL');
    if (error instanceof LockedError) return `${this.text(error.message)}\n${this.text(whenLocked)}`;
    if (isOfPlugin(error)) return this.text('error.NOT_OPENED');
    const isTechnical = technicalErrorTypes.some((type) => error instanceof type);
    return (isTechnical ? '' : textOf(error)) || this.text('error.SERVER_ERROR');
  }

  private text(key: string): string {
    // Injected late, because a request for a dictionary may itself fail and end here.
    return this.injector.get(TranslateService).instant(key) as string;
  }
}

function isDeviceFull(error: unknown): boolean {
  const isQuota = (error as { name?: unknown } | null | undefined)?.name === 'QuotaExceededError';
  // Browsers give a full storage a name of its own, while a phone's plugin tells it only in the
  // message.
  return isQuota || fullPhone.test(textOf(error));
}

/** Whether an error comes from a phone's plugin. */
function isOfPlugin(error: unknown): boolean {
  const { Capacitor } = window as { Capacitor?: CapacitorGlobal };
  // Without the global Capacitor object, no error can count as a plugin's.
  return Capacitor !== undefined && error instanceof Capacitor.Exception;
}

function isNoise(error: unknown, received: string): boolean {
  return (
    isOfPlugin(error) ||
    error instanceof ContactPracticeError ||
    builtInScriptErrorTypes.some((type) => error instanceof type) ||
    knownErrorTexts.some((text) => received.includes(text))
  );
}

function textOf(error: unknown): string {
  const message = (error as { message?: unknown } | null | undefined)?.message;
  return typeof message === 'string' ? message : '';
}
