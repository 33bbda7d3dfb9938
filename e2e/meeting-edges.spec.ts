/*
 * Takes the same tour through a visit once per system: the visit, its chat, the gallery and then
 * another page of the app. `letters` is checked wherever the background changes, as it has to be
 * light over the visit and dark over the chat and the app's pages. The pictures carry the system's
 * name, which keeps the two runs apart.
 */
import { bringGuests, write } from '../sandbox/telehealth/provider.ts';
import { goIn, moveChatBehindMore, picture } from './in-visit.ts';
import { letters, test } from './phone.ts';
import { button, expect, goTo, look } from './walk.ts';

for (const system of ['android', 'ios'] as const) {
  test.describe(`on ${system}`, () => {
    test.use({ system });

    test('clock, camera and the phone’s own buttons cover nothing in a visit', async ({ page, phone, practice }) => {
      moveChatBehindMore(practice);
      const visit = await goIn(page);
      await button(page, 'Start Camera').click();
      await expect(page.locator('.self video')).toBeVisible();
      await expect.poll(() => letters(phone)).toBe('light');
      await look(page, `${system}-visit`);
      // Puts the controls away, so the message has to announce itself over the bare picture.
      await picture(page).click();
      write(visit, 'How was your week?');
      const news = page.getByRole('button', { name: 'Dr. Elena Ruiz:' });
      await expect(news).toBeVisible();
      await look(page, `${system}-visit-without-controls`);

      await news.click();
      await expect(page.getByRole('textbox', { name: 'Message' })).toBeVisible();
      await expect.poll(() => letters(phone)).toBe('dark'); // the chat is light
      await look(page, `${system}-visit-chat`);
      await button(page, 'Back to the visit').click();
      await expect.poll(() => letters(phone)).toBe('light');

      // The controls have to show again for the next tap.
      await picture(page).click();
      await button(page, 'Change the view').click();
      await page.getByRole('button', { name: 'Gallery view' }).click();
      bringGuests(visit);
      await expect(page.locator('.gallery video')).toHaveCount(6);
      await look(page, `${system}-visit-gallery`);
      await goTo(page, '/app/pages/billing');
      // Going to another page during a visit asks first; the page and its dark letters come only
      // after this answer.
      await button(page, 'Yes').click();
      await expect(page.getByRole('heading', { name: 'Billing' })).toBeVisible();
      await expect.poll(() => letters(phone)).toBe('dark');
    });
  });
}
