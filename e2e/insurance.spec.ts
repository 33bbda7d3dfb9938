import type { Page } from '@playwright/test';
import { button, expect, look, signIn, test } from './walk.ts';

const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });
const insurance = (page: Page, name: string) => page.locator('.entry').filter({ has: heading(page, name) });

test.slow();

async function begin(page: Page, name: string, patient: string): Promise<void> {
  await signIn(page, name);
  await page.getByText(patient).click();
  await expect(heading(page, 'First: the patient’s insurance')).toBeVisible();
  await button(page, 'Continue').click();
}

async function search(page: Page, title: string, text: string): Promise<void> {
  await insurance(page, title)
    .getByRole('button', { name: /^Insurance company/ })
    .click();
  await page.getByRole('searchbox').fill(text);
}

test('a guardian enters three insurances, and takes one away again', async ({ page, practice }) => {
  const saved = () => practice.patients['patient-1012']?.insurances;
  await begin(page, 'lars', 'Mia Holm');
  await look(page, 'insurance');

  await search(page, 'Main insurance', 'harbor');
  await expect(page.getByRole('button', { name: /Harbor Health Plan/ })).toBeVisible();
  await look(page, 'insurance-search');
  await page.route('**/insurance-companies/harbor-mutual', (route) => route.fulfill({ status: 500 }), { times: 1 });
  await page.getByRole('button', { name: /Harbor Mutual/ }).click();
  await expect(page.locator('ion-toast')).toBeVisible();
  await search(page, 'Main insurance', 'mutual');
  // closed by the search: by itself it would cover the list longer
  await expect(page.locator('ion-toast')).toHaveCount(0, { timeout: 5000 });
  await page.getByRole('button', { name: /Harbor Mutual/ }).click();
  await page.getByLabel('Member ID').fill('HM 204 881 36');
  await search(page, 'Main insurance', '');
  await page.keyboard.press('Enter'); // only closes the keyboard
  await button(page, 'Back').click();
  await button(page, 'Add another').click();
  await expect(button(page, 'Skip for now')).toBeVisible();
  await look(page, 'insurance-photos-missing');
  await button(page, 'Skip for now').click();

  await search(page, 'Second insurance', 'Self pay');
  await expect(button(page, 'Use “Self pay”')).toBeVisible();
  await expect(page.getByText('Nothing found')).toHaveCount(0);
  await look(page, 'insurance-self-pay');
  await page.keyboard.press('Enter');
  await button(page, 'Add another').click();
  await search(page, 'Third insurance', 'Lakeside Growers Fund');
  await button(page, 'Use “Lakeside Growers Fund”').click();
  const third = insurance(page, 'Third insurance');
  await third.getByLabel('Street 1').fill('7 Orchard Road');
  await third.getByLabel('Zip', { exact: true }).fill('9810');
  await expect(button(page, 'Next')).toBeDisabled();
  await third.getByLabel('Zip', { exact: true }).fill('98101');
  await expect(button(page, 'Add another')).toBeDisabled();
  await look(page, 'insurance-three');
  await button(page, 'Remove: Second insurance').click();
  await expect(insurance(page, 'Second insurance').getByLabel('Street 1')).toHaveValue('7 Orchard Road');

  await page.route('**/insurances', (route) => route.fulfill({ status: 500 }), { times: 1 });
  await button(page, 'Next').click();
  await button(page, 'Skip for now').click();
  await expect(page.locator('ion-toast')).toBeVisible();
  expect(saved()).toEqual([]);
  await button(page, 'Next').dblclick();
  await expect(heading(page, 'Next: a card on file')).toBeVisible();
  expect(saved()).toMatchObject([
    { insuranceOrder: 1, insuranceName: 'Harbor Mutual', insuranceMemberId: 'HM 204 881 36', insuranceZip: '94105' },
    { insuranceOrder: 2, insuranceName: 'Lakeside Growers Fund', insuranceZip: '98101' },
  ]);
});

