import { Subject } from 'rxjs';

const inputs = ['pointerdown', 'pointermove', 'keydown', 'input', 'wheel'];

/** Says when nobody has touched the app for a while, and again when that goes on. */
export class IdleWatch {
  readonly idle$ = new Subject<void>();
  readonly timeOut$ = new Subject<void>();
  /** When the time-out is due, in milliseconds since 1970; 0 while nobody is idle. */
  expiry = 0;

  private timer: number | undefined;
  private listening = new AbortController();

  constructor(
    private readonly idleMs: number,
    private readonly timeOutMs: number,
  ) {}

  start(): void {
    this.ignoreInput();
    this.listening = new AbortController();
    const options = { capture: true, passive: true, signal: this.listening.signal };
    for (const input of inputs) document.addEventListener(input, this.waitForIdle, options);
    this.waitForIdle();
  }

  stop(): void {
    this.ignoreInput();
    clearTimeout(this.timer);
    this.expiry = 0;
  }

  ignoreInput(): void {
    this.listening.abort();
  }

  /** Timers stand still while the app is in the background; the time-out is due all the same. */
  catchUp(): void {
    if (this.expiry) this.waitForTimeOut();
  }

  private readonly waitForIdle = (): void => {
    this.expiry = 0;
    clearTimeout(this.timer);
    this.timer = window.setTimeout(() => {
      this.expiry = Date.now() + this.timeOutMs;
      this.waitForTimeOut();
      this.idle$.next();
    }, this.idleMs);
  };

  private waitForTimeOut(): void {
    clearTimeout(this.timer);
    this.timer = window.setTimeout(() => {
      this.stop();
      this.timeOut$.next();
    }, this.expiry - Date.now());
  }
}
