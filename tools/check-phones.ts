// Finds mistakes in the phones' projects that show without building them. Needs the production build.
import { JSDOM } from 'jsdom';
import { execSync } from 'node:child_process';
import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import capacitor from '../capacitor.config.ts';
import { deployment } from '../src/app/core/config/deployment.ts';
import { nativePlugins } from './native-plugins.ts';

/** The permissions and other entries that the Android and iOS projects must hold, for the app and each plugin. */
const needs: Record<string, readonly string[]> = {
  app: [
    'no backup',
    'INTERNET',
    // The page's own camera and microphone, in a video visit.
    'CAMERA',
    'RECORD_AUDIO',
    'MODIFY_AUDIO_SETTINGS',
    'BLUETOOTH up to 30',
    'NSCameraUsageDescription',
    'NSMicrophoneUsageDescription',
    'audio in the background',
  ],
  '@capacitor-community/camera-preview': ['CAMERA', 'NSCameraUsageDescription'],
  '@capacitor-community/file-opener': [],
  '@capacitor-community/in-app-review': [],
  '@capacitor-community/keep-awake': [],
  '@capacitor-community/native-market': ['looks for itms-apps'], // without it, the call that opens the store never ends
  '@capacitor-community/sqlite': [],
  '@capacitor/app': ['verified links', 'com.apple.developer.associated-domains'],
  '@capacitor/camera': [
    'NSCameraUsageDescription',
    'NSPhotoLibraryAddUsageDescription',
    'NSPhotoLibraryUsageDescription',
  ],
  '@capacitor/device': [],
  '@capacitor/filesystem': ['FileTimestamp C617.1'],
  '@capacitor/keyboard': [],
  '@capacitor/network': ['ACCESS_NETWORK_STATE'],
  '@capacitor/screen-orientation': [],
  '@capawesome-team/capacitor-android-foreground-service': [
    'FOREGROUND_SERVICE',
    'FOREGROUND_SERVICE_MICROPHONE',
    'WAKE_LOCK',
    'POST_NOTIFICATIONS',
    'AndroidForegroundService for microphone until the app ends',
    'NotificationActionBroadcastReceiver',
  ],
  '@capawesome/capacitor-file-picker': ['NSPhotoLibraryUsageDescription', 'FileTimestamp 3B52.1'],
  '@capgo/capacitor-audio-session': [],
  '@capgo/capacitor-inappbrowser': ['CAMERA'],
  '@capgo/capacitor-native-biometric': ['USE_BIOMETRIC', 'NSFaceIDUsageDescription'],
  'capacitor-native-settings': [],
};

type Dictionary = Readonly<Record<string, unknown>>;

const root = join(import.meta.dirname, '..');
const problems: string[] = [];
const read = (file: string) => readFileSync(join(root, file), 'utf8');
const readXml = (text: string) => new JSDOM(text, { contentType: 'text/xml' }).window.document;

function readPlist(file: string): Dictionary {
  const valueOf = (element: Element | undefined): unknown => {
    const children = [...(element?.children ?? [])];
    if (element?.tagName === 'array') return children.map(valueOf);
    if (element?.tagName !== 'dict') return element?.textContent || element?.tagName; // a text, "true" or "false"
    const keys = children.filter(({ tagName }) => tagName === 'key');
    return Object.fromEntries(keys.map((key) => [key.textContent, valueOf(children[children.indexOf(key) + 1])]));
  };
  return valueOf(readXml(read(file)).querySelector('plist > dict') ?? undefined) as Dictionary;
}

