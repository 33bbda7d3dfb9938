import {
  AsyncSubject,
  defer,
  interval,
  map,
  merge,
  Observable,
  ReplaySubject,
  Subject,
  Subscription,
  take,
  takeUntil,
} from 'rxjs';

/**
 * Shares the answer of one request among its readers, and repeats the request at most once in an interval. Only readers
 * without an answer get a failure; the next reader starts a new request.
 */
export class ThrottledRequestCache<T> {
  private readonly answers = new ReplaySubject<T>(1);
  private readonly failures = new Subject<unknown>();
  private readonly ends = new Subject<void>();
  private readonly life = new Subscription();
  private polls = Subscription.EMPTY;
  private isRunning = false;
  private isFreshUntil = 0;

  constructor(
    private readonly request: () => Observable<T>,
    private readonly intervalMs: number,
    private readonly polling = false,
  ) {}

  /** Emits the last answer at once, if there is one, and all later ones. */
  get(): Observable<T> {
    return new Observable((reader) => {
      const failure = this.failures.pipe(
        takeUntil(this.answers),
        map((error) => {
          throw error;
        }),
      );
      const reading = merge(this.answers, failure).subscribe(reader);
      this.ask();
      return reading;
    });
  }

  /** Repeats the request now. Emits when it has succeeded or failed. */
  refresh(): Observable<void> {
    const end = new AsyncSubject<void>();
    this.ends.pipe(take(1)).subscribe(end);
    this.send();
    return end.asObservable();
  }

  /** @uncalled */
  unsubscribe(): void {
    this.life.unsubscribe();
    for (const stream of [this.answers, this.failures, this.ends]) stream.complete();
  }

  private ask(): void {
    if (Date.now() < this.isFreshUntil) return;
    this.isFreshUntil = Date.now() + this.intervalMs;
    this.send();
    if (!this.polling) return;
    this.polls.unsubscribe();
    this.polls = interval(this.intervalMs).subscribe(() => {
      this.send();
    });
    this.life.add(this.polls);
  }

  private send(): void {
    if (this.isRunning || this.life.closed) return;
    this.isRunning = true;
    const running = defer(this.request)
      .pipe(take(1))
      .subscribe({
        next: (answer) => {
          this.answers.next(answer);
        },
        error: (failure: unknown) => {
          this.isFreshUntil = 0;
          this.end();
          this.failures.next(failure);
        },
        complete: () => {
          this.end();
        },
      });
    this.life.add(running);
  }

  private end(): void {
    this.isRunning = false;
    this.ends.next();
  }
}
