import type { Locator, Page, Route } from '@playwright/test';
import { expect, goTo, look, setOffline, signIn, test } from './walk.ts';

const maya = 'patient-1001';
test.slow();

const formPage = (page: Page) => page.frameLocator('kpt-embedded-page iframe');

/** Sends the form on the practice's page, which covers the app. */
async function fillIn(page: Page): Promise<void> {
  await formPage(page).getByRole('checkbox').check();
  await formPage(page).getByRole('button').click();
  await expect(page.locator('kpt-embedded-page')).toHaveCount(0);
}

test('the form that waits at home is signed, and when none is left the practice asks how it went', async ({
  page,
  practice,
}) => {
  practice.featureFlags['PatientPortalFeatureFlag'] = { useInAppReview: { enableForEveryone: true, clientRids: [] } };
  practice.clinicalForms[maya]?.splice(2, 2); // a consent and a questionnaire are left
  await signIn(page, 'maya');
  const home = page.locator('kpt-dashboard');
  await expect(home).toContainText('2 to sign');
  await home.getByRole('button', { name: 'Start: Consent to telehealth' }).click();
  await fillIn(page);
  await expect(home).toContainText('1 to sign');
  await home.getByRole('button', { name: 'Start: How have you been feeling?' }).click();
  await expect(formPage(page).getByText('On most days I felt well.')).toBeVisible();
  await look(page, 'form-page');
  await fillIn(page);
  await expect(home).toContainText('Forms for you to sign show up here.');
  await expect(page.getByRole('dialog', { name: 'Are you enjoying ZUNA?' })).toBeVisible();
  await look(page, 'forms-all-done');
});

test('while the page of a form is on its way, a spinner lies on the empty sheet', async ({ page }) => {
  const forms = await openForms(page);
  for (const [title, address] of [
    ['Consent to telehealth', /clinical-form\/mobile/],
    ['How have you been feeling?', /LogOn$/], // posted to, where the other is fetched
  ] as const) {
    const held = Promise.withResolvers<undefined>();
    await page.route(address, (route) => held.promise.then(() => route.continue()));
    await forms.getByRole('button', { name: `Start: ${title}` }).click();
    const spinner = page.locator('kpt-embedded-page').getByRole('progressbar', { name: 'Please wait' });
    await expect(spinner).toBeVisible();
    held.resolve(undefined);
    await formPage(page).getByRole('checkbox').check();
    await expect(spinner).toHaveCount(0);
    await page.getByRole('button', { name: 'Close' }).click();
    await expect(page.locator('kpt-embedded-page')).toHaveCount(0);
  }
});

async function openForms(page: Page): Promise<Locator> {
  await signIn(page, 'maya');
  await expect(page.locator('kpt-dashboard')).toContainText('Consent to telehealth');
  await goTo(page, '/app/pages/clinical-forms');
  return page.locator('kpt-clinical-forms');
}

test('the seventh form that waits is unfolded and signed, and stands among the completed forms, which are read to their end', async ({
  page,
  practice,
}) => {
  const more = ['Sleep', 'Appetite', 'Mood', 'Pain'].map((title) => ({ title, measureFormId: title }));
  practice.clinicalForms[maya]?.splice(1, 0, ...more);
  const withoutFile = practice.clinicalForms[maya]?.find(({ title }) => title === 'Insurance consent');
  if (withoutFile) withoutFile.documentId = null;
  const forms = await openForms(page);
  const views = forms.getByRole('button', { name: /^View: / });
  await expect(views).toHaveCount(5);
  await expect(forms.getByRole('button', { name: /^Start: / })).toHaveCount(5);
  await look(page, 'forms-paged');
  await forms.getByRole('button', { name: 'See more' }).first().click();
  await forms.getByRole('button', { name: 'Start: Treatment plan for the winter' }).click();
  await fillIn(page);
  const view = forms.getByRole('button', { name: 'View: Treatment plan for the winter' });
  await view.click();
  await expect(page.getByRole('group', { name: 'Page 1 of 2' })).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).click();
  await expect(view).toBeFocused();
  await forms.getByRole('button', { name: 'View: Insurance consent' }).click();
  await expect(page.locator('ion-toast')).toContainText('This form can’t be viewed yet.');
  await expect(async () => {
    await views.last().scrollIntoViewIfNeeded();
    await expect(views).toHaveCount(13, { timeout: 200 });
  }).toPass();
});

