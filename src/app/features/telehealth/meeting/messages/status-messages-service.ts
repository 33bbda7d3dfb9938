/*
 * Keeps all messages of a visit in one signal and derives from it the single one to show. The
 * setters and clearers merge their fields into that signal through change(), and the computed
 * values follow. A message that is outranked isn't lost: it shows again once those above it are
 * cleared. Only a warning can expire by itself, by a timer kept outside the signal.
 */
import { computed, Injectable, signal } from '@angular/core';

/** An empty text is no message; a single blank is a message without words. */
interface StatusMessages {
  /** Outranks everything else. */
  readonly meetingEnded: string | null;
  /** Shown over the picture. */
  readonly warningMessage: string | null;
  /** Fills the screen, together with `description`. */
  readonly infoMessage: string | null;
  /**
   * Shown only along with `infoMessage`, so a leftover value has no effect once that is cleared.
   */
  readonly description: string | null;
  /**
   * Belongs to the warning: it is set and cleared together with it.
   */
  readonly showSpinner: boolean;
}

export type StatusMessage =
  | { readonly type: 'meeting-ended'; readonly message: string }
  | { readonly type: 'warning'; readonly message: string; readonly showSpinner: boolean }
  | { readonly type: 'info'; readonly message: string; readonly description: string | null };

/** Holds the messages of a visit, and chooses the one to show. */
@Injectable()
export class StatusMessagesService {
  private readonly messages = signal<StatusMessages>({
    meetingEnded: '',
    warningMessage: '',
    infoMessage: '',
    description: '',
    showSpinner: false,
  });
  /**
   * The timer of the latest warning that has a time limit; there is at most one pending.
   */
  private warningTimer: ReturnType<typeof setTimeout> | undefined;

  /**
   * Kept apart from the messages, so clearing those doesn't change it.
   */
  readonly isReconnecting = signal(false);
  ishost = false;

  /** @uncalled */
  readonly meetingEndedMessage = computed(() => this.messages().meetingEnded);
  readonly warningMessage = computed(() => this.messages().warningMessage);
  readonly infoMessage = computed(() => this.messages().infoMessage);
  readonly description = computed(() => this.messages().description);
  /**
   * The spinner goes with the warning, so it is hidden when the ended message outranks that.
   */
  readonly showSpinner = computed(() => this.messages().showSpinner && !this.messages().meetingEnded);
  /**
   * The order of the checks is the order of rank. With both a warning and information stored, this
   * gives the warning, and the information once the warning is cleared.
   */
  readonly currentStatusMessage = computed<StatusMessage | null>(() => {
    const { meetingEnded, warningMessage, infoMessage, description, showSpinner } = this.messages();
    if (meetingEnded) return { type: 'meeting-ended', message: meetingEnded };
    if (warningMessage) return { type: 'warning', message: warningMessage, showSpinner };
    return infoMessage ? { type: 'info', message: infoMessage, description } : null;
  });

  configure({ ishost }: { ishost: boolean }): void {
    this.ishost = ishost;
  }

  /** @uncalled */
  setMeetingEndedMessage(message: string): void {
    this.change({ meetingEnded: message });
  }

  /** Without `timeoutMs` the message stays until it is cleared. */
  setWarningMessage(message: string, showSpinner = false, timeoutMs?: number): void {
    this.change({ warningMessage: message, showSpinner });
    // Without this, the timer of an earlier warning would cut the new one short: set at 0 and 2
    // seconds for 3 seconds each, the second would vanish at 3 instead of 5.
    clearTimeout(this.warningTimer);
    if (timeoutMs && timeoutMs > 0)
      this.warningTimer = setTimeout(() => {
        this.clearWarningMessage();
      }, timeoutMs);
  }

  /**
   * Leaving out the description resets it to null, so an earlier one can't appear under a new
   * message.
   */
  setInfoMessage(message: string, description: string | null = null): void {
    this.change({ infoMessage: message, description });
  }

  /** @uncalled */
  clearMeetingEndedMessage(): void {
    this.change({ meetingEnded: null });
  }

  /**
   * A timer may still be pending afterwards. It does no harm: it finds the warning already
   * cleared, or the next warning has cancelled it.
   */
  clearWarningMessage(): void {
    this.change({ warningMessage: null, showSpinner: false });
  }

  clearInfoMessage(): void {
    this.change({ infoMessage: null });
  }

  clearAllMessages(): void {
    this.change({ meetingEnded: null, warningMessage: null, infoMessage: null, description: null, showSpinner: false });
  }

  /**
   * Fields left out keep their values. The copy is a new object, which is what makes the signal
   * notify its readers.
   */
  private change(messages: Partial<StatusMessages>): void {
    this.messages.update((current) => ({ ...current, ...messages }));
  }
}
