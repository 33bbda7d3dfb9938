import { minutesToMs } from '../../base/helpers/date-helpers';

const holdMs = minutesToMs(1);

/**
 * What the practice has just saved, by key. For some seconds it may still answer with an older value: for a minute, the
 * saved one stands in for that. Any other answer counts.
 */
export class JustSaved<T extends object> {
  /** The last answer that counted, then what was saved since. Until `heldUntil`, the last value stands in for the others. */
  private readonly known = new Map<string, { readonly values: readonly T[]; readonly heldUntil: number }>();

  /** `isSame` compares two values of one key. */
  constructor(private readonly isSame: (one: T, other: T) => boolean) {}

  /** Takes each answer of the practice, and gives what counts. */
  latest(key: string, answer: T): T {
    const { values = [], heldUntil = 0 } = this.known.get(key) ?? {};
    const saved = values.at(-1);
    const isOld = Date.now() < heldUntil && values.some((value) => this.isSame(value, answer));
    if (saved && isOld && !this.isSame(saved, answer)) return saved;
    this.known.set(key, { values: [answer], heldUntil: 0 }); // from now on an old value is a new change
    return answer;
  }

  /** Changes the value that counts, if the practice has ever answered one. */
  add(key: string, changes: Partial<T>): void {
    const known = this.known.get(key);
    const last = known?.values.at(-1);
    if (!known || !last) return;
    const before = Date.now() < known.heldUntil ? known.values : [last];
    this.known.set(key, { values: [...before, { ...last, ...changes }], heldUntil: Date.now() + holdMs });
  }

  keys(): Iterable<string> {
    return this.known.keys();
  }

  clear(): void {
    this.known.clear();
  }
}
