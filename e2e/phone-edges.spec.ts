import type { Locator, Page } from '@playwright/test';
import { letters, type Phone, test } from './phone.ts';
import { button, expect, goTo, look, signIn } from './walk.ts';

test.slow();

const fieldsIn = (form: Page | Locator) => form.locator(':is(input, textarea):not([readonly]):visible');

/**
 * Lets half a second pass in the page at once. After a tap it may still scroll, which would move the next field away from
 * under the finger: no patient taps as quickly as a walk.
 */
const comeToRest = (page: Page) => page.clock.fastForward(500);

/**
 * Taps each field of a form, before the keyboard opens and while it is open. Then the field must be in view, and so must
 * the place of its error.
 */
async function tapEachField(phone: Phone, form: Locator): Promise<void> {
  await comeToRest(form.page());
  const fields = fieldsIn(form);
  await expect(fields.first()).toBeVisible();
  const all = await fields.all();
  const expectInView = async (field: Locator) => {
    await comeToRest(form.page());
    const seen = () =>
      field.evaluate((field) => {
        const { left, top, bottom } = field.getBoundingClientRect();
        const [first, last, error] = [top + 2, bottom - 2, bottom + 30].map((y) =>
          document.elementFromPoint(left + 20, y),
        );
        return field.matches(':focus') && first === field && last === field && !error?.closest('ion-footer');
      });
    await expect.poll(seen, String(field)).toBe(true);
  };
  for (const field of all) {
    await field.tap();
    await phone.openKeyboard();
    await expectInView(field);
    await phone.closeKeyboard();
  }
  await phone.openKeyboard();
  for (const field of all.length > 1 ? all : []) {
    const [x, y] = await field.evaluate(hideLowerHalf);
    await form.page().touchscreen.tap(x, y);
    await expectInView(field);
  }
  await phone.closeKeyboard();
}

type Content = Element & { readonly getScrollElement: () => Promise<Element> };

/** Scrolls until the lower half of a field lies below the page's edge, and returns a place in the upper half. */
async function hideLowerHalf(field: Element): Promise<[x: number, y: number]> {
  const page = await field.closest<Content>('ion-content')?.getScrollElement();
  const { top, height } = field.getBoundingClientRect();
  page?.scrollBy(0, top + height / 2 - page.getBoundingClientRect().bottom);
  const place = field.getBoundingClientRect();
  return [place.left + 20, place.top + 5];
}

test.describe('on an iPhone', () => {
  test.use({ system: 'ios' });

  test('the keyboard hides no field of a form', async ({ page, phone }) => {
    await page.clock.install();
    await signIn(page, 'ruth');
    await expect(page).toHaveURL(/dashboard$/);
    await goTo(page, '/app/pages/my-account/change-password');
    await tapEachField(phone, page.locator('kpt-my-account-change-password'));
    await goTo(page, '/app/pages/my-account');
    const account = page.locator('kpt-my-account');
    for (const section of ['Personal details', 'Contact information']) {
      await account.getByRole('button', { name: section, exact: true }).click();
      await tapEachField(phone, account);
    }
    // Who has scrolled on stays there when the keyboard closes, though the field above keeps the focus.
    await account.getByLabel('Street 1').first().tap();
    await phone.openKeyboard();
    await comeToRest(page);
    const last = account.getByLabel('Emergency contact phone');
    await last.evaluate((field) => {
      field.scrollIntoView();
    });
    await phone.closeKeyboard();
    expect(await last.evaluate((field) => field.getBoundingClientRect().top < innerHeight)).toBe(true);

    await signIn(page, 'maya');
    await expect(page).toHaveURL(/dashboard$/);
    await goTo(page, '/app/pages/billing');
    await button(page, /^Edit/).first().click();
    await tapEachField(phone, page.locator('kpt-edit-card'));
    await button(page, 'Cancel').click();
    await button(page, 'Make a payment').click();
    await tapEachField(phone, page.locator('kpt-payment'));
  });

  test('a tap on a field enlarges no page, though the phone’s text is small', async ({ page }) => {
    await signIn(page, 'maya');
    await expect(page).toHaveURL(/dashboard$/);
    await page.addStyleTag({ content: 'html { font-size: 14px !important }' });
    for (const address of ['my-account/change-password', 'resources']) {
      await goTo(page, `/app/pages/${address}`);
      await expect(page).toHaveURL(`/app/pages/${address}`);
      await expect(fieldsIn(page).first()).toBeVisible();
      const sizes = await fieldsIn(page).evaluateAll((all) =>
        all.map((field) => parseFloat(getComputedStyle(field).fontSize)),
      );
      expect(Math.min(...sizes)).toBeGreaterThanOrEqual(16); // an iPhone zooms in on smaller text
    }
  });
});

