/*
 * Checks that a second quick tap does no harm where a new button has come up under the finger, and
 * that it still counts where tapping twice is meant. The same tests run for touch and for mouse,
 * through raw browser input whose time stamps the test sets itself. So the browser sees two taps
 * 0.3 seconds apart, even if the page took far longer between them. The last test holds animations
 * still to look at the moment in which a new button takes no taps.
 */
import type { CDPSession, Locator, Page } from '@playwright/test';
import { place } from './plain-page.ts';
import { beginQuestions, button, expect, goTo, signIn, test } from './walk.ts';

/**
 * A point in the window, in CSS pixels, as both kinds of input event expect it.
 */
interface Place {
  readonly x: number;
  readonly y: number;
}

/** How to tap a place at a time, in seconds since 1970. `count` says which of several quick taps it is. */
const ways: Record<string, (input: CDPSession, place: Place, timestamp: number, count: number) => Promise<void>> = {
  // Leaves out `count`, since touch events have no field for it. The list of points is empty at
  // the end because no finger is left on the screen.
  async finger(input, place, timestamp) {
    await input.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [place], timestamp });
    await input.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
  },
  // With a mouse the sender says which click of a series this is: 2 marks the second half of a
  // double click.
  async mouse(input, place, timestamp, clickCount) {
    for (const type of ['mousePressed', 'mouseReleased'] as const)
      await input.send('Input.dispatchMouseEvent', { type, ...place, button: 'left', clickCount, timestamp });
  },
};

for (const [way, tap] of Object.entries(ways)) {
  /** Taps a button, and its place again once `next` is ready: 0.3 seconds later for the browser, however long it takes. */
  const tapTwice = async (first: Locator, next: Locator, isReady = () => expect(next).toBeEnabled()) => {
    await first.click({ trial: true }); // waits until it can be tapped
    // Measured after the trial, which may have scrolled the button into view.
    const { x, y, width, height } = (await first.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
    const middle = { x: x + width / 2, y: y + height / 2 };
    // An ordinary Playwright click can't set its time stamp, so the taps go through the DevTools
    // protocol, which needs Chromium.
    const input = await first.page().context().newCDPSession(first.page());
    const start = Date.now() / 1000;
    await tap(input, middle, start, 1);
    await isReady();
    // If the first tap is stamped 1000.0 and the next button takes two seconds to come, this one
    // is still stamped 1000.3.
    await tap(input, middle, start + 0.3, 2);
  };

  test.describe(`somebody who taps everything twice, with a ${way},`, () => {
    test('reads what will be paid before paying', async ({ page, practice }) => {
      await signIn(page, 'maya');
      await expect(page).toHaveURL(/dashboard$/);
      await goTo(page, '/app/pages/billing');
      await tapTwice(button(page, 'Make a payment'), button(page, 'Pay $145.00'));
      await tapTwice(button(page, 'Pay $145.00'), button(page, 'Yes, pay now'));
      // Works only while the question is still open, so the second tap hasn't answered it.
      await button(page, 'Go back and review').click();
      await expect(button(page, 'Pay $145.00')).toBeEnabled();
      // The sandbox shows whether money moved: a payment made here would be one of $145.00.
      expect(practice.billing['patient-1001']?.receipts[0]).toMatchObject({ amount: 30 }); // an older one
    });

    test('is asked for the insurance', async ({ page, practice }) => {
      await signIn(page, 'lars');
      await page.getByText('Mia Holm').click();
      await tapTwice(button(page, 'Continue'), button(page, 'Next'));
      // Finds its button only if the second tap didn't skip this question.
      await answerInsurance(page);
      await button(page, 'Next').click();
      await expect(page.getByRole('heading', { name: 'Next: a card on file' })).toBeVisible();
      // An array has to match in length too, so exactly one insurance was saved.
      expect(practice.patients['patient-1012']?.insurances).toMatchObject([{ insuranceName: 'Self pay' }]);
    });

    test('stays signed in between two parts of the questions', async ({ page }) => {
      await beginQuestions(page);
      await answerInsurance(page);
      await tapTwice(button(page, 'Next'), button(page, 'Log out'));
      // Had the second tap logged her out, there would be nothing to continue.
      await button(page, 'Continue').click();
      await button(page, 'Enter card details').click();
      await expect(page.frameLocator('iframe').getByRole('button', { name: 'Use this card' })).toBeVisible();
    });

    test('counts up by two, and goes two months on', async ({ page }) => {
      const editor = (type: string) => `<tarnel-editor editor-type="dx-${type}" label="${type}"></tarnel-editor>`;
      await place(page, editor('number-box') + editor('date-box'));
      const plus = page.locator('.spin button').first();
      const number = page.getByLabel('number-box');
      // Here both taps go to the same button, and the second waits until the first has counted.
      await tapTwice(plus, plus, () => expect(number).toHaveValue('1'));
      await expect(number).toHaveValue('2');

      await button(page, 'Choose date-box').click();
      const month = button(page, 'Show year picker');
      const first = new Date(await month.innerText());
      // A month past December rolls over into the next year: from November 2025 this gives
      // "December 2025" and "January 2026".
      const [next = '', afterNext = ''] = [1, 2].map((further) =>
        new Date(first.getFullYear(), first.getMonth() + further).toLocaleDateString('en', {
          month: 'long',
          year: 'numeric',
        }),
      );
      await tapTwice(button(page, 'Next month'), month.getByText(next));
      await expect(month).toHaveText(afterNext);
    });
  });
}

test('a late tap on "Next" hits "Log out", which takes none yet', async ({ page }) => {
  const motion = await page.context().newCDPSession(page);
  await motion.send('Animation.enable');
  await motion.send('Animation.setPlaybackRate', { playbackRate: 0 }); // the first second lasts
  await signIn(page, 'lars');
  await page.getByText('Mia Holm').click();
  // `force` skips the wait for a button that can take the click. Without it the click would be
  // held back until the button is ready.
  await button(page, 'Log out').click({ force: true });
  await button(page, 'Continue').click();
  await answerInsurance(page);
  await motion.send('Animation.setPlaybackRate', { playbackRate: 1 });
  await button(page, 'Next').click();
  // Without `force`, so Playwright waits until the button takes clicks, and this one has to work.
  await button(page, 'Log out').click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
});

/**
 * Picks "Self pay" through the search, with Enter instead of a tap, so that no extra tap gets into
 * the tests.
 */
async function answerInsurance(page: Page): Promise<void> {
  await page.getByRole('button', { name: /^Insurance company/ }).click();
  await page.getByRole('searchbox').fill('Self pay');
  await page.keyboard.press('Enter');
}
