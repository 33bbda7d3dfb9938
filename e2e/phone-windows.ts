import type { Page } from '@playwright/test';
import { wait } from '../src/app/base/helpers/wait.ts';
import type { PretendedPhone } from '../src/app/base/native/pretended-phone.testing.ts';
import type { System } from '../tools/native-plugins.ts';

declare const pretendedPhone: PretendedPhone;
declare const askForDevices: (access: Access[]) => Promise<Access[]>;

/** What a phone asks its owner to allow. */
export type Access = 'microphone' | 'camera' | 'photos' | 'notifications';

/**
 * What the page hears, in this order, when the phone opens a window of its own over it. At "answer" the plugin answers.
 * Behind a question the page stays visible.
 */
const windows = {
  question: {
    android: 'pause blur answer active resume focus',
    ios: 'inactive answer active',
  },
  files: {
    android: 'pause blur inactive hidden answer active resume focus visible',
    ios: 'hidden answer visible',
  },
  document: {
    android: 'answer pause blur inactive hidden active resume focus visible',
    ios: 'hidden visible answer',
  },
  otherApp: {
    android: 'pause blur inactive hidden answer active resume focus visible',
    ios: 'inactive pause hidden answer resume active visible',
  },
  form: {
    android: 'blur answer focus',
    ios: 'answer',
  },
} satisfies Record<string, Record<System, string>>;
type PhoneWindow = keyof typeof windows;
/** The calls that always open a window. Those for a permission do so only if the phone has to ask. */
export const opens: Readonly<Record<string, PhoneWindow>> = {
  'NativeBiometric.verifyIdentity': 'question',
  'NativeBiometric.getSecureData': 'question',
  'InAppReview.requestReview': 'question',
  'FilePicker.pickFiles': 'files',
  'FilePicker.pickImages': 'files',
  'FileOpener.open': 'document',
  'NativeSettings.open': 'otherApp',
  'NativeMarket.openStoreListing': 'otherApp',
};

/** How long the patient looks at a window of the phone. */
const lookMs = 100;

export interface PhoneWindows {
  /** What the patient has allowed already: nothing at first, so the phone asks. */
  readonly allowed: Set<Access>;
  /** What the patient refuses when the phone asks, and leaves off in its settings. All else they allow. */
  readonly refused: Set<Access>;
  /** What it has asked for so far: "microphone camera" is one question for both. */
  readonly questions: readonly string[];
  /** Tells the page what happens around a window: all up to its answer, or all after it. */
  readonly tell: (window: PhoneWindow, isOpen: boolean) => Promise<void>;
  /** Opens a window, which answers once the patient has looked at it. */
  readonly open: <T>(window: PhoneWindow, answer: () => T) => Promise<T>;
  /** Asks the patient to allow what they haven't allowed yet. */
  readonly ask: (wanted: readonly Access[]) => Promise<void>;
  /** In the phone's settings the patient allows what they refuse no longer. An iPhone ends the app for that. */
  readonly changeSettings: () => Promise<void>;
}

/** The windows that a phone opens over the app. */
export async function openWindows(page: Page, system: System): Promise<PhoneWindows> {
  const tell: PhoneWindows['tell'] = async (window, isOpen) => {
    const signs = windows[window][system].split('answer')[isOpen ? 0 : 1] ?? '';
    // The page may be gone by now.
    for (const sign of signs.split(' ').filter(Boolean)) await page.evaluate(hear, sign).catch(() => undefined);
  };
  let lastWindow: Promise<unknown> = Promise.resolve();
  const open: PhoneWindows['open'] = async (window, answer) => {
    const isAnswered = lastWindow.then(async () => {
      await tell(window, true);
      await wait(lookMs);
      return answer();
    });
    lastWindow = Promise.allSettled([isAnswered])
      .then(() => wait(lookMs)) // the page gets the answer first
      .then(() => tell(window, false));
    return isAnswered;
  };
  const allowed: PhoneWindows['allowed'] = new Set();
  const refused: PhoneWindows['refused'] = new Set();
  const questions: string[] = [];
  const answered = new Set<Access>();
  const ask: PhoneWindows['ask'] = async (wanted) => {
    // An iPhone asks once. Android opens its window each time, and closes it at once if it may ask no more.
    const isAsking = wanted.some((one) => !allowed.has(one) && (system === 'android' || !answered.has(one)));
    if (!isAsking) return;
    questions.push(wanted.join(' '));
    await open('question', () => {
      for (const one of wanted) {
        answered.add(one);
        if (!refused.has(one)) allowed.add(one);
      }
    });
  };
  const changeSettings = async () => {
    const switchedOn = [...answered].filter((one) => !allowed.has(one) && !refused.has(one));
    for (const one of switchedOn) allowed.add(one);
    if (system === 'ios' && switchedOn.length > 0) await page.goto('about:blank');
  };
  await page.exposeFunction('askForDevices', async (wanted: Access[]) => {
    await ask(wanted);
    return [...allowed];
  });
  await page.addInitScript(guardDevices);
  page.on('popup', () => void open('otherApp', () => undefined)); // the phone's browser
  return { allowed, refused, questions, tell, open, ask, changeSettings };
}

/** Makes the page notice what happens to it. */
function hear(sign: string): void {
  switch (sign) {
    case 'active':
    case 'inactive':
      pretendedPhone.report('App.appStateChange', { isActive: sign === 'active' });
      break;
    case 'hidden':
    case 'visible':
      Object.defineProperties(document, {
        hidden: { configurable: true, value: sign === 'hidden' },
        visibilityState: { configurable: true, value: sign },
      });
      document.dispatchEvent(new Event('visibilitychange'));
      break;
    case 'blur':
    case 'focus':
      dispatchEvent(new Event(sign));
      break;
    default:
      document.dispatchEvent(new Event(sign));
  }
}

/** Lets the page open only the devices that the patient allows, and hides the names of the others. */
function guardDevices(): void {
  const { mediaDevices } = navigator as Partial<Navigator>;
  if (!mediaDevices) return; // an empty page
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  const list = mediaDevices.enumerateDevices.bind(mediaDevices);
  mediaDevices.getUserMedia = async (wanted = {}) => {
    const access: Access[] = [];
    if (wanted.audio) access.push('microphone');
    if (wanted.video) access.push('camera');
    const allowed = await askForDevices(access);
    if (!access.every((one) => allowed.includes(one))) throw new DOMException('Permission denied', 'NotAllowedError');
    return open(wanted);
  };
  mediaDevices.enumerateDevices = async () => {
    const allowed = await askForDevices([]);
    const isNamed = ({ kind }: MediaDeviceInfo) => allowed.includes(kind === 'videoinput' ? 'camera' : 'microphone');
    const unnamed = (device: MediaDeviceInfo) => Object.defineProperty(device, 'label', { value: '' });
    return (await list()).map((device) => (isNamed(device) ? device : unnamed(device)));
  };
}
