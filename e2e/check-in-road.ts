import type { Page, Request, Route } from '@playwright/test';
import { fillIn } from './walk.ts';

/** How a request can go wrong. */
const faults = {
  '500': (route: Route) => route.fulfill({ status: 500 }),
  '503': (route: Route) => route.fulfill({ status: 503 }),
  '404': (route: Route) => route.fulfill({ status: 404 }),
  'no answer': (route: Route) => route.abort(),
  'too slow': () => undefined,
  'cut off': async (route: Route) => {
    const request = route.request();
    const [method, headers, body] = [request.method(), await request.allHeaders(), request.postData()];
    const answer = await fetch(request.url(), { method, headers, body });
    const text = await answer.text();
    const contentType = answer.headers.get('content-type') ?? '';
    await route.fulfill({ status: answer.status, contentType, body: text.slice(0, text.length / 2) });
  },
  'empty answer': (route: Route) => route.fulfill({ status: 200 }),
} as const;
export type Fault = keyof typeof faults;
export const faultNames = Object.keys(faults) as Fault[];

export interface Outcome {
  /** While the request goes wrong: the patient is checked in, told why not, or neither. */
  readonly result: 'goal' | 'words' | 'neither';
  readonly words: readonly string[];
  /** Whether the patient gets checked in by trying again, once the request works. */
  readonly arrives: boolean;
  /** Whether the password had to be typed again. */
  readonly typedAgain: boolean;
}

/** Buttons on the way to the check-in, in order. The password is typed after the second one. */
const taps = ['Sign in', 'Use my password', 'Don’t allow', 'Check in', 'Yes, check me in'];
const secondTries = ['Try again', 'Start again', 'OK', 'Dismiss'];

/** For example "GET /portal/v1/…". */
export const nameOf = (request: Request) => `${request.method()} ${new URL(request.url()).pathname}`;

/** Stands for all scripts that the app loads from one tap on: their own names change with each build. */
const partsAfter = (tap: string) => `parts of the app after "${tap}"`;
export const lateParts = ['Sign in', 'Use my password', 'the password', 'Don’t allow', 'Check in'].map(partsAfter);

/** Maya starts the app, signs in and checks in for her next appointment, while one request goes wrong each time. */
export async function walkToCheckIn(page: Page, broken: string, fault: Fault): Promise<Outcome> {
  const patient = new Patient(page);
  const isBroken = (name: string) =>
    name === broken || (name.includes('/chunk-') && [...patient.tapped].some((tap) => partsAfter(tap) === broken));
  const breakIt = (route: Route) => (isBroken(nameOf(route.request())) ? faults[fault](route) : route.fallback());
  await page.route('**/*', breakIt);
  if (fault === 'too slow') await page.clock.install();
  await page.goto('/', { waitUntil: 'commit' });
  await patient.walk(taps, () => (fault === 'too slow' ? page.clock.fastForward(31_000) : undefined));
  const hasArrived = await patient.hasArrived();
  const words = [...patient.words];

  await page.unroute('**/*', breakIt);
  for (let tries = 0; tries < 4 && !(await patient.hasArrived()); tries++)
    await patient.walk([...taps, ...secondTries]);
  return {
    result: hasArrived ? 'goal' : words.length > 0 ? 'words' : 'neither',
    words,
    arrives: await patient.hasArrived(),
    typedAgain: patient.timesTyped > 1,
  };
}

/** Taps a button once, waits for what follows, and reads what the app says. */
class Patient {
  readonly words = new Set<string>();
  readonly tapped = new Set<string>();
  timesTyped = 0;
  /** How often in a row there was nothing to do on the page. */
  private vainLooks = 0;
  private readonly page: Page;

  constructor(page: Page) {
    this.page = page;
    // The browser's own dialogs: the app uses them when it can't load its own.
    page.on('dialog', (dialog) => {
      this.words.add(dialog.message());
      void dialog.dismiss();
    });
  }

  hasArrived(): Promise<boolean> {
    return this.page.locator('kpt-dashboard').getByText('Checked in').isVisible();
  }

  /** Goes on until the appointment is checked in, or nothing more happens. */
  async walk(buttons: readonly string[], whileWaiting?: () => unknown): Promise<void> {
    const left = new Set(buttons.toReversed());
    this.vainLooks = 0;
    for (let turn = 1; !(await this.hasArrived()) && this.isPatient(); turn++) {
      await this.read();
      if (await this.goOn(left)) this.vainLooks = 0;
      else await this.page.waitForTimeout(200);
      this.vainLooks += 1;
      if (turn % 10 === 0) await whileWaiting?.();
    }
  }

  private isPatient(): boolean {
    return this.vainLooks < (this.words.size > 0 ? 15 : 60);
  }

  private async goOn(left: Set<string>): Promise<boolean> {
    const password = this.page.getByLabel('Password', { exact: true }).filter({ visible: true });
    // The field may go meanwhile.
    const isEmpty = async () => (await password.inputValue({ timeout: 500 }).catch(() => null)) === '';
    if ((await password.count()) === 1 && (await isEmpty())) {
      this.timesTyped += 1;
      this.tapped.add('the password');
      await fillIn(this.page, 'maya');
      return true;
    }
    for (const name of left) {
      // The button on top comes last in the page. "Check in" goes on with the appointment's name.
      const named = this.page.getByRole('button', { name: new RegExp(`^${name}(: |$)`) });
      const buttons = await named.filter({ visible: true }).all();
      for (const button of buttons.reverse()) {
        const isTapped = await button.click({ timeout: 500 }).then(
          () => true,
          () => false, // disabled or covered
        );
        if (!isTapped) continue;
        this.tapped.add(name);
        if (name === 'Start again') this.timesTyped = 0; // the app has said that this ends the session
        return left.delete(name);
      }
    }
    return false;
  }

  private async read(): Promise<void> {
    const said = await this.page.evaluate(() =>
      [...document.querySelectorAll('ion-toast, ion-alert, kpt-notice, [role=alert]')]
        .filter((element) => element.checkVisibility({ visibilityProperty: true, opacityProperty: true }))
        .map((element) => (element.shadowRoot ?? element).textContent.replace(/\s+/g, ' ').trim()),
    );
    for (const text of said) if (text && !text.includes('Biometrics')) this.words.add(text);
  }
}