function askedOfAndroid(manifest: XMLDocument): string[] {
  const all = (selector: string) => [...manifest.querySelectorAll(selector)];
  const name = (element: Element) => element.getAttribute('android:name')?.split('.').at(-1) ?? '';
  const more = (word: string, value: string | null) => (value ? ` ${word} ${value}` : '');
  return [
    ...all('uses-permission').map((one) => name(one) + more('up to', one.getAttribute('android:maxSdkVersion'))),
    ...all('service').map((one) => {
      const end = one.getAttribute('android:stopWithTask') === 'true' ? ' until the app ends' : '';
      return name(one) + more('for', one.getAttribute('android:foregroundServiceType')) + end;
    }),
    ...all('receiver').map(name),
    ...all('intent-filter').flatMap((one) => (one.getAttribute('android:autoVerify') ? ['verified links'] : [])),
    ...all('application').flatMap((one) => (one.getAttribute('android:allowBackup') === 'false' ? ['no backup'] : [])),
  ];
}

function askedOfIos(info: Dictionary, entitlements: Dictionary): string[] {
  const reasons = readPlist('ios/App/App/PrivacyInfo.xcprivacy')['NSPrivacyAccessedAPITypes'] as {
    readonly NSPrivacyAccessedAPIType: string;
    readonly NSPrivacyAccessedAPITypeReasons: readonly string[];
  }[];
  return [
    ...Object.keys(info).filter((key) => /UsageDescription$|^UIFileSharing|^LSSupportsOpeningDocuments/.test(key)),
    ...((info['LSApplicationQueriesSchemes'] ?? []) as string[]).map((scheme) => `looks for ${scheme}`),
    ...((info['UIBackgroundModes'] ?? []) as string[]).map((mode) => `${mode} in the background`),
    ...Object.keys(entitlements),
    ...reasons.flatMap((one) =>
      one.NSPrivacyAccessedAPITypeReasons.map(
        (reason) => `${one.NSPrivacyAccessedAPIType.replace('NSPrivacyAccessedAPICategory', '')} ${reason}`,
      ),
    ),
  ];
}

/** Notes a problem if the places don't all say the same. */
function expectOne(what: string, places: Dictionary): void {
  if (new Set(Object.values(places)).size > 1) problems.push(`${what} differs: ${JSON.stringify(places)}`);
}

// Checks that the generated parts of the projects fit the installed plugins.
const ownFiles = () =>
  globSync('{android,ios}/**/*.{gradle,swift,xml,plist,pbxproj}', {
    cwd: root,
    exclude: ['**/build', '**/assets', '**/public', '**/config.xml', '**/capacitor-cordova-*'],
  }).map((file) => [file, read(file)] as const);
const before = new Map(ownFiles());
execSync('npx cap sync', { cwd: root, stdio: ['ignore', 'ignore', 'inherit'] });
for (const [file, text] of ownFiles())
  if (before.get(file) !== text) problems.push(`"npx cap sync" has changed ${file}: look at it and commit it`);
const errorPage = (settings: string) =>
  (JSON.parse(read(settings)) as { server?: { errorPath?: string } }).server?.errorPath ?? 'none';
const errorPages = ['android/app/src/main/assets', 'ios/App/App'].map((to) => errorPage(`${to}/capacitor.config.json`));
if (errorPages.join() !== 'update-webview.html,none')
  problems.push(`Only Android may have an error page; now: ${errorPages.join(', ')}`);

// Checks that the Android and iOS projects hold every entry that the app or a plugin needs (`needs`), and no other.
const plugins = new Map([...nativePlugins('android'), ...nativePlugins('ios')]);
const manifest = readXml(read('android/app/src/main/AndroidManifest.xml'));
const info = readPlist('ios/App/App/Info.plist');
const entitlements = readPlist('ios/App/App/App.entitlements');
const asked = new Set([...askedOfAndroid(manifest), ...askedOfIos(info, entitlements)]);
for (const folder of nativePlugins('android').values())
  for (const entry of askedOfAndroid(readXml(readFileSync(join(folder, 'src/main/AndroidManifest.xml'), 'utf8'))))
    asked.add(entry);
for (const plugin of plugins.keys())
  if (!needs[plugin]) problems.push(`${plugin} has no row in ${import.meta.filename}: what does it need?`);
