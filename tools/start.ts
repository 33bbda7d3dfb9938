import { spawn } from 'node:child_process';
import { openPractice } from '../sandbox/practice.ts';
import { state } from '../sandbox/state.ts';

await openPractice(4300).catch((failure: unknown) => {
  console.error('The practice can’t start. Is the app running already?', String(failure));
  process.exit(1);
});

// Uses this very Node: the machine's own may be too old, and on Windows `ng` is no program.
const app = spawn(process.execPath, ['node_modules/@angular/cli/bin/ng.js', 'serve', '--port', '4200'], {
  stdio: ['inherit', 'pipe', 'inherit'],
});
let isServing = false;
let silence: NodeJS.Timeout | undefined;
app.stdout.pipe(process.stdout);
app.stdout.on('data', awaitSilence);
app.on('exit', (code) => process.exit(code ?? 0));
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => app.kill());

/** Runs `welcome` when the build has printed its addresses and is silent, so that the welcome stands last. */
function awaitSilence(text: Buffer): void {
  isServing ||= text.includes('Local:');
  clearTimeout(silence);
  if (!isServing) return;
  silence = setTimeout(() => {
    app.stdout.off('data', awaitSilence);
    welcome();
  }, 1500);
}

function welcome(): void {
  const people = state.users.map(
    ({ email, password, about }) => `  ${email.padEnd(20)} ${password.padEnd(10)} ${about}`,
  );
  console.log(`
The app:       http://localhost:4200
The practice:  http://localhost:4300, with its mails, video visits and switches

Who can sign in ("Sign in", then "Use my password"):
  ${'e-mail'.padEnd(20)} ${'password'.padEnd(10)} who
${people.join('\n')}
`);
}
