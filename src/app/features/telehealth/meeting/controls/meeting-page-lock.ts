/*
 * Locks the meeting page while some work runs or a question is open. `during` wraps an observable
 * and `ask` an alert; both pair each lock with an unlock, however the work ends. `screenLocked`
 * takes over what the page lock returns, so templates can follow it as a signal.
 */
import { inject, Injectable, signal } from '@angular/core';
import type { AlertOptions } from '@ionic/angular';
import { defer, finalize, type Observable } from 'rxjs';
import { Overlays } from '../../../../base/feedback/overlays';
import { PageLockService } from '../../../../core/requests/page-lock-service';

interface Answer {
  /** A key of the dictionary. */
  readonly text: string;
  readonly role: string;
  readonly color: string;
}

interface Question extends AlertOptions {
  /**
   * Without these, the question offers no and yes.
   */
  readonly answers?: readonly Answer[];
  /** Closes the question when aborted. */
  readonly signal?: AbortSignal;
}

const yesOrNo: readonly Answer[] = [
  { text: 'telehealth.NO', role: 'no', color: 'grey' },
  { text: 'telehealth.YES', role: 'yes', color: 'red' },
];

/** Held while the patient joins or is asked something: the controls are disabled meanwhile. */
@Injectable()
export class MeetingPageLock {
  private readonly pageLock = inject(PageLockService);
  private readonly overlays = inject(Overlays);

  readonly componentRefName = 'TelehealthMeetingPage';
  readonly screenLocked = signal(false);

  get isHeld(): boolean {
    return this.pageLock.isLocked(this.componentRefName);
  }

  reset(): void {
    this.pageLock.resetLock(this.componentRefName);
    this.screenLocked.set(false);
  }

  /**
   * Locks on subscription, not on the call. `finalize` unlocks on completion, on an error and on
   * unsubscribing.
   */
  during<T>(work$: Observable<T>): Observable<T> {
    return defer(() => {
      this.lock();
      return work$.pipe(
        finalize(() => {
          this.unlock();
        }),
      );
    });
  }

  /** The chosen answer's role. Any other role: the question was closed without an answer. */
  async ask(message: string, options: Question = {}): Promise<string | undefined> {
    // What remains in `look` is spread last below, so a caller can replace the defaults, such as
    // the message's style.
    const { answers = yesOrNo, signal, ...look } = options;
    const buttons = answers.map(({ text, role, color }) => ({
      text,
      role,
      cssClass: `kpt-alert-btn kpt-alert-btn--${color}`,
    }));
    this.lock();
    try {
      const css = 'alert kpt-alert--default';
      const htmlAttributes = { 'aria-label': message };
      // The `await` matters: without it, `finally` would unlock while the question is still open.
      return await this.overlays.askAlert(
        { mode: 'ios', cssClass: css, message, htmlAttributes, buttons, ...look },
        signal,
      );
    } finally {
      this.unlock();
    }
  }

  private lock(): void {
    this.screenLocked.set(this.pageLock.lock(this.componentRefName));
  }

  private unlock(): void {
    this.screenLocked.set(this.pageLock.unlock(this.componentRefName));
  }
}
