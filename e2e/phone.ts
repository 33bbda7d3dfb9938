import type { OpenWebViewOptions } from '@capgo/capacitor-inappbrowser';
import { DatabaseSync, type SQLInputValue } from 'node:sqlite';
import type { state } from '../sandbox/state.ts';
import { type PretendedPhone, pretendPhone } from '../src/app/base/native/pretended-phone.testing.ts';
import { nativeCalls, type System } from '../tools/native-plugins.ts';
import { type Access, opens, openWindows, type PhoneWindows } from './phone-windows.ts';
import { coverEdges, type Screen } from './screen.ts';
import { expect, test as walk } from './walk.ts';

declare const pretendedPhone: PretendedPhone;
declare const askPhone: (name: string, options: unknown) => Promise<Reply>;

/** What a plugin answers, or why it refuses. */
interface Reply {
  readonly answer?: unknown;
  readonly refusal?: { readonly message: string; readonly code?: string };
}

/** What a plugin answers: a value, or a function of the options. */
type Answers = Record<string, unknown>;

export interface Phone extends Screen, Pick<PhoneWindows, 'allowed' | 'refused' | 'questions'> {
  /** What the app has asked the plugins for, by "Plugin.method". */
  readonly calls: { readonly name: string; readonly options: unknown }[];
  /** By "Plugin.method"; what isn't named answers nothing. A walk may change them. */
  readonly answers: Answers;
  /** Its files in Base64, by address. A folder is there as long as a file lies in it. */
  readonly files: Map<string, string>;
  count(name: string): number;
  /** Starts the app, by a link if there is one. */
  start(link?: string): Promise<void>;
  /**
   * Starts the app that the phone has closed by itself. Then it names the last link, though nobody has tapped it now.
   * Android has closed all, and also reports the link again; an iPhone has ended only the page.
   */
  startAgain(): Promise<void>;
  /** Sends the app an event of a plugin, such as "App.appUrlOpen", which waits until the app listens. */
  report(event: string, data: unknown): Promise<void>;
  /** The patient goes to another app, or back to this one. */
  leaveApp(): Promise<void>;
  returnToApp(): Promise<void>;
  /** The web page in a window over the app. It gets the back key first, unless it is hidden. */
  readonly webPage: OpenWebViewOptions | undefined;
  pressBack(): Promise<void>;
}

const agents = {
  android:
    'Mozilla/5.0 (Linux; Android 15; Pixel 7; wv) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/130.0.0.0 Mobile Safari/537.36',
  ios: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148',
};
/** The answers of a phone with biometrics: a fingerprint, or on iOS a face. */
const phones: Record<System, Answers> = {
  android: {
    'Device.getInfo': { operatingSystem: 'android', osVersion: '15', model: 'Pixel 7' },
    'NativeBiometric.isAvailable': { isAvailable: true, strongBiometryIsAvailable: true, biometryType: 3 },
  },
  ios: {
    'AudioSession.currentOutputs': { outputs: [] },
    'Device.getInfo': { operatingSystem: 'ios', osVersion: '18', model: 'iPhone15,2' },
    'NativeBiometric.isAvailable': { isAvailable: true, strongBiometryIsAvailable: true, biometryType: 2 },
  },
};
/** Without it the app takes 0 as Android's margin, which is right: the camera lies in the same view. */
const mayBeMissing = ['AndroidInsets.getAppliedMargins'];

/**
 * A walk on a phone: the plugins do what their native sources declare for this system. A call that a real phone would
 * refuse fails the walk.
 */
