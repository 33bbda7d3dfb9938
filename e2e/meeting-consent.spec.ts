/*
 * Checks the consent question from both ends: the sandbox plays the provider and asks, the page
 * answers, and the test reads the answer back from the patient's `agrees`. Consent and a running
 * transcription are separate states, so the mark is expected only between the two `transcribe`
 * calls. The second test puts two patients into one visit to see when the question reaches each of
 * them and what takes it away.
 */
import type { Page } from '@playwright/test';
import { answerRequest, askForConsent, transcribe } from '../sandbox/telehealth/provider.ts';
import { nextVisitOf, startVisit } from '../sandbox/telehealth/visits.ts';
import { goIn, letIn, sam } from './in-visit.ts';
import { button, expect, look, signIn, test } from './walk.ts';

const question = (page: Page) =>
  page.getByRole('alertdialog', { name: /^Your provider would like to have this visit/ });
const mark = (page: Page) => page.getByText('Recording');

test('agrees to a transcription, sees that it runs, and disagrees the next time', async ({ page }) => {
  const visit = await goIn(page);
  const [patient] = visit.patients;
  askForConsent(visit);
  await expect(question(page)).toBeVisible();
  await look(page, 'visit-consent');
  await button(page, 'Agree').click();
  // The answer has to arrive before the next check, which would otherwise pass simply because the
  // tap had no effect yet. Consent alone mustn't show the mark.
  await expect.poll(() => patient.agrees).toBe(true);
  await expect(mark(page)).toBeHidden();
  transcribe(visit, true);
  await expect(mark(page)).toBeVisible();
  await look(page, 'visit-recording');
  transcribe(visit, false);
  await expect(mark(page)).toBeHidden();

  askForConsent(visit);
  await button(page, 'Disagree').click();
  await expect.poll(() => patient.agrees).toBe(false);
});

test('is asked after joining, until somebody else disagrees', async ({ page, browser, address }) => {
  const phone = await (await browser.newContext({ baseURL: address })).newPage();
  await signIn(page, 'maya');
  await signIn(phone, 'sam');
  await phone.getByRole('button', { name: 'Open' }).first().click();
  const visit = startVisit(sam, nextVisitOf(sam));
  await button(phone, 'Join now').click();
  await letIn(phone, visit, 1);

  let finishJoining: (() => void) | undefined;
  // Holds back only a session request whose body contains "Start". Maya is then let in by the
  // provider but still on her way in when the question is asked.
  await page.route(/\/sessions\/[^/]+$/, async (route) => {
    if (route.request().postData()?.includes('"Start"'))
      await new Promise<void>((resolve) => (finishJoining = resolve));
    await route.continue();
  });
  await button(page, 'Join now').click();
  await expect.poll(() => visit.patients[0].isAsking).toBe(true);
  answerRequest(visit, visit.patients[0], true);
  await expect.poll(() => finishJoining).toBeDefined();
  askForConsent(visit);
  await expect(question(phone)).toBeVisible();
  await expect(question(page)).toBeHidden();
  finishJoining?.();
  await expect(question(page)).toBeVisible();

  await button(phone, 'Disagree').click();
  await expect(question(page)).toBeHidden();
  // Maya (first in the list) never answered, so hers stays undefined; Sam's refusal alone took the
  // question from her page.
  await expect.poll(() => visit.patients.map(({ agrees }) => agrees)).toEqual([undefined, false]);
  await phone.context().close();
});