test('somebody who pays for a patient with Medicaid names the relationship, and needs no card', async ({
  page,
  practice,
}) => {
  for (const one of Object.values(practice.practices)) one.requireInsuranceInformation = true;
  await begin(page, 'paul', 'Ana Silva');
  await expect(page.getByText('This field is required')).toBeVisible();
  await expect(button(page, 'Skip this step')).toBeHidden();
  await search(page, 'Main insurance', 'valley care partners'); // an inactive company, but still Medicaid
  await page.keyboard.press('Enter');
  await expect(page.getByText('Relationship to Patient is required')).toBeVisible();
  await expect(button(page, 'Next')).toBeDisabled();
  await page.getByRole('button', { name: /^Relationship to the patient/ }).click();
  await button(page, 'Parent').click();
  await button(page, 'Next').click();
  await button(page, 'Skip for now').click();
  await expect(page).toHaveURL('/app/pages/dashboard');
  expect(practice.patients['patient-1013']?.insurances).toMatchObject([{ subscriberRelation: 'Child' }]);
});

test('a company that was typed before the list came brings the address for claims', async ({ page, practice }) => {
  const list = Promise.withResolvers<undefined>();
  await page.route(/\/insurance-companies$/, async (route) => {
    await list.promise;
    await route.fallback();
  });
  await begin(page, 'lars', 'Mia Holm');
  await search(page, 'Main insurance', 'harbor mutual');
  await page.keyboard.press('Enter');
  await expect(page.locator('ion-loading')).toBeVisible();
  list.resolve(undefined);
  await page.getByLabel('Member ID').fill('HM 204');
  await button(page, 'Next').click();
  await button(page, 'Skip for now').click();
  await expect(heading(page, 'Next: a card on file')).toBeVisible();
  expect(practice.patients['patient-1012']?.insurances).toMatchObject([
    { insuranceName: 'Harbor Mutual', insuranceZip: '94105', insuranceMemberId: 'HM 204' },
  ]);
});

test('“Done” on a phone’s keyboard takes a company whose last word it might still correct', async ({ page }) => {
  await begin(page, 'lars', 'Mia Holm');
  await search(page, 'Main insurance', 'Lakeside ');
  const keyboard = await page.context().newCDPSession(page);
  const compose = (text: string) =>
    keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
  await compose('Grow');
  // Accepts a proposed word: the keyboard uses this Enter itself.
  await keyboard.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key: 'Enter', windowsVirtualKeyCode: 229 });
  await compose('Growers');
  await expect(button(page, 'Use “Lakeside Growers”')).toBeVisible();
  await page.keyboard.press('Enter');
  await expect(button(page, 'Insurance company Lakeside Growers')).toBeVisible();
});

test('an address for claims goes with its company on the list, and stays when it was typed', async ({
  page,
  practice,
}) => {
  await begin(page, 'lars', 'Mia Holm');
  const street = page.getByLabel('Street 1');
  const take = async (company: string) => {
    await search(page, 'Main insurance', company);
    await page.keyboard.press('Enter');
    await expect(page.getByRole('button', { name: /^Insurance company/ })).toContainText(company);
  };
  await take('Harbor Mutual');
  await take('Lakeside Fund');
  await expect(street).toHaveValue('');
  await street.fill('7 Orchard Road');
  await take('Lakeside Growers Fund');
  await expect(street).toHaveValue('7 Orchard Road');
  await button(page, 'Next').click();
  await button(page, 'Skip for now').click();
  await expect(heading(page, 'Next: a card on file')).toBeVisible();
  expect(practice.patients['patient-1012']?.insurances).toMatchObject([
    {
      insuranceName: 'Lakeside Growers Fund',
      insuranceAddress1: '7 Orchard Road',
      insuranceCity: '',
      insuranceZip: '',
    },
  ]);
});