export const test = walk.extend<{ system: System; phone: Phone }>({
  system: ['android', { option: true }],
  userAgent: ({ system }, use) => use(agents[system]),
  phone: [
    async ({ page, system, practice }, use) => {
      practice.answersAfterMs = 50; // a real one is never as quick as the phone
      const known = nativeCalls(system).add('SystemBars.setStyle'); // comes with Capacitor itself
      const missing: string[] = [];
      const calls: Phone['calls'] = [];
      let webPage: OpenWebViewOptions | undefined;
      const report: Phone['report'] = async (event, data) => {
        if (event === 'App.appUrlOpen')
          await page.waitForFunction((event) => pretendedPhone.listeners.some((one) => one.event === event), event);
        await page.evaluate(
          ([event, data]) => {
            pretendedPhone.report(event, data);
          },
          [event, data] as const,
        );
      };
      const loadPage = async () => {
        await page.goto('about:blank');
        await page.goto('/');
      };
      const start: Phone['start'] = async (url) => {
        answers['App.getLaunchUrl'] = { url };
        await loadPage();
        if (url !== undefined) await report('App.appUrlOpen', { url });
      };
      const { tell, open, ask, changeSettings, allowed, refused, questions } = await openWindows(page, system);
      const stateOf = (access: Access) => (allowed.has(access) ? 'granted' : 'prompt');
      const frame = page.getByTitle('web page');
      const closeWebPage = async () => {
        webPage = undefined;
        await frame.evaluate((window) => {
          window.remove();
        });
        await tell('form', false);
        await report('CapgoInAppBrowser.closeEvent', { id: 'web page' });
      };
      /** The page runs on while it is hidden. */
      const hideWebPage = (isHidden: boolean) => async () => {
        if (!webPage) throw new Error('WebView is not initialized');
        await frame.evaluate((window, isHidden) => window.toggleAttribute('hidden', isHidden), isHidden);
        await tell('form', !isHidden);
      };
      const files: Phone['files'] = new Map();
      const answers: Answers = {
        'App.getInfo': { version: '1.1.0' },
        'Camera.checkPermissions': () => ({ camera: stateOf('camera'), photos: stateOf('photos') }),
        'Camera.requestPermissions': ({ permissions }: { permissions: Access[] }) => ask(permissions),
        'CameraPreview.start': async () => {
          await ask(['camera']);
          if (!allowed.has('camera')) throw new Error('Camera permission denied');
        },
        'ForegroundService.checkPermissions': () => ({ display: stateOf('notifications') }),
        'ForegroundService.requestPermissions': () => ask(['notifications']),
        'NativeSettings.open': changeSettings,
        'Device.getId': { identifier: 'phone' },
        'Network.getStatus': { connected: true },
        ...phones[system],
        ...database(system),
        ...storage(files),
        'CapgoInAppBrowser.openWebView': async (options: OpenWebViewOptions) => {
          webPage = options;
          await page.evaluate(coverWithPage, options.url);
          await tell('form', true);
          return { id: 'web page' };
        },
        'CapgoInAppBrowser.hide': hideWebPage(true),
        'CapgoInAppBrowser.show': hideWebPage(false),
        'CapgoInAppBrowser.close': () => webPage && closeWebPage(),
      };
      const call = (name: string, options: unknown) => {
        calls.push({ name, options });
        if (!known.has(name)) {
          missing.push(name);
          throw Object.assign(new Error(`"${name}" is not implemented on ${system}`), { code: 'UNIMPLEMENTED' });
        }
        const answer = () => {
          const given = answers[name];
          return typeof given === 'function' ? (given as (options: unknown) => unknown)(options) : given;
        };
        const window = opens[name];
        return window ? open(window, answer) : answer();
      };
      await page.exposeFunction('askPhone', async (name: string, options: unknown): Promise<Reply> => {
        try {
          return { answer: await call(name, options) };
        } catch (failure) {
          const { message, code } = failure as NodeJS.ErrnoException;
          return { refusal: { message, ...(code && { code }) } };
        }
      });
      await page.addInitScript(
        `(${String(pretendPhone)})({ system: '${system}', answers: ${String(answerOrRefuse)} })`,
      );
      await use({
        ...(await coverEdges(page, system)),
        calls,
        answers,
        allowed,
        refused,
        questions,
        files,
        start,
        startAgain: () => {
          const { url } = (answers['App.getLaunchUrl'] ?? {}) as { url?: string };
          return system === 'android' ? start(url) : loadPage();
        },
        count: (name) => calls.filter((call) => call.name === name).length,
        report,
        leaveApp: () => tell('otherApp', true),
        returnToApp: () => tell('otherApp', false),
        get webPage() {
          return webPage;
        },
        pressBack: async () => {
          if (!(await frame.isVisible())) await page.evaluate(() => document.dispatchEvent(new Event('backbutton')));
          else if (!webPage?.disableGoBackOnNativeApplication) await closeWebPage();
        },
      });
      expect(missing.filter((name) => !mayBeMissing.includes(name))).toEqual([]);
    },
    { auto: true },
  ],
});

