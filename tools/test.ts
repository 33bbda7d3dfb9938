import { spawn } from 'node:child_process';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { relative } from 'node:path';

interface Result {
  readonly name: string;
  readonly passed: boolean;
}

interface Walks {
  readonly stats: { readonly expected: number; readonly unexpected: number };
  readonly suites: readonly Suite[];
}

/** The walks of a file, or of a group in it. */
interface Suite {
  readonly suites?: readonly Suite[];
  readonly specs: readonly {
    readonly file: string;
    readonly line: number;
    readonly title: string;
    readonly tests: readonly { readonly status: 'expected' | 'unexpected' | 'flaky' | 'skipped' }[];
  }[];
}

interface Specs {
  readonly numPassedTests: number;
  readonly numFailedTests: number;
  readonly testResults: readonly SpecFile[];
}

interface SpecFile {
  readonly name: string;
  readonly assertionResults: readonly {
    readonly fullName: string;
    readonly status: string;
    /** Of all tries. */
    readonly failureMessages: readonly string[];
  }[];
}

/** File, line and title of each walk that failed at first and passed when it was tried again. */
function shakyWalks({ suites = [], specs }: Suite): string[] {
  const here = specs.filter(({ tests }) => tests.some(({ status }) => status === 'flaky'));
  return [...here.map(({ file, line, title }) => `${file}:${String(line)} ${title}`), ...suites.flatMap(shakyWalks)];
}

/** File and title of each such spec. */
function shakySpecs({ name, assertionResults }: SpecFile): string[] {
  return assertionResults
    .filter(({ status, failureMessages }) => status === 'passed' && failureMessages.length > 0)
    .map(({ fullName }) => `${relative('.', name)} ${fullName}`);
}

/** Runs one command and shows what it says once it has ended, so that parallel steps stay readable. */
async function step(name: string, command: string): Promise<Result> {
  const started = Date.now();
  const child = spawn(command, { shell: true, env: { ...process.env, FORCE_COLOR: '0' } });
  let output = '';
  child.stdout.on('data', (text: Buffer) => (output += text.toString()));
  child.stderr.on('data', (text: Buffer) => (output += text.toString()));
  const code = await new Promise((resolve) => child.on('close', resolve));
  console.log(`${code === 0 ? '✓' : '✗'} ${name}  ${((Date.now() - started) / 1000).toFixed(1)} s`);
  if (code !== 0) console.log(output);
  return { name, passed: code === 0 };
}

async function oneByOne(...steps: [name: string, command: string][]): Promise<Result[]> {
  const results: Result[] = [];
  for (const [name, command] of steps) results.push(await step(name, command));
  return results;
}

/** Runs the walks on a fresh build, which also checks the types of the whole app. */
async function walk(): Promise<Result[]> {
  const build = await step('build for the walks', 'node tools/build-for-walks.ts');
  return build.passed ? [build, await step('walks', 'playwright test')] : [build];
}

/** What a runner wrote about its tests; nothing when it never got that far. */
function read(file: string): unknown {
  return existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined;
}

rmSync('dist', { recursive: true, force: true }); // an earlier run's builds and counts
// The walks take longest. Only two other things run beside them: specs fail on a machine that is too slow.
const results = (
  await Promise.all([
    walk(),
    oneByOne(
      ['types of sandbox and tools', 'tsc -p tsconfig.node.json'],
      ['names without a caller', 'node tools/check-callers.ts'],
      ['unit specs', 'ng test --watch=false'],
      ['lint', 'eslint .'],
    ),
    oneByOne(
      ['browser specs', 'ng test -c browser --watch=false'],
      ['production build, phones’ projects', 'ng build && node tools/check-phones.ts'],
      ['format', 'prettier --check .'],
    ),
  ])
).flat();

const walks = read('dist/walks.json') as Walks | undefined;
const shaky = walks?.suites.flatMap(shakyWalks) ?? [];
let [passed, failedTests] = [(walks?.stats.expected ?? 0) + shaky.length, walks?.stats.unexpected ?? 0];
for (const file of ['dist/unit.json', 'dist/browser.json']) {
  const specs = read(file) as Specs | undefined;
  passed += specs?.numPassedTests ?? 0;
  failedTests += specs?.numFailedTests ?? 0;
  shaky.push(...(specs?.testResults.flatMap(shakySpecs) ?? []));
}
const failedSteps = results.filter((result) => !result.passed).map(({ name }) => name);
if (failedSteps.length > 0) console.log(`Failed: ${failedSteps.join(', ')}`);
for (const test of shaky) console.log(`Only at the second try: ${test}`);
console.log(`${String(passed)} passed, ${String(Math.max(failedTests, failedSteps.length))} failed`);
process.exitCode = failedSteps.length > 0 ? 1 : 0;
