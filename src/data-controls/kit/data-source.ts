import { computed, signal } from '@angular/core';
import { catchError, defer, delayWhen, from, isObservable, map, type Observable, of, Subject, switchMap } from 'rxjs';
import { isSameValue } from './editor/is-same-value';
import { type Page, type Query, queryList } from './query';
import { type FieldPath, readField } from './read-field';

type Answer<T> = T | PromiseLike<T> | Observable<T>;
/** A host's function that loads items. An answer without a total counts as all there is. */
export type Load<T = unknown> = (query: Query) => Answer<readonly T[] | Page<T>>;
export type ByKey<T = unknown> = (key: unknown) => Answer<T | undefined>;

export interface Store<T = unknown> {
  load(query: Query): Observable<Page<T>>;
  byKey(key: unknown): Observable<T | undefined>;
}

export function listStore<T>(items: readonly T[], key: FieldPath): Store<T> {
  return {
    load: (query) => of(queryList(items, query)),
    byKey: (sought) => of(items.find((item) => readField(item, key) === sought)),
  };
}

export function hostStore<T>(load: Load<T>, byKey: ByKey<T> | null): Store<T> {
  return {
    load: (query) => {
      const toPage = (answer: readonly T[] | Page<T>) =>
        'data' in answer ? answer : { data: answer, totalCount: query.skip + answer.length };
      return defer(() => asStream(load(query))).pipe(map(toPage));
    },
    byKey: (key) => (byKey ? defer(() => asStream(byKey(key))) : of(undefined)),
  };
}

export const everything: Query = { skip: 0, take: Infinity, sort: [], group: [], filter: null, search: null };

/** The items loaded so far from a list or a host's function. Answers to earlier queries are dropped. */
export class DataSource<T = unknown> {
  readonly items = signal<readonly T[]>([]);
  readonly totalCount = signal(0);
  readonly isLoading = signal(false);
  /** Why the last query failed; `reload` sends it again. */
  readonly failure = signal<unknown>(undefined);
  readonly hasMore = computed(() => this.items().length + this.query().skip < this.totalCount());
  readonly query;
  private readonly answered = signal<Query | null>(null);
  /** Whether the items answer the present query. They do so also after a reload that failed. */
  readonly isCurrent = computed(() => isSameValue(this.answered(), this.query()));

  private readonly questions = new Subject<{ query: Query; before: readonly T[]; when: Observable<unknown> }>();
  private readonly answers = this.questions
    .pipe(
      switchMap(({ query, before, when }) =>
        this.store.load(query).pipe(
          delayWhen(() => when),
          map((page) => () => {
            this.failure.set(undefined);
            this.answered.set(this.query());
            this.items.set([...before, ...page.data]);
            this.totalCount.set(page.totalCount);
          }),
          catchError((failure: unknown) =>
            of(() => {
              this.fail(failure);
            }),
          ),
        ),
      ),
    )
    .subscribe((show) => {
      this.isLoading.set(false);
      show();
    });

  constructor(
    readonly store: Store<T>,
    query: Partial<Query> = {},
  ) {
    this.query = signal<Query>({ ...everything, ...query });
  }

  /** Loads again, with these changes to the query. */
  ask(changes: Partial<Query> = {}): void {
    this.query.update((query) => ({ ...query, ...changes }));
    this.send(this.query(), []);
  }

  /** Loads the next page. */
  more(): void {
    if (this.isLoading() || !this.hasMore()) return;
    const { skip } = this.query();
    this.send({ ...this.query(), skip: skip + this.items().length }, this.items());
  }

  reload(): void {
    this.ask();
  }

  /** Loads the same items again in the background, and shows the answer when `when` emits. */
  renew(when: Observable<unknown>): void {
    const isAwaited = this.isLoading(); // a query that somebody waits for must not be held back
    this.questions.next({ query: this.query(), before: [], when: isAwaited ? of(true) : when });
  }

  /** Sets `failure`, to "unknown" if the host gives no reason. */
  fail(failure: unknown): void {
    this.failure.set(failure ?? 'unknown');
  }

  dispose(): void {
    this.answers.unsubscribe();
  }

  private send(query: Query, before: readonly T[]): void {
    this.failure.set(undefined);
    this.isLoading.set(true);
    this.questions.next({ query, before, when: of(true) });
  }
}

function asStream<T>(answer: Answer<T>): Observable<T> {
  if (isObservable(answer)) return answer;
  return isPromiseLike(answer) ? from(answer) : of(answer);
}

/** Also true for promises that aren't native ones, such as jQuery's. */
function isPromiseLike<T>(answer: T | PromiseLike<T>): answer is PromiseLike<T> {
  return typeof (answer as Partial<PromiseLike<T>> | null | undefined)?.then === 'function';
}