/** Runs in the page, which an error thrown outside would reach without its code. */
async function answerOrRefuse(name: string, options: unknown): Promise<unknown> {
  const { answer, refusal } = await askPhone(name, options);
  if (refusal) throw Object.assign(new Error(), refusal);
  return answer;
}

/** Which letters the app wants for clock and battery. */
export function letters({ calls }: Phone): 'light' | 'dark' {
  const { options } = calls.findLast(({ name }) => name === 'SystemBars.setStyle') ?? {};
  return (options as { style?: string } | undefined)?.style === 'DARK' ? 'light' : 'dark';
}

/** A link as in the practice's mail: it signs somebody in, once. */
export function linkFor(name: string, { users, linkKeys }: typeof state, address = ''): string {
  const key = `key-of-${name}`;
  const user = users.find(({ email }) => email === `${name}@example.com`);
  if (user) linkKeys.set(key, user);
  return `${address}/zuna/login/authorize?key=${key}`;
}

/** The phone's own database, in memory; like the phone, it keeps its connection when the page starts again. */
function database(system: System): Answers {
  const sqlite = new DatabaseSync(':memory:');
  let isConnected = false;
  const connect = (shouldConnect: boolean) => () => {
    if (isConnected === shouldConnect)
      throw new Error(shouldConnect ? 'Connection tarnel already exists' : 'No available connection');
    isConnected = shouldConnect;
  };
  interface Statement {
    readonly statement: string;
    readonly values: SQLInputValue[];
  }
  return {
    'CapacitorSQLite.createConnection': connect(true),
    'CapacitorSQLite.closeConnection': connect(false),
    'CapacitorSQLite.execute': ({ statements }: { statements: string }) => {
      sqlite.exec(statements);
    },
    'CapacitorSQLite.run': ({ statement, values }: Statement) => {
      sqlite.prepare(statement).run(...values);
    },
    'CapacitorSQLite.query': ({ statement, values }: Statement) => {
      const rows = sqlite.prepare(statement).all(...values);
      return { values: system === 'ios' ? [{ ios_columns: ['value'] }, ...rows] : rows };
    },
  };
}

/** The calls for files. Like a phone, it refuses to read, open or delete what isn't there. */
function storage(files: Phone['files']): Answers {
  interface Place {
    readonly directory: string;
    readonly path: string;
  }
  const addressOf = ({ directory, path }: Place) => `file:///${directory}${path}`;
  const find = (start: string) => {
    const found = [...files.keys()].filter((address) => address === start || address.startsWith(`${start}/`));
    if (found.length === 0) throw new Error(`${start} does not exist`);
    return found;
  };
  const remove = (place: Place) => {
    for (const address of find(addressOf(place))) files.delete(address);
  };
  return {
    'Filesystem.stat': (place: Place) => void find(addressOf(place)),
    'Filesystem.deleteFile': remove,
    'Filesystem.rmdir': remove,
    'Filesystem.writeFile': ({ data, ...place }: Place & { readonly data: string }) => {
      files.set(addressOf(place), data);
      return { uri: addressOf(place) };
    },
    'FileOpener.open': ({ filePath }: { readonly filePath: string }) => void find(filePath),
  };
}

/** Shows a web page above all else, alerts included. It talks to the app as on a phone. */
function coverWithPage(url: string): void {
  const frame = document.createElement('iframe');
  Object.assign(frame, { src: url, title: 'web page' });
  frame.style =
    'position: fixed; inset: 0; z-index: 2147483647; width: 100%; height: 100%; border: 0; background: white';
  document.documentElement.append(frame);
  addEventListener('message', ({ source, data }) => {
    if (source !== frame.contentWindow) return;
    pretendedPhone.report('CapgoInAppBrowser.messageFromWebview', { id: 'web page', ...(data as object) });
  });
}
