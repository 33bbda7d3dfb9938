// Lets each request between the start of the app and a checked-in appointment go wrong in each way, and prints what a
// patient gets to see. It takes Playwright's options: `npm run failures -- -g appointments` tries only these requests.
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { type Fault, faultNames, type Outcome } from '../e2e/check-in-road.ts';

interface Run extends Outcome {
  readonly request: string;
  readonly fault: Fault;
}
/** What is read here of Playwright's report. */
interface Suite {
  readonly suites?: readonly Suite[];
  readonly specs?: readonly {
    readonly tests: readonly { readonly annotations: readonly { type: string; description: string }[] }[];
  }[];
}

spawnSync(process.execPath, ['tools/build-for-walks.ts'], { stdio: 'inherit' });
spawnSync(
  process.execPath,
  ['node_modules/@playwright/test/cli.js', 'test', 'check-in-failures.spec.ts', ...process.argv.slice(2)],
  { env: { ...process.env, FAILURES: 'all' }, stdio: 'inherit' },
);

const runsOf = ({ suites = [], specs = [] }: Suite): Run[] => [
  ...suites.flatMap(runsOf),
  ...specs
    .flatMap(({ tests }) => tests)
    .flatMap(({ annotations }) => annotations.filter(({ type }) => type === 'outcome'))
    .map(({ description }) => JSON.parse(description) as Run),
];
const runs = runsOf(JSON.parse(readFileSync('dist/walks.json', 'utf8')) as Suite);

const tell = (run: Run | undefined) =>
  run
    ? [run.result === 'neither' ? 'NEITHER' : run.result, !run.arrives && 'STUCK', run.typedAgain && 'RETYPED']
        .filter(Boolean)
        .join(' ')
    : '';
console.table(
  Object.fromEntries(
    [...new Set(runs.map(({ request }) => request))].map((request) => [
      request,
      Object.fromEntries(
        faultNames.map((fault) => [fault, tell(runs.find((run) => run.request === request && run.fault === fault))]),
      ),
    ]),
  ),
);
