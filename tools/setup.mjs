// Runs before `npm start` and `npm test`, under whatever Node the machine has: plain JavaScript, no packages.
import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { delimiter, dirname, join } from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';

const root = dirname(dirname(fileURLToPath(import.meta.url)));
const run = (/** @type {string} */ command, /** @type {string[]} */ ...args) =>
  execFileSync(command, args, { cwd: root, stdio: 'inherit', shell: process.platform === 'win32' });

/** The path of the first of these programs that is installed. */
function find(/** @type {string[]} */ ...names) {
  const folders = (process.env['PATH'] ?? '').split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find((file) => existsSync(file));
}

/** The same, or the setting CHROMIUM if there is one. Where neither is, Playwright starts its own browser. */
const findBrowser = (/** @type {string[]} */ ...names) => process.env['CHROMIUM'] || find(...names);

/** The whole browser: it also shows video. */
export const findChromium = () => findBrowser('chromium', 'chromium-browser', 'google-chrome');

const headlessShell = 'chromium-headless-shell';

/** Chromium without windows and video, where there is one: it starts the app in less than half the time. */
export const findQuickChromium = () => findBrowser(headlessShell) ?? findChromium();

function installPackages() {
  const stamp = join(root, 'node_modules', '.installed');
  const lock = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return;
  console.log('Installing packages …');
  run('npm', 'ci', '--no-audit', '--no-fund');
  writeFileSync(stamp, lock);
}

function checkNode() {
  const bundled = join(root, 'node_modules', '.bin', 'node');
  if (existsSync(bundled)) return;
  const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
  if (major > 24 || (major === 24 && minor >= 15)) return;
  console.error(`This app needs Node 24.15 or later; this is ${process.versions.node}.`);
  process.exit(1);
}

function installChromium() {
  const isDebian = existsSync('/etc/os-release') && /^ID=debian$/m.test(readFileSync('/etc/os-release', 'utf8'));
  const missing = findChromium() ? [] : ['chromium', 'fonts-liberation'];
  if (isDebian && !findBrowser(headlessShell)) missing.push(headlessShell); // other systems go without it
  if (missing.length === 0) return;
  if (!find('apt-get')) {
    installPlaywrightsChromium();
    return;
  }
  console.log('Installing Chromium for the walks in the browser …');
  const sudo = process.getuid?.() === 0 ? [] : ['sudo'];
  const apt = (/** @type {string[]} */ ...args) => {
    const [command = '', ...rest] = [...sudo, 'apt-get', ...args];
    run(command, ...rest);
  };
  apt('update', '-qq');
  apt('install', '-y', '-qq', '--no-install-recommends', ...missing);
}

/** For a Mac, say. Does nothing if Playwright has its browser already. */
function installPlaywrightsChromium() {
  try {
    run('npx', 'playwright', 'install', 'chromium');
  } catch {
    console.error('The walks need Chromium, which couldn’t be downloaded: install it, or say in CHROMIUM where it is.');
    process.exit(1);
  }
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  installPackages();
  checkNode();
  if (process.argv.includes('--browser')) installChromium();
}