test.describe('on a small phone', () => {
  test.use({ viewport: { width: 320, height: 568 } });

  test('the keyboard hides neither a search nor the feedback on the app', async ({ page, phone, practice }) => {
    practice.featureFlags['PatientPortalFeatureFlag'] = { useInAppReview: { enableForEveryone: true, clientRids: [] } };
    practice.clinicalForms['patient-1001']?.splice(1, 3); // a consent is left
    await page.clock.install();
    await signIn(page, 'maya');
    await expect(page).toHaveURL(/dashboard$/);
    await goTo(page, '/app/pages/resources');
    await tapEachField(phone, page.locator('kpt-resources'));
    await goTo(page, '/app/pages/dashboard');
    await button(page, 'Start: Consent to telehealth').click();
    const form = page.frameLocator('iframe[title="web page"]');
    await form.getByRole('checkbox').check();
    await form.getByRole('button').click();
    await button(page, 'Had issues').click();
    await tapEachField(phone, page.locator('.feedback-modal'));
  });
});

test.describe('on a tablet in a low window', () => {
  test.use({ viewport: { width: 1280, height: 400 } });

  test('the tablet’s own buttons don’t cover the menu beside the page', async ({ page }) => {
    await signIn(page, 'maya');
    await button(page, 'Log out').scrollIntoViewIfNeeded();
    await look(page, 'tablet-low-window');
  });
});

for (const system of ['android', 'ios'] as const) {
  test.describe(`on ${system}`, () => {
    test.use({ system });

    test('clock, camera and the phone’s own buttons cover no page', async ({ page, phone }) => {
      await phone.start();
      await button(page, 'Join a visit as a guest').click();
      await expect(page.getByText('Tap the link in the email')).toBeVisible();
      await look(page, `${system}-guest-instructions`);
      await signIn(page, 'eva');
      await expect(page.getByRole('heading', { name: 'Verify your email' })).toBeVisible();
      await look(page, `${system}-verify-email`);
      await signIn(page, 'maya');
      await expect(page).toHaveURL(/dashboard$/);
      await expect(button(page, /^See all/).first()).toBeVisible();
      await look(page, `${system}-home`);
      await goTo(page, '/app/pages/billing');
      await page.locator('kpt-statement').last().click();
      await expect(page.getByText('Statement for Maya Tran')).toBeVisible();
      await look(page, `${system}-statement`);
      await button(page, 'Back').click();
      await button(page, 'Make a payment').click();
      await expect(button(page, 'Pay $145.00')).toBeVisible();
      await look(page, `${system}-payment`);
    });

    test('a long message can be read while it is written, and the caret stays above the keyboard', async ({
      page,
      phone,
    }) => {
      await signIn(page, 'maya');
      await expect(page).toHaveURL(/dashboard$/);
      expect(letters(phone)).toBe('dark');
      await goTo(page, '/app/pages/messages');
      await button(page, /Your question about sleep/).click();
      await expect(button(page, /Breathing.pdf/)).toBeVisible(); // the thread has loaded
      await page.getByRole('button', { name: 'Reply', exact: true }).click();
      const message = page.getByRole('textbox', { name: 'Message' });
      await message.fill(Array.from({ length: 20 }, (_, at) => `Line ${String(at + 1)}`).join('\n'));
      expect(await message.evaluate((field) => field.scrollHeight - field.clientHeight)).toBe(0);
      await expect.poll(() => letters(phone)).toBe('light'); // the card has black around it
      await look(page, `${system}-reply`);

      const line = (await message.evaluate((field) => field.clientHeight)) / 20;
      for (const at of [2, 12, 19]) {
        await message.evaluate((field) => {
          field.scrollIntoView({ block: 'end' });
        });
        await message.tap({ position: { x: 30, y: (at + 0.5) * line } });
        await phone.openKeyboard();
        const isCaretSeen = () =>
          message.evaluate(
            (field, y) => {
              const { left, top } = field.getBoundingClientRect();
              return document.elementFromPoint(left + 30, top + y) === field;
            },
            (at + 0.9) * line,
          );
        await expect.poll(isCaretSeen).toBe(true);
        await page.screenshot({ path: `dist/looks/${system}-reply-${String(at)}.png` });
        await phone.closeKeyboard();
      }
      await button(page, 'Save & close').click();
      await expect.poll(() => letters(phone)).toBe('dark');
      await look(page, `${system}-thread-after-reply`); // it lay behind the card when the keyboard opened
    });
  });
}
