import { expect, test as base, type Page } from '@playwright/test';
import axe, { type RunOptions } from 'axe-core';
import { readdirSync, readFileSync } from 'node:fs';
import type { Server } from 'node:http';
import { openPractice } from '../sandbox/practice.ts';
import { startOver, state } from '../sandbox/state.ts';
import { serve } from '../tools/serve.ts';
import { makeOld } from './old-phone.ts';
import { coveredByBars } from './screen.ts';

export { expect };

/** Each worker has an app and a practice of its own; each walk begins with a fresh day. */
export const test = base.extend<{ practice: typeof state; isOldPhone: boolean }, { address: string }>({
  address: [
    async ({}, use, { parallelIndex }) => {
      const { port, servers } = await openBoth(4210 + parallelIndex);
      await use(`http://localhost:${String(port)}`);
      for (const server of servers) server.close();
    },
    { scope: 'worker' },
  ],
  baseURL: ({ address }, use) => use(address),
  isOldPhone: [false, { option: true }],
  context: async ({ context, isOldPhone }, use) => {
    if (isOldPhone) await makeOld(context);
    await use(context);
  },
  practice: [
    async ({}, use) => {
      startOver();
      await use(state);
    },
    { auto: true },
  ],
});

/** The ports may be taken by the walks of another checkout: then tries the next ones. */
async function openBoth(port: number): Promise<{ port: number; servers: Server[] }> {
  const servers = await Promise.allSettled([serve('dist/sandbox', port), openPractice(port + 100)]);
  const open = servers.flatMap((server) => (server.status === 'fulfilled' ? [server.value] : []));
  if (open.length === servers.length) return { port, servers: open };
  for (const server of open) server.close();
  if (port > 9000) throw new Error('No free port for a walk');
  return openBoth(port + 200);
}

/** The first of these time zones where it isn't past 11 PM: a visit in ten minutes must still be today. */
export const awake = (...timeZones: string[]) =>
  timeZones.find((timeZone) => new Date().toLocaleTimeString('sv', { timeZone }) < '23');

/**
 * The button with this name that can be seen. Ionic draws a button inside each `ion-button` and `ion-item`, and that one
 * is found: it has the name, but no text in it.
 */
export const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true });

/** Takes a picture and checks accessibility, but for the rules that a page breaks on purpose: the end of every walk. */
export async function look(page: Page, name: string, ...broken: string[]): Promise<void> {
  // Waits until Ionic has loaded and drawn all visible parts.
  await page.waitForFunction(() => {
    const parts = [...document.querySelectorAll('ion-app *')].filter(({ tagName }) => tagName.startsWith('ION-'));
    return parts.every((part) => part.classList.contains('hydrated') || !part.checkVisibility());
  });
  // Lets animations run: a paused one holds Ionic's sheets in place.
  await page.screenshot({ path: `dist/looks/${name}.png` });
  await expect.poll(() => page.evaluate(coveredByBars)).toEqual([]);
  // Waits, since a button that is just becoming ready has colors in between.
  await expect.poll(() => violations(page, broken)).toEqual([]);
}

declare global {
  interface Window {
    axe: typeof axe;
  }
}

