import { Subject } from 'rxjs';

const inputs = ['pointerdown', 'pointermove', 'keydown', 'input', 'wheel'];

/**
 * Reports when nobody has touched the app for a while, first as a warning. Compares times of day, because phones stop
 * the timers of an app in the background.
 */
export class IdleWatch {
  readonly idle$ = new Subject<void>();
  readonly timeOut$ = new Subject<void>();
  /** When `timeOut$` is due, in milliseconds since 1970; 0 while nothing is watched. */
  expiry = 0;

  private timeOutMs = 0;
  private isIdle = false;
  private timer: number | undefined;
  private listening = new AbortController();

  /** `idle$` emits `warningMs` before `timeOut$`. */
  constructor(private readonly warningMs: number) {}

  start(timeOutMs: number): void {
    this.stop();
    this.timeOutMs = timeOutMs;
    this.listening = new AbortController();
    const options = { capture: true, passive: true, signal: this.listening.signal };
    for (const input of inputs) document.addEventListener(input, this.noticeInput, options);
    this.extend();
    this.check();
  }

  stop(): void {
    this.ignoreInput();
    clearTimeout(this.timer);
    this.expiry = 0;
  }

  ignoreInput(): void {
    this.listening.abort();
  }

  /** Reports what is due. */
  readonly check = (): void => {
    clearTimeout(this.timer);
    if (!this.expiry) return;
    this.expiry = Math.min(this.expiry, Date.now() + this.timeOutMs); // somebody may have set the clock back
    const left = this.expiry - Date.now();
    if (left <= 0) {
      this.stop();
      this.timeOut$.next();
      return;
    }
    const isIdle = left <= this.warningMs;
    this.timer = window.setTimeout(this.check, isIdle ? left : left - this.warningMs);
    const isNews = isIdle && !this.isIdle;
    this.isIdle = isIdle;
    if (isNews) this.idle$.next();
  };

  private readonly noticeInput = (): void => {
    if (Date.now() < this.expiry) this.extend();
    else this.check(); // the time ran out while the app was in the background
  };

  private extend(): void {
    this.expiry = Date.now() + this.timeOutMs;
  }
}
