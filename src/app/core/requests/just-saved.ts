import { minutesToMs } from '../../base/helpers/date-helpers';

const holdMs = minutesToMs(1);

/**
 * What the practice has just saved, by key. For some seconds it may still answer with an older value: for a minute, the
 * saved one stands in for that. Any other answer counts.
 */
export class JustSaved<T extends object> {
  private readonly answers = new Map<string, T>();
  private readonly saved = new Map<string, { readonly values: readonly T[]; readonly heldUntil: number }>();

  /** `isSame` compares two values of one key. */
  constructor(private readonly isSame: (one: T, other: T) => boolean) {}

  /** Takes each answer of the practice, and gives what counts. */
  latest(key: string, answer: T): T {
    this.answers.set(key, answer);
    const values = this.valuesOf(key);
    const saved = values.at(-1);
    if (saved && !this.isSame(saved, answer) && values.some((value) => this.isSame(value, answer))) return saved;
    this.saved.delete(key); // the practice has caught up: from now on an old value is a new change
    return answer;
  }

  /** Changes what the practice has answered last. */
  add(key: string, changes: Partial<T>): void {
    const answer = this.answers.get(key);
    if (!answer) return;
    const values = [...this.valuesOf(key), answer, { ...this.latest(key, answer), ...changes }];
    this.saved.set(key, { values, heldUntil: Date.now() + holdMs });
  }

  keys(): Iterable<string> {
    return this.answers.keys();
  }

  clear(): void {
    this.answers.clear();
    this.saved.clear();
  }

  /** The values from before the changes of the last minute, up to the one saved last. */
  private valuesOf(key: string): readonly T[] {
    const { values = [], heldUntil = 0 } = this.saved.get(key) ?? {};
    return Date.now() < heldUntil ? values : [];
  }
}
