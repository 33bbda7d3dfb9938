/*
 * Tries `OnlyOnce` with steps that succeed, are refused or lose their answer. Both later tries use
 * the instance of the first, which remembers that a step may be done.
 */
import { EMPTY, firstValueFrom, type Observable, of, throwError } from 'rxjs';
import { OnlyOnce } from './only-once';

/**
 * Without a status, the failure isn't a refusal and counts as a lost answer.
 */
const fail = (message: string, status?: number) => throwError(() => Object.assign(new Error(message), { status }));
const nothing = EMPTY as Observable<string>;
const outcome = (step: Observable<string>) =>
  firstValueFrom(step).catch((failure: unknown) => (failure as Error).message);

it.each([
  ['a clear answer', of('done'), of('found'), 'done', 'done'],
  ['a refusal', fail('refused', 400), of('found'), 'refused', 'done'],
  ['a lost answer, when a look shows what was done', fail('lost'), of('found'), 'found', 'found'],
  ['a lost answer, when there is nothing to see', fail('lost'), nothing, 'lost', 'done'],
  ['a lost answer and a lost look', fail('lost'), fail('lost, too'), 'lost', 'lost, too'],
])('after %s tries again only if nothing was done', async (_, first, lookUp, expected, next) => {
  const once = new OnlyOnce();
  expect(await outcome(once.run(first, lookUp))).toBe(expected);
  // After a lost answer the look comes first: 'found' replaces the step, an empty look lets it
  // run, and a failed look keeps it from running.
  expect(await outcome(once.run(of('done'), lookUp))).toBe(next);
  expect(await outcome(once.unlessDone(of('done'), lookUp))).toBe(next);
});