for (const [who, entries] of Object.entries(needs)) {
  if (who !== 'app' && !plugins.has(who)) problems.push(`${who} has a row, but isn't installed`);
  for (const entry of entries) if (!asked.has(entry)) problems.push(`${who} needs "${entry}"; the projects lack it`);
}
const needed = new Set(Object.values(needs).flat());
for (const entry of asked) if (!needed.has(entry)) problems.push(`The projects ask for "${entry}"; nobody needs it`);

// Checks that Android finds every picture, colour, text and style that its files name.
const resources = globSync('android/app/src/main/res/**/*.xml', { cwd: root });
const named = [...resources, 'android/app/src/main/AndroidManifest.xml'].map(read).join('\n');
const defined = new Set([
  ...[...named.matchAll(/<(color|string|style) name="([^"]+)"/g)].map(([, kind = '', name = '']) => `@${kind}/${name}`),
  ...globSync('android/app/src/main/res/*/*.{xml,png}', { cwd: root }).map((file) =>
    file.replace(/^.*\Wres\W(\w+)[^/\\]*\W(\w+)\.\w+$/, '@$1/$2'),
  ),
]);
for (const name of new Set(named.match(/@(?:color|drawable|mipmap|string|style|xml)\/[\w.]+/g)))
  if (!defined.has(name)) problems.push(`Android's files name ${name}; there is none`);

// Checks that iOS explains in both languages what the app needs each permission for.
const catalog = JSON.parse(read('ios/App/App/InfoPlist.xcstrings')) as {
  strings: Record<string, { localizations: Record<string, { stringUnit: { value: string } }> } | undefined>;
};
for (const key of Object.keys(info).filter((key) => key.endsWith('UsageDescription'))) {
  const texts = catalog.strings[key]?.localizations;
  if (!texts?.['vi']?.stringUnit.value) problems.push(`${key} has no Vietnamese text in InfoPlist.xcstrings`);
  expectOne(key, { 'Info.plist': info[key], 'InfoPlist.xcstrings': texts?.['en']?.stringUnit.value });
}

// Checks that app id, link host, version and the oldest phones are the same everywhere.
const gradle = read('android/app/build.gradle');
const xcode = read('ios/App/App.xcodeproj/project.pbxproj');
const inGradle = (key: string) => new RegExp(`${key} "(.+)"`).exec(gradle)?.[1];
/** The value of a setting in Xcode's project; two if those for debug and release differ. */
const inXcode = (key: string) =>
  [...new Set([...xcode.matchAll(new RegExp(`${key} = (.+);`, 'g'))].map(([, value]) => value))].join(' and ');
expectOne('The id of the Android app', {
  'deployment.ts': deployment.ANDROID_APP_ID,
  'capacitor.config.ts': capacitor.appId,
  'build.gradle': inGradle('applicationId'),
});
expectOne('The id of the iOS app', {
  'deployment.ts': deployment.iosBundleId,
  'project.pbxproj': inXcode('PRODUCT_BUNDLE_IDENTIFIER'),
});
expectOne('The host of links', {
  'deployment.ts': deployment.linkDomain,
  'AndroidManifest.xml': manifest.querySelector('[*|host]')?.getAttribute('android:host'),
  'App.entitlements': String(entitlements['com.apple.developer.associated-domains']).replace('applinks:', ''),
});
const oldest = (browser: string) => new RegExp(`^${browser} (.+)$`, 'm').exec(read('.browserslistrc'))?.[1];
expectOne('The oldest WebView', {
  '.browserslistrc': oldest('chrome'),
  'capacitor.config.ts': String(capacitor.android?.minWebViewVersion),
});
expectOne('The oldest iOS', {
  '.browserslistrc': oldest('ios_saf'),
  'project.pbxproj': inXcode('IPHONEOS_DEPLOYMENT_TARGET'),
});
expectOne('The version', { 'build.gradle': inGradle('versionName'), 'project.pbxproj': inXcode('MARKETING_VERSION') });

for (const problem of problems) console.error(problem);
process.exitCode = problems.length > 0 ? 1 : 0;