test('a form page that keeps silent gives way to a question; in an open one nobody is signed out', async ({
  page,
  practice,
}) => {
  await page.clock.install();
  const forms = await openForms(page);
  practice.arePortalPagesSilent = true;
  const start = forms.getByRole('button', { name: 'Start: Consent to telehealth' });
  await start.click();
  await expect(formPage(page).getByRole('checkbox')).toBeVisible();
  await page.clock.fastForward(30_000);
  await expect(page.getByText('The form didn’t open')).toBeVisible();
  await look(page, 'form-silent');
  practice.arePortalPagesSilent = false;
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(formPage(page).getByRole('checkbox')).toBeVisible();
  await page.clock.fastForward('10:00');
  await expect(formPage(page).getByRole('checkbox')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page.locator('kpt-embedded-page')).toHaveCount(0);
  await expect(start).toBeFocused();
  await page.clock.fastForward('04:46');
  await expect(page.getByRole('button', { name: 'Stay signed in' })).toBeVisible();
});

test('a form that the practice has withdrawn goes from the list, whether it can’t be begun or its page keeps silent; a new one comes', async ({
  page,
  practice,
}) => {
  await page.clock.install();
  const forms = await openForms(page);
  const consent = forms.getByRole('button', { name: 'Start: Consent to telehealth' });
  const history = forms.getByRole('button', { name: 'Start: Medical history' });
  await expect(history).toBeVisible();
  const kept = practice.clinicalForms[maya]?.filter(({ title }) => title !== 'Consent to telehealth');
  practice.clinicalForms[maya] = kept ?? [];
  await consent.click();
  await expect(page.locator('ion-toast')).toContainText('Your practice no longer asks for this form.');
  await expect(consent).toHaveCount(0);
  await expect(history).toBeVisible(); // the list has loaded again

  practice.clinicalForms[maya] = kept?.filter(({ title }) => title !== 'Medical history') ?? [];
  await history.click();
  await expect(formPage(page).getByRole('heading', { name: 'Please sign in' })).toBeVisible();
  await page.clock.fastForward(30_000);
  await page.getByRole('button', { name: 'No', exact: true }).click();
  await expect(history).toHaveCount(0);

  practice.clinicalForms[maya].push({ title: 'A new form', measureFormId: 'new' });
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange'))); // the patient comes back
  await expect(forms.getByRole('button', { name: 'Start: A new form' })).toBeVisible();
});

test('what the practice shares is there too; what fails says so and comes with another try', async ({
  page,
  practice,
}) => {
  practice.featureFlags['ShareDocumentsFeatureFlag'] = {
    useSharePatientChartDocuments: { enableForEveryone: true, clientRids: [] },
  };
  await page.route(/shared-documents/, (route) => route.abort(), { times: 1 });
  const forms = await openForms(page);
  await forms.getByText('My documents').click();
  await expect(forms.getByRole('alert')).toContainText('We couldn’t load your documents');
  await look(page, 'forms-documents-failed');
  await forms.getByRole('button', { name: 'Try again' }).click();
  await forms.getByRole('button', { name: 'View: Care plan' }).click();
  await expect(page.getByRole('heading', { name: 'This opens in the app' })).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).click();

  practice.chartDocuments[maya]?.shift();
  await forms.getByRole('button', { name: 'View: Care plan' }).click();
  await expect(page.locator('ion-toast')).toContainText('This document isn’t there any more.');
  await page.getByRole('button', { name: 'Dismiss' }).click();

  const start = forms.getByRole('button', { name: 'Start: Consent to telehealth' });
  for (const service of [/request-templates/, /\/v1\/oauth$/]) {
    await page.route(service, (route) => route.abort(), { times: 1 });
    await start.click();
    await expect(page.locator('ion-toast')).toContainText('We can’t reach your practice right now.');
    await expect(page.locator('kpt-embedded-page')).toHaveCount(0);
    await page.getByRole('button', { name: 'Dismiss' }).click();
    await expect(page.locator('ion-toast')).toHaveCount(0);
  }
  await start.click();
  await expect(formPage(page).getByRole('checkbox')).toBeVisible();
});

test('where there is nothing to sign, filled in or shared yet, the page says so', async ({ page, practice }) => {
  practice.featureFlags['ShareDocumentsFeatureFlag'] = {
    useSharePatientChartDocuments: { enableForEveryone: true, clientRids: [] },
  };
  practice.clinicalForms[maya] = [];
  practice.chartDocuments[maya] = [];
  await signIn(page, 'maya');
  await expect(page.locator('kpt-dashboard')).toContainText('Forms for you to sign show up here.');
  await goTo(page, '/app/pages/clinical-forms');
  const forms = page.locator('kpt-clinical-forms');
  await forms.getByText('Completed forms').click();
  await forms.getByText('My documents').click();
  for (const text of [/^Nothing to fill in right now/, /^Forms that you have filled in/, /^What your practice shares/])
    await expect(forms.getByText(text)).toBeVisible();
  await look(page, 'forms-none');
});