for (const isListThere of [true, false])
  test(`an address on record that nobody sees holds nobody up ${isListThere ? 'with' : 'without'} the list of companies`, async ({
    page,
    practice,
  }) => {
    const insurance = { insuranceName: 'Harbor Mutual', insuranceState: 'California', insuranceZip: '94105-1234' };
    Object.assign(practice.patients['patient-1012'] ?? {}, { insurances: [insurance] });
    for (const one of Object.values(practice.practices)) one.requireInsuranceInformation = true;
    if (!isListThere) await page.route(/\/insurance-companies$/, (route) => route.abort());
    await begin(page, 'lars', 'Mia Holm');
    await button(page, 'Next').click();
    await expect(heading(page, 'Next: a card on file')).toBeVisible();
    expect(practice.patients['patient-1012']?.insurances).toMatchObject([insurance]);
  });

test('a record with more insurances than a patient can enter here has words for each', async ({ page, practice }) => {
  const insurances = ['Harbor Mutual', 'Golden State Care', 'Lakeside Fund', 'Old Friends Mutual Aid'];
  Object.assign(practice.patients['patient-1012'] ?? {}, {
    insurances: insurances.map((insuranceName) => ({ insuranceName })),
  });
  await begin(page, 'lars', 'Mia Holm');
  await search(page, 'Fourth insurance', 'Valley Mutual');
  await page.keyboard.press('Enter');
  await button(page, 'Next').click();
  await expect(page.getByText('Add photos of your fourth card?')).toBeVisible();
  await look(page, 'insurance-fourth');
});

test('a patient who skips the insurance and has a card on file is done', async ({ page, practice }) => {
  Object.assign(practice.billing, { 'patient-1012': practice.billing['patient-1001'] });
  await begin(page, 'lars', 'Mia Holm');
  await page.route('**/payment-cards', (route) => route.abort(), { times: 1 });
  await button(page, 'Skip this step').click();
  await expect(page.locator('ion-toast')).toBeVisible();
  await expect(heading(page, 'Main insurance')).toBeVisible();
  await button(page, 'Skip this step').dblclick();
  await expect(heading(page, 'Thank you')).toBeVisible();
  await expect(page).toHaveURL('/app/pages/dashboard');
});

for (const keepsPhotos of [false, true]) {
  test(`another company ${keepsPhotos ? 'keeps' : 'loses'} the photos of the card`, async ({ page, practice }) => {
    practice.featureFlags['PatientPortalFeatureFlag'] = {
      useNewInsurancePhotosSaveLogic: { enableForEveryone: keepsPhotos, clientRids: [] },
    };
    const photos = { frontPhotoId: 'front', backPhotoId: 'back' };
    const insurances = ['Harbor Mutual', 'Golden State Care'].map((insuranceName) => ({ insuranceName, ...photos }));
    Object.assign(practice.patients['patient-1012'] ?? {}, { insurances });
    await begin(page, 'lars', 'Mia Holm');
    const main = insurance(page, 'Main insurance');
    await expect(main.getByRole('button', { name: /photo added/ })).toHaveCount(2);
    await search(page, 'Main insurance', 'Lakeside Fund');
    await page.keyboard.press('Enter');
    if (!keepsPhotos) {
      await button(page, 'Cancel').click();
      await expect(main.getByText('Harbor Mutual')).toBeVisible();
      await search(page, 'Main insurance', 'Lakeside Fund');
      await page.keyboard.press('Enter');
      await button(page, 'Delete photos').click();
    }
    await expect(main.getByText('Lakeside Fund')).toBeVisible();
    await expect(main.getByRole('button', { name: /photo added/ })).toHaveCount(keepsPhotos ? 2 : 0);

    await button(page, 'Remove: Second insurance').click();
    await button(page, keepsPhotos ? 'Yes' : 'Delete photos').click();
    await expect(heading(page, 'Second insurance')).toBeHidden();
  });
}
