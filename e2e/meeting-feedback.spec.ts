/*
 * Checks when a patient is asked how the visit was, and what then reaches the practice. A hook
 * turns the question on before each test. The local `leave` expects the question to follow, so
 * tests in which it mustn't come tap the buttons themselves. Answers are read from
 * `practice.feedback`, where closing the question counts as `None`, while giving up, being turned
 * away or losing the connection leaves no entry.
 */
import type { Page } from '@playwright/test';
import { endMeeting, holdAnswer, limits, MeetingEnd, setReachable } from '../sandbox/meeting/meeting.ts';
import { answerRequest } from '../sandbox/telehealth/provider.ts';
import { startVisit } from '../sandbox/telehealth/visits.ts';
import { askToJoin, goIn, home, letIn, maya, message } from './in-visit.ts';
import { button, expect, look, test } from './walk.ts';

test.beforeEach(({ practice }) => {
  practice.featureFlags['TelehealthFeatureFlag'] = { usePatientFeedback: { enableForEveryone: true, clientRids: [] } };
});

const question = (page: Page) => page.getByRole('heading', { name: 'How was your visit?' });

async function leave(page: Page): Promise<void> {
  await button(page, 'Leave').click();
  await button(page, 'Yes').click();
  await expect(question(page)).toBeVisible();
}

test('tells after a visit how it was', async ({ page, practice }) => {
  await goIn(page);
  await leave(page);
  // Without a choice the question stays open and nothing may be sent; the empty `others` below
  // confirms that.
  await button(page, 'Send feedback').click();
  await expect(page.getByText('Please choose one of the two.')).toBeVisible();
  await button(page, 'Had issues').click();
  await page.getByRole('textbox').fill('The sound was gone for a minute.');
  await look(page, 'feedback');
  await button(page, 'Send feedback').click();
  await expect(page.getByText('Thank you for your feedback')).toBeVisible();
  await expect(question(page)).toBeHidden();
  await look(page, 'feedback-thanks');
  const [feedback, ...others] = practice.feedback;
  expect(feedback).toMatchObject({ rating: 'HadIssue', feedback: 'The sound was gone for a minute.' });
  expect(feedback?.telehealthSessionId).toBeTruthy();
  expect(others).toEqual([]);
});

test('closes the question without an answer', async ({ page, practice }) => {
  await goIn(page);
  await leave(page);
  await button(page, 'Close').click();
  await expect(question(page)).toBeHidden();
  await button(page, 'Join now').click(); // nothing covers the page any more
  expect(practice.feedback).toMatchObject([{ rating: 'None' }]);
});

test('can join again without an answer when the provider is back', async ({ page }) => {
  const visit = await goIn(page);
  await leave(page);
  // The provider returns to the same visit, which is why `visit` still serves to let the patient
  // in.
  startVisit(maya);
  await button(page, 'Join now').last().click(); // in the news, which lies over the question
  await letIn(page, visit);
});

test('is thanked even if nobody takes the answer', async ({ page }) => {
  // Fits only where the address ends after the word or goes on with a slash: `v1/feedback?x=1`
  // passes untouched.
  await page.route(/v1\/feedback(\/|$)/, (route) => route.fulfill({ status: 500 }));
  await goIn(page);
  await leave(page);
  await button(page, 'Great').click();
  await button(page, 'Send feedback').click();
  await expect(page.getByText('Thank you for your feedback')).toBeVisible();
  await expect(question(page)).toBeHidden();
});

test('isn’t asked after giving up or being turned away, or when nobody knows whether to ask', async ({
  page,
  practice,
}) => {
  const visit = await askToJoin(page);
  await button(page, 'Leave').click();
  await button(page, 'Yes').click();
  await button(page, 'Join now').click();
  // The request has to be there before the provider can turn it down.
  await expect(message(page, 'Please wait to be let in.')).toBeVisible();
  answerRequest(visit, visit.patients[0], false);
  await expect(home(page)).toBeVisible();

  // Listens from before the patient joins, because the app may look this up at any time from then
  // on.
  const lookUp = page.waitForResponse(/feedbackType=Telehealth/);
  await page.route(/feedbackType=/, (route) => route.fulfill({ status: 500 }));
  await button(page, 'Join now').click();
  await letIn(page, visit);
  await button(page, 'Leave').click();
  await button(page, 'Yes').click();
  // Once the failed look-up is in, a missing question is a result and not just a matter of time.
  await lookUp;
  await expect(home(page)).toBeVisible();
  await expect(page.locator('ion-toast, ion-modal')).toHaveCount(0);
  expect(practice.feedback).toEqual([]);
});

test('is asked only at the end, though the connection was lost and another device took over', async ({
  page,
  practice,
}) => {
  // Has to come before the app sets its timers; the 40 seconds below then pass at once.
  await page.clock.install();
  const visit = await goIn(page);
  setReachable(false);
  await expect(message(page, 'We’re getting you back to your provider.')).toBeVisible();
  await page.clock.fastForward('00:40');
  await expect(home(page)).toBeVisible();
  setReachable(true);
  await button(page, 'Join now').click();
  await letIn(page, visit);
  // The last participant is the one who has just joined again, so the end meets this page's
  // current connection and not the lost one.
  endMeeting(visit.id, MeetingEnd.OtherDevice, visit.participants.at(-1)?.attendeeId);
  await button(page, 'Close').click();
  await button(page, 'Join now').click();
  await letIn(page, visit);
  await leave(page);
  // The patient was in the visit three times, but only the last way out brought the question.
  expect(practice.feedback).toHaveLength(1);
});

test('isn’t asked when the way back into a visit fails', async ({ page }) => {
  const visit = await goIn(page);
  await page.reload();
  await expect(page.getByText('Would you like to rejoin the session?')).toBeVisible();
  // Fails a single request, so that the same visit can be joined by hand right afterwards.
  await page.route(/\/sessions?\//i, (route) => route.fulfill({ status: 500 }), { times: 1 });
  await button(page, 'Yes').click();
  await expect(message(page, 'We couldn’t connect you to your visit.')).toBeVisible();
  await button(page, 'Join now').click();
  await letIn(page, visit);
});

test('isn’t asked about a visit before having been in it', async ({ page, practice }) => {
  const visit = await askToJoin(page);
  const [patient] = visit.patients;
  const waiting = message(page, 'Please wait to be let in.');
  startVisit(maya); // the provider comes back
  await button(page, 'Leave').click();
  await button(page, 'Yes').click();

  await button(page, 'Join now').click();
  await expect(waiting).toBeVisible();
  // Set up before the provider answers. Once it resolves, the patient has been let in but isn't
  // inside yet, and leaves at just that moment.
  const joining = holdAnswer();
  answerRequest(visit, patient, true);
  await joining;
  await button(page, 'Leave').click();
  await button(page, 'Yes').click();

  await button(page, 'Join now').click();
  await expect(waiting).toBeVisible();
  // The provider takes the only place, so the join fails after the patient has been let in.
  limits.people = 1; // the provider
  answerRequest(visit, patient, true);
  await expect(message(page, 'We lost the connection')).toBeVisible();
  // Without this the last join would fail the same way.
  limits.people = 2;

  await button(page, 'Join now').click();
  await letIn(page, visit);
  await leave(page);
  // Three attempts ended before the patient was inside and left no entry; the only one comes from
  // the visit that followed.
  expect(practice.feedback).toHaveLength(1);
});