test('a form whose beginning got no answer isn’t begun a second time', async ({ page, practice }) => {
  const forms = await openForms(page);
  const start = forms.getByRole('button', { name: 'Start: Consent to telehealth' });
  const consent = practice.clinicalForms[maya]?.find(({ title }) => title === 'Consent to telehealth');
  const loseAnswer = async (route: Route) => {
    await route.fetch();
    await route.abort();
  };
  await page.route(/request-templates/, loseAnswer, { times: 1 });
  await start.click();
  await expect(page.locator('ion-toast')).toContainText('We can’t reach your practice right now.');
  const begun = consent?.tarnelESignatureFormId;
  expect(begun).toBeTruthy();
  await start.click();
  await expect(formPage(page).getByRole('checkbox')).toBeVisible();
  expect(consent?.tarnelESignatureFormId).toBe(begun);
});

for (const isSent of [true, false])
  test(`a form stays open for ten hours; a patient who then ${isSent ? 'sends' : 'closes'} it finds the sign-in page`, async ({
    page,
    practice,
  }) => {
    await page.clock.install();
    const forms = await openForms(page);
    await forms.getByRole('button', { name: 'Start: Consent to telehealth' }).click();
    await formPage(page).getByRole('checkbox').check();
    await page.clock.fastForward('10:00:00');
    await expect(formPage(page).getByRole('checkbox')).toBeChecked();
    if (isSent) await formPage(page).getByRole('button').click();
    else await page.getByRole('button', { name: 'Close' }).click();
    await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
    const consent = practice.clinicalForms[maya]?.find(({ title }) => title === 'Consent to telehealth');
    expect(consent?.eSignatureStatus === 'Signed').toBe(isSent);
  });

test('a signed form leaves the list even when the app was put away meanwhile, and had no connection', async ({
  page,
}) => {
  const forms = await openForms(page);
  const start = forms.getByRole('button', { name: 'Start: Consent to telehealth' });
  const comeBack = () => page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await start.click();
  await expect(formPage(page).getByRole('checkbox')).toBeVisible();
  await page.route(/clinical-forms/, (route) => route.abort());
  await comeBack();
  await expect(forms).toContainText('We couldn’t load these forms');
  await page.unroute(/clinical-forms/);
  await comeBack();
  await expect(forms).not.toContainText('We couldn’t load these forms');
  await fillIn(page);
  await expect(forms.getByRole('button', { name: 'View: Consent to telehealth' })).toBeVisible();
  await expect(start).toHaveCount(0);
});

test('a patient who can’t be asked about the app after the last form isn’t asked later, over a check-in', async ({
  page,
  practice,
}) => {
  practice.featureFlags['PatientPortalFeatureFlag'] = { useInAppReview: { enableForEveryone: true, clientRids: [] } };
  practice.clinicalForms[maya]?.splice(1);
  await signIn(page, 'maya');
  await page
    .locator('kpt-dashboard')
    .getByRole('button', { name: /^Start: / })
    .click();
  await formPage(page).getByRole('checkbox').check();
  const list = /signature-needed/;
  await page.route(list, (route) => route.abort());
  await formPage(page).getByRole('button').click();
  await expect(page.locator('kpt-embedded-page')).toHaveCount(0);
  await page.getByRole('button', { name: 'Check in: ' }).click();
  const checkIn = page.getByRole('button', { name: 'Yes, check me in' });
  await expect(checkIn).toBeVisible();
  await page.unroute(list);
  const isLoaded = page.waitForResponse(list);
  await setOffline(page, true);
  await setOffline(page, false);
  await isLoaded;
  await page.waitForTimeout(1000); // the question would be open by now
  await checkIn.click();
  await expect(page.getByText('You are checked in.')).toBeVisible();
});

test('a refused session leaves an open form as it is: the patient can still send it, and then has to sign in', async ({
  page,
  practice,
}) => {
  const forms = await openForms(page);
  await forms.getByRole('button', { name: 'Start: Consent to telehealth' }).click();
  await formPage(page).getByRole('checkbox').check();
  practice.tokensValidFrom = Date.now();
  practice.refreshTokens.clear(); // cleared only now, since the form needs them to open
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange'))); // the patient comes back
  await expect(forms).toContainText('We couldn’t load these forms');
  await formPage(page).getByRole('button').click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
  const consent = practice.clinicalForms[maya]?.find(({ title }) => title === 'Consent to telehealth');
  expect(consent?.eSignatureStatus).toBe('Signed');
});