async function violations(page: Page, broken: readonly string[]): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source);
  const options: RunOptions = {
    resultTypes: ['violations'],
    rules: Object.fromEntries(broken.map((rule) => [rule, { enabled: false }])),
  };
  const found = await page.evaluate((options) => window.axe.run(options), options);
  return found.violations.map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join(' ')}`);
}

/** Goes to another address inside the app, as a tap would: a reload would sign out. */
export async function goTo(page: Page, address: string): Promise<void> {
  await page.evaluate((to) => {
    const { ɵrouterPageId: place = 0 } = history.state as { ɵrouterPageId?: number }; // the router numbers the pages
    history.pushState({ ɵrouterPageId: place + 1 }, '', to);
    dispatchEvent(new PopStateEvent('popstate'));
  }, address);
}

export async function setOffline(page: Page, isOffline: boolean): Promise<void> {
  await page.context().setOffline(isOffline);
  // Tells the page where the browser doesn't: on a machine without a network it was offline before.
  await page.evaluate((isOffline) => {
    if (navigator.onLine === isOffline) dispatchEvent(new Event(isOffline ? 'offline' : 'online'));
  }, isOffline);
}

/** Matches the scripts of the app that contain a text: a component's selector, say. */
export function codeOf(text: string): (url: URL) => boolean {
  const scripts = readdirSync('dist/sandbox').filter((file) => file.endsWith('.js'));
  const code = scripts.filter((file) => readFileSync(`dist/sandbox/${file}`, 'utf8').includes(text));
  return ({ pathname }) => code.includes(pathname.slice(1));
}

/** Loses the script that exports this name, as after a new release, until the returned function is called. */
export async function loseCode(page: Page, name: string): Promise<() => Promise<void>> {
  const code = codeOf(`as ${name}`);
  await page.route(code, (route) => route.fulfill({ status: 404 }));
  return () => page.unroute(code);
}

/** Which of these words the page still holds in its memory. */
export async function remembered(page: Page, words: readonly string[]): Promise<string[]> {
  const browser = await page.context().newCDPSession(page);
  const found = new Set<string>();
  let end = ''; // a word may lie across two pieces
  browser.on('HeapProfiler.addHeapSnapshotChunk', ({ chunk }) => {
    for (const word of words) if ((end + chunk).includes(word)) found.add(word);
    end = chunk.slice(-100);
  });
  await browser.send('HeapProfiler.collectGarbage');
  await browser.send('HeapProfiler.takeHeapSnapshot', { reportProgress: false });
  await browser.detach();
  return words.filter((word) => found.has(word));
}

/** Signs in one of the sandbox's people by password, and declines biometrics. */
export async function signIn(page: Page, name: string): Promise<void> {
  await page.goto('/login/login');
  await page.getByRole('button', { name: 'Use my password' }).click();
  await fillIn(page, name);
  await page.getByRole('button', { name: 'Don’t allow' }).click();
}

/** Signs in a parent and opens the first of the questions about the child. */
export async function beginQuestions(page: Page): Promise<void> {
  await signIn(page, 'lars');
  await page.getByText('Mia Holm').click();
  await page.getByRole('button', { name: 'Continue' }).click();
}

export async function fillIn(page: Page, name: string, password = name): Promise<void> {
  const email = page.getByLabel('Email');
  await expect(email).toHaveCount(1); // the page before, which may have this field, too, is gone
  await email.fill(`${name}@example.com`);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
}

/** Sends a form again that is refused again: it mustn't move, and screen readers must be told anew. */
export async function expectSameRefusal(page: Page, send: () => Promise<void>): Promise<void> {
  const problem = page.getByRole('alert');
  const last = await problem.elementHandle();
  const moves = await page.evaluateHandle(() => {
    const moves: PerformanceEntry[] = [];
    new PerformanceObserver((list) => moves.push(...list.getEntries())).observe({ type: 'layout-shift' });
    return moves;
  });
  await send();
  await last.waitForElementState('hidden'); // a new notice comes in its place
  await expect(problem).toBeVisible();
  await page.waitForTimeout(100); // the browser reports a move a moment later
  expect(await moves.evaluate(({ length }) => length)).toBe(0);
}

/**
 * Opens a form of the practice and waits until the app knows that it is there: from then on the patient may be silent
 * for an hour.
 */
export async function openForm(page: Page, title: string): Promise<void> {
  const isReported = page.evaluate(
    () =>
      new Promise<null>((resolve) => {
        addEventListener('message', ({ data }) => {
          if ((data as { action?: unknown } | null)?.action === 'openSucceed') resolve(null);
        });
      }),
  );
  await page.getByRole('button', { name: `Start: ${title}` }).click();
  await isReported;
  await expect(page.locator('ion-loading')).toHaveCount(0);
}

/** Needs the settings screen. */
export async function chooseVietnamese(page: Page): Promise<void> {
  await page.locator('ion-select').click();
  await page.getByRole('radio', { name: 'Tiếng Việt' }).click();
  await page.getByRole('button', { name: 'Select' }).click();
  await page.getByRole('button', { name: 'Done' }).click();
}
