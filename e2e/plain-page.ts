import type { Page } from '@playwright/test';
import { readFileSync } from 'node:fs';

declare global {
  interface Window {
    told: string[];
  }
}

/** Places HTML with our elements on an empty page. A sign-in page defines them three seconds after it is shown. */
export async function place(page: Page, html: string): Promise<void> {
  await page.clock.install();
  await page.goto('/login/email-sent');
  await page.getByRole('button', { name: 'Back' }).waitFor();
  await page.clock.fastForward(3000);
  await page.waitForFunction(() => customElements.get('tarnel-editor'), null, { timeout: 30_000 });
  await page.evaluate((html) => {
    document.body.innerHTML = `<main style="height: 100vh; overflow: auto; padding: 24px">${html}</main>`;
    window.told = [];
    const isOurOwn = (name: string) => ['element', 'component', 'event'].includes(name);
    // eslint-disable-next-line @typescript-eslint/unbound-method -- called on its element below
    const dispatch = EventTarget.prototype.dispatchEvent;
    EventTarget.prototype.dispatchEvent = function (event) {
      if (event instanceof CustomEvent && this instanceof HTMLElement && this.localName.startsWith('tarnel-')) {
        const detail = JSON.stringify(event.detail, (name, value: unknown) => (isOurOwn(name) ? undefined : value));
        window.told.push(`${this.id} ${event.type} ${detail}`);
      }
      return dispatch.call(this, event);
    };
  }, html);
}

/** Places the example from the README for hosts. */
export async function placeExample(page: Page): Promise<void> {
  const text = readFileSync('src/data-controls/README.md', 'utf8');
  await place(page, '');
  await page.evaluate(`(async () => { ${/```js\n(.*?)```/s.exec(text)?.[1] ?? ''} })()`);
}

/** The elements' events: id, name and detail. */
export const readTold = (page: Page) => page.evaluate(() => window.told);

/** Like `readTold`, but also empties the list. */
export const takeTold = (page: Page) => page.evaluate(() => window.told.splice(0));
