// Builds the app for the walks, into `dist/sandbox`, unless that already holds the app as it is now.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, globSync, readFileSync, writeFileSync } from 'node:fs';

/** What goes into a build. The lock file stands for the libraries. */
const sources = [
  'src/**/*.*',
  'public/**/*.*',
  'sandbox/card-processor/*.js',
  '{angular,tsconfig,tsconfig.app,package-lock}.json',
  '.browserslistrc',
];
/** Says what the build was made from. Each `ng build` deletes it, with the rest of the folder. */
const label = 'dist/sandbox/made-from';

const hash = createHash('sha256');
for (const file of globSync(sources, { exclude: ['**/*.spec.ts'] }).sort())
  hash.update(file).update(readFileSync(file));
const now = hash.digest('hex');

if (!existsSync(label) || readFileSync(label, 'utf8') !== now) {
  const build = ['node_modules/@angular/cli/bin/ng.js', 'build', '-c', 'sandbox'];
  const { status } = spawnSync(process.execPath, build, { stdio: 'inherit' });
  if (status === 0) writeFileSync(label, now);
  process.exitCode = status ?? 1;
}
