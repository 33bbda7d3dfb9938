/** Passes on the first value at once, then at most one in each `window` milliseconds: the latest. */
export class ThrottledValue<T> {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private waiting: { value: T } | undefined;

  constructor(
    private readonly handOn: (value: T) => void,
    private readonly window = 1000,
  ) {}

  next(value: T): void {
    if (this.timer) this.waiting = { value };
    else this.send(value);
  }

  /** Forgets the value that waits. */
  drop(): void {
    this.waiting = undefined;
  }

  flush(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const { waiting } = this;
    this.waiting = undefined;
    if (waiting) this.handOn(waiting.value);
  }

  private send(value: T): void {
    this.timer = setTimeout(() => {
      const { waiting } = this;
      this.timer = undefined;
      this.waiting = undefined;
      if (waiting) this.send(waiting.value);
    }, this.window);
    this.handOn(value);
  }
}
