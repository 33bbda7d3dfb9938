// Runs before `npm start` and `npm test`, under whatever Node the machine has: plain JavaScript, no packages.
import { execFileSync, spawnSync } from 'node:child_process';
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

/** Installs Debian's packages where that is allowed, else Playwright's own browser. */
function installChromium() {
  const isDebian = existsSync('/etc/os-release') && /^ID=debian$/m.test(readFileSync('/etc/os-release', 'utf8'));
  const isRoot = process.getuid?.() === 0;
  const missing = findChromium() ? [] : ['chromium', 'fonts-liberation'];
  if (!findBrowser(headlessShell)) missing.push(headlessShell);
  if (isDebian && (isRoot || find('sudo')) && missing.length > 0) {
    console.log('Installing Chromium for the walks in the browser …');
    const apt = (/** @type {string[]} */ ...args) =>
      isRoot ? run('apt-get', ...args) : run('sudo', 'apt-get', ...args);
    try {
      apt('update', '-qq');
      apt('install', '-y', '-qq', '--no-install-recommends', ...missing);
    } catch {
      // Goes on without the packages: not everybody may use sudo. The command itself has said what is wrong.
    }
  }
  if (!findChromium()) installPlaywrightsChromium();
}

/** Does nothing if Playwright has its browser already, and the system has the libraries for it. */
function installPlaywrightsChromium() {
  try {
    run('npx', 'playwright', 'install', 'chromium');
    if (!startsPlaywrightsChromium()) run('npx', 'playwright', 'install-deps', 'chromium'); // may ask for a password
  } catch {
    console.error('The walks need Chromium, which couldn’t be installed: install it, or say in CHROMIUM where it is.');
    process.exit(1);
  }
}

/** Whether Playwright's browser can take a picture of an empty page: on a bare Ubuntu it can't. */
function startsPlaywrightsChromium() {
  const picture = ['playwright', 'screenshot', '--channel=chromium', 'about:blank', 'dist/browser.png'];
  return spawnSync('npx', picture, { cwd: root, shell: process.platform === 'win32' }).status === 0;
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  installPackages();
  checkNode();
  if (process.argv.includes('--browser')) installChromium();
}
