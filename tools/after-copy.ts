// Runs each time that Capacitor has copied the app into a phone's project (`npx cap sync`).
import { readFileSync, writeFileSync } from 'node:fs';

// Android phones whose WebView is too old for the app open a page that says what to update. Only Android's copy of the
// settings names it: an iPhone would open it after every page load that was canceled.
if (process.env['CAPACITOR_PLATFORM_NAME'] === 'android') {
  const file = 'android/app/src/main/assets/capacitor.config.json';
  const settings = JSON.parse(readFileSync(file, 'utf8')) as object;
  writeFileSync(file, JSON.stringify({ ...settings, server: { errorPath: 'update-webview.html' } }, null, 2));
}
