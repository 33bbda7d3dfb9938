import type { Page } from '@playwright/test';
import english from '../public/assets/i18n/en.json' with { type: 'json' };
import vietnamese from '../public/assets/i18n/vi.json' with { type: 'json' };
import type { state } from '../sandbox/state.ts';
import { expect, fillIn, look, signIn, test } from './walk.ts';

type Persona = 'patient' | 'guardian';

/** Ways to answer the questions, in one language. */
function questions(page: Page, texts: typeof english, persona: Persona) {
  const { app, onboarding } = texts;
  const next = page.getByRole('button', { name: app.NEXT, exact: true });
  const list = page.locator('kpt-option-list');
  return {
    next,
    begin: (step: 'START' | 'CONTINUE') =>
      page
        .locator('kpt-progress-steps') // in Vietnamese the question before has such a button, too
        .getByRole('button', { name: onboarding.buttons[persona][step] })
        .click(),
    type: (label: string, text: string) => page.getByRole('textbox', { name: label }).first().fill(text),
    choose: async (label: string, ...choices: string[]) => {
      await page.getByRole('button', { name: label }).first().click();
      for (const choice of choices) await list.locator('ion-item').getByText(choice, { exact: true }).click();
      if (choices.length > 1) await list.getByRole('button', { name: app.DONE }).click();
      await expect(list).toBeHidden();
    },
    /** Answers the question with this heading, and goes on. */
    answer: async (heading: string, ...answers: (() => Promise<void>)[]) => {
      await expect(page.getByRole('heading', { name: heading }).first()).toBeVisible();
      await expect(page.locator('body')).not.toContainText(/(onboarding|enum|app)\.[\w-]/);
      for (const give of answers) await give();
      await next.click();
    },
  };
}

async function answerAll(page: Page, texts: typeof english, persona: Persona, birthday: () => Promise<void>) {
  const { 'personal-details': about, 'contact-information': contact, 'email-addresses': email } = texts.onboarding;
  const { begin, type, choose, answer } = questions(page, texts, persona);
  await begin('START');
  if (persona === 'patient') await answer(texts['account-setup'].CONFIRM_IDENTITY, birthday);
  await answer(about['is-this-you'][persona].IS_THIS_YOU, () => type(about.PREFERRED_NAME, 'Zo'));
  await answer(about['gender-identity'][persona].HOW_WOULD_YOU_, () =>
    choose(about.SEX_AS_MATCHING_, texts.enum.SexEnum.Female),
  );
  await answer(about.ssn[persona].WHAT_IS_YOUR_SSN, () => type(about.SSN, '123456789'));
  await answer(about['marital-status'][persona].MARITAL_STATUS, () =>
    choose(about.MARITAL_STATUS, texts.enum.MaritalStatusEnum.Widowed),
  );
  await answer(
    about['race-ethnicity'][persona].DEFINE_YOUR_RACE_AND_ETHNICITY,
    () => choose(about.RACE, texts.enum.RaceTypeEnum.Asian, texts.enum.RaceTypeEnum.White),
    () => choose(about.ETHNICITY, texts.enum.EthnicityTypeEnum.NotHispanicOrLatino),
  );
  await answer(about.language[persona].LANGUAGE_FLUENCY, () =>
    choose(about.PREFERRED_LANGUAGE, texts.enum.PreferredLanguageEnum.Vietnamese),
  );
  await answer(about['education-level'][persona].HIGHEST_LEVEL_OF_EDUCATION, () =>
    choose(about.EDUCATION_LEVEL, texts.enum.EducationLevelEnum.HighSchool),
  );

  await begin('CONTINUE');
  await answer(email[persona].WHAT_ARE_YOUR_EMAIL_ADDRESSES, () => type(email.HOME_EMAIL, 'home@example.com'));

  await begin('CONTINUE');
  await answer(
    contact[persona].WHAT_IS_ADDRESS,
    () => type(contact.STREET_1, '482 Alder Street'),
    () => type(contact.CITY, 'San Jose'),
    () => choose(contact.STATE, 'California'),
    () => type(contact.ZIP, '95112'),
  );
  await answer(contact[persona].WHAT_IS_PHONE_NUMBER, () => type(contact.PHONE[0], '+1 408 555 0142'));
  await answer(contact[persona].WHAT_IS_PREFERRED_METHOD, () =>
    choose(contact.PREFERRED_METHOD, texts.enum.ConfidentialCommunicationEnum.TextMessage),
  );
  await answer(
    contact[persona].WHO_IS_EMERGENCY_CONTACT,
    () => type(contact.EMERGENCY_CONTACT, 'Linh Tran'),
    () => type(contact.EMERGENCY_CONTACT_PHONE, '14085550177'),
  );

  await begin('CONTINUE');
  await answer(texts.onboarding.insurance[persona].WHAT_IS_YOUR_INSURANCE_INFO, async () => {
    await page.getByRole('button', { name: texts.insurance.COMPANY_NAME }).click();
    await page.getByRole('searchbox').fill('Self pay');
    await page.keyboard.press('Enter');
  });

  await begin('CONTINUE');
  await answer(texts.billing.PLACE_ON_FILE, async () => {
    await page.getByRole('button', { name: texts.billing.ENTER_CARD_DETAILS }).click();
    await page.frameLocator('iframe').getByRole('button', { name: 'Use this card' }).click();
  });
}

const home = { address1: '482 Alder Street', address2: null, city: 'San Jose', state: 'CA', zipCode: '95112' };
const answered = {
  personalDetails: {
    preferredName: 'Zo',
    sex: 'Female',
    ssn: '123-45-6789',
    maritalStatus: 'Widowed',
    ethnicity: 'NotHispanicOrLatino',
    preferredLanguage: 'Vietnamese',
    educationLevel: 'HighSchool',
  },
  addresses: [home],
  telecoms: [{ phone: '(408) 555-0142', phoneType: 'Mobile' }],
  preferences: { confidentialCommunication: 'TextMessage' },
  emergencyContact: { name: 'Linh Tran', phone: '(408) 555-0177' },
};

/** The practice doesn't know Zoe's birth date: she takes the one that the picker offers. */
for (const { who, uid, persona, texts, locale, timezoneId } of [
  { who: 'zoe', uid: 1014, persona: 'patient', texts: english, locale: 'en-US', timezoneId: 'Pacific/Honolulu' },
  { who: 'zoe', uid: 1014, persona: 'patient', texts: vietnamese, locale: 'vi-VN', timezoneId: 'Pacific/Auckland' },
  { who: 'gina', uid: 1011, persona: 'guardian', texts: english, locale: 'en-US', timezoneId: 'America/New_York' },
] as const) {
  test.describe(`a ${persona}, ${locale}`, () => {
    test.use({ locale, timezoneId });

    test('answers every question', async ({ page, practice }) => {
      test.slow();
      const enter = async () => {
        await page.goto('/login/login');
        await page.getByRole('button', { name: texts.login.SWITCH_TO_PASSWORD_LOGIN }).click();
        await page.getByLabel(texts.login.EMAIL).fill(`${who}@example.com`);
        await page.getByLabel(texts.login.PASSWORD, { exact: true }).fill(who);
        await page.getByRole('button', { name: texts.login.LOGIN, exact: true }).click();
      };
      const choosePatient = async () => {
        if (persona === 'guardian') await page.getByText('Leo Marsh').click();
      };
      await enter();
      await page.getByRole('button', { name: texts.biometric.DONT_ALLOW }).click();
      await choosePatient();
      await expect(page.getByRole('heading', { level: 1 })).toHaveText(
        texts.onboarding.steps['top-title'][persona].PERSONAL_DETAILS,
      );
      // The app has loaded the settings by now.
      await page.route('**/practice-configurations', (route) => route.abort());
      await answerAll(page, texts, persona, async () => {
        await page.getByRole('button', { name: texts.app.DONE }).click();
        await expect(page.getByText('01/01/2000')).toBeVisible();
      });
      await expect(page).toHaveURL('/app/pages/dashboard');
      const record = practice.patients[`patient-${String(uid)}`];
      expect(record).toMatchObject(answered);
      expect(record?.insurances).toMatchObject([{ insuranceName: 'Self pay' }]);
      expect(record?.personalDetails?.birthDate).toBe(persona === 'patient' ? '2000-01-01' : '1990-04-12');
      const races = record?.personalDetails?.races?.filter(({ isChecked }) => isChecked);
      expect(races?.map(({ raceType }) => raceType)).toEqual(['Asian', 'White']);
      expect(record?.emails).toEqual([
        { type: 'Portal', emailAddress: `${who}@example.com` },
        { type: 'Home', emailAddress: 'home@example.com' },
      ]);
      await page.unroute('**/practice-configurations');
      await enter();
      await choosePatient();
      await expect(page).toHaveURL('/app/pages/dashboard');
    });
  });
}

/** The practice knows most personal details, and the given sections: the patient is asked only for the rest. */
async function skipMost(page: Page, practice: typeof state, sections: object = {}): Promise<void> {
  Object.assign(practice.practices[7] ?? {}, { skipPreviouslyCompletedFields: true });
  const skippedQuestions = ['SSN', 'Sex', 'MaritalStatus', 'Races', 'Ethnicity', 'PreferredLanguage', 'EducationLevel'];
  await page.route('**/onboarding-questions/skipped', (route) =>
    route.fulfill({ json: { personalDetails: { skippedQuestions }, ...sections } }),
  );
}

test('an answer that can’t be saved stays, and is sent once with the next try', async ({ page, practice }) => {
  test.slow();
  const tom = practice.patients['patient-1007'] ?? {};
  Object.assign(tom, answered, { personalDetails: { ...tom.personalDetails, ...answered.personalDetails } });
  await skipMost(page, practice);
  await signIn(page, 'tom');
  const { next, begin } = questions(page, english, 'patient');
  const toasts = page.locator('ion-toast');
  for (const [question, part, status] of [
    ['personal-details/is-this-you', 'personal-details', 400],
    ['email-addresses/details', 'emails', 500],
    ['contact-information/address', 'addresses', 0],
    ['contact-information/phone-number', 'telecoms', 400],
    ['contact-information/preferred-method', 'preferences', 500],
    ['contact-information/emergency-contact', 'emergency-contacts', 0],
  ] as const) {
    if (question.startsWith('personal')) await begin('START');
    else if (/details|address$/.test(question)) await begin('CONTINUE');
    await expect(page).toHaveURL(`/onboarding/${question}`);
    const refusal = { status, json: { errorMessage: `No ${part}` } };
    await page.route(`**/${part}`, (route) => (status ? route.fulfill(refusal) : route.abort()), { times: 1 });
    await next.click();
    if (status === 400) {
      await expect(page.getByRole('alertdialog')).toContainText(`Validation ErrorNo ${part}`);
      await page.getByRole('button', { name: 'OK' }).click();
      await expect(page.getByRole('alertdialog')).toBeHidden();
    } else {
      await expect(toasts).toBeVisible();
      await toasts.getByRole('button').click();
      await expect(toasts).toBeHidden();
    }
    await next.dblclick();
  }
  await expect(page).toHaveURL('/onboarding/insurance/next-up');
});

test('“Back” keeps the answer that was being typed, and sends it only with “Next”', async ({ page, practice }) => {
  Object.assign(practice.practices[7] ?? {}, { includePronounsAndGenderIdentity: true });
  const tom = practice.patients['patient-1007'] ?? {};
  Object.assign(tom.personalDetails ?? {}, { pronouns: 'They/Them/Theirs' });
  await signIn(page, 'tom');
  const { next, begin, type, answer } = questions(page, english, 'patient');
  const { 'personal-details': about } = english.onboarding;
  const field = (name: string) => page.getByRole('textbox', { name });
  const back = page.getByRole('button', { name: 'Back', exact: true });
  await begin('START');
  await answer(about['is-this-you'].patient.IS_THIS_YOU);
  const missing = page.getByText('This field is required');
  await expect(missing).toHaveCSS('color', 'rgb(85, 96, 110)');
  await page.getByRole('button', { name: about.SEX_AS_MATCHING_ }).press('Tab');
  await expect(missing).toHaveCSS('color', 'rgb(179, 38, 30)');
  await page.getByRole('button', { name: about.GENDER_IDENTITY }).click();
  await page.getByRole('searchbox').fill('Agender');
  await look(page, 'onboarding-gender');
  await page.getByRole('button', { name: /Agender/ }).click();
  await expect(page.getByRole('button', { name: about.GENDER_IDENTITY })).toContainText('Agender');
  await back.click();
  await type('Preferred name', 'Tommy');
  await next.click();
  await expect(page.getByRole('button', { name: about.GENDER_IDENTITY })).toContainText('Agender');
  expect(tom.personalDetails).toMatchObject({ preferredName: 'Tommy', pronouns: 'They/Them/Theirs' });
  expect(tom.personalDetails?.genderIdentity).not.toBe('Agender');
  await page.getByRole('button', { name: about.SEX_AS_MATCHING_ }).click();
  await page.locator('kpt-option-list').getByText('Male', { exact: true }).click();
  await next.click();
  await expect(field(about.SSN)).toBeVisible();
  expect(tom.personalDetails).toMatchObject({ preferredName: 'Tommy', genderIdentity: 'Agender', sex: 'Male' });

  // A refused answer holds up its own question only.
  await page.route('**/personal-details', (route) => {
    const isRefused = route.request().postData()?.includes('000-00-0000');
    return isRefused ? route.fulfill({ status: 400, json: { errorMessage: 'No such number' } }) : route.fallback();
  });
  await field(about.SSN).fill('000000000');
  await next.click();
  await page.getByRole('button', { name: 'OK' }).click();
  await back.click();
  await expect(page.getByRole('button', { name: about.GENDER_IDENTITY })).toContainText('Agender');
  await next.click();
  await expect(field(about.SSN)).toHaveValue('000-00-0000');
});

test('a record with addresses from abroad and empty rows keeps nobody from going on, but what is typed does', async ({
  page,
  practice,
}) => {
  const tom = practice.patients['patient-1007'] ?? {};
  const fromAbroad = {
    emails: [{ type: 'Portal' }, { type: 'Home', emailAddress: 'tom.home@example.com' }],
    addresses: [{ ...answered.addresses[0], zipCode: 'SW1A 2AA' }],
    telecoms: [{ phone: '+84 90 123 4567', phoneType: 'Mobile' }],
    emergencyContact: { name: 'Linh Tran', phone: '84 90 123 4568' },
  };
  Object.assign(tom, answered, fromAbroad, {
    personalDetails: { ...tom.personalDetails, ...answered.personalDetails },
    emails: [{ type: 'Home', emailAddress: ' tom.home@example.com ' }],
    addresses: [...fromAbroad.addresses, { type: 'Work' }],
    telecoms: [{ phone: null, phoneType: 'Home' }, ...fromAbroad.telecoms],
  });
  await skipMost(page, practice, { preferences: { isSkipped: true } });
  await signIn(page, 'tom');
  const { next, begin } = questions(page, english, 'patient');
  await begin('START');
  await next.click();
  await begin('CONTINUE');
  await next.click();
  await begin('CONTINUE');
  const zip = page.getByLabel('Zip *', { exact: true });
  await expect(zip).toHaveValue('SW1A 2AA');
  await zip.fill('SW1A 2AB');
  await expect(next).toBeDisabled();
  await zip.fill('SW1A 2AA');
  await next.click();
  await expect(page.getByLabel('Phone *', { exact: true })).toHaveValue('+84 90 123 4567');
  await look(page, 'onboarding-phone-from-abroad');
  await next.click();

  const contact = page.getByLabel('Emergency contact phone');
  await expect(contact).toHaveValue('84 90 123 4568');
  await contact.fill('+84 90');
  await expect(next).toBeDisabled();
  await page.getByRole('button', { name: 'Back', exact: true }).click();
  await next.click();
  await expect(contact).toHaveValue('+84 90');
  await expect(next).toBeDisabled();
  await contact.fill('84 90 123 4568');
  await next.click();
  await expect(page).toHaveURL('/onboarding/insurance/next-up');
  expect(tom).toMatchObject(fromAbroad);
});

test('a guardian gets past the untidy rows of a child’s record, and adds the home to an office', async ({
  page,
  practice,
}) => {
  const leo = practice.patients['patient-1011'] ?? {};
  const office = { address1: '7 Harbor Lane', city: 'Oakland', state: 'CA', zipCode: '94607', type: 'Work' };
  Object.assign(leo, {
    personalDetails: { ...leo.personalDetails, ...answered.personalDetails },
    emails: [{ type: 'Portal', emailAddress: null }],
    addresses: [null, office, { type: 'Home' }, { state: 'OR' }],
    telecoms: [null, { phone: 4085550142, phoneType: 'Home' }],
  });
  await skipMost(page, practice, { preferences: { isSkipped: true } });
  await signIn(page, 'gina');
  await page.getByText('Leo Marsh').click();
  const { next, begin, type, choose } = questions(page, english, 'guardian');
  await begin('START');
  await next.click();
  await begin('CONTINUE');
  await next.click();
  await begin('CONTINUE');
  await expect(page.getByLabel('City *')).toHaveCount(2);
  await type('Street 1', home.address1);
  await type('City', home.city);
  await choose('State', 'California');
  await type('Zip', home.zipCode);
  await look(page, 'onboarding-home-and-office');
  await next.click();
  await expect(page.getByLabel('Phone *', { exact: true })).toHaveValue('(408) 555-0142');
  await next.click();
  await expect(page.getByLabel('Emergency contact phone')).toBeVisible();
  expect(leo).toMatchObject({
    emails: [],
    addresses: [{ ...home, type: 'Home' }, office],
    telecoms: [{ phone: '4085550142' }],
  });
});

test('a half-typed phone number is still wrong after “Back”, where the practice has none', async ({
  page,
  practice,
}) => {
  const tom = practice.patients['patient-1007'] ?? {};
  const personalDetails = { ...tom.personalDetails, ...answered.personalDetails };
  Object.assign(tom, { personalDetails, addresses: answered.addresses });
  await skipMost(page, practice, { preferences: { isSkipped: true } });
  await signIn(page, 'tom');
  const { next, begin } = questions(page, english, 'patient');
  await begin('START');
  await next.click();
  await begin('CONTINUE');
  await next.click();
  await begin('CONTINUE');
  await next.click();
  for (const label of ['Phone *', 'Emergency contact phone']) {
    const phone = page.getByLabel(label, { exact: true });
    await phone.fill('408555');
    await page.getByRole('button', { name: 'Back', exact: true }).click();
    await next.click();
    await expect(phone).toHaveValue(/408/);
    await expect(next).toBeDisabled();
    await phone.fill('4085550142');
    await next.click();
  }
  await expect(page).toHaveURL('/onboarding/insurance/next-up');
});

test('a detail that only the practice can correct is named', async ({ page, practice }) => {
  Object.assign(practice.patients['patient-1007']?.personalDetails ?? {}, { lastName: 'x'.repeat(31), ssn: '1234' });
  await signIn(page, 'tom');
  const { next, begin } = questions(page, english, 'patient');
  await begin('START');
  await expect(page.getByText('Your practice must correct the last name')).toBeVisible();
  await expect(page.getByText('Your practice must correct the social security number')).toBeVisible();
  await expect(next).toBeDisabled();
  await look(page, 'onboarding-practice-corrects');
  await page.getByRole('button', { name: 'Log out' }).click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
});

test('a patient proves the address to sign in with, and finds every answer at the next sign-in', async ({
  page,
  practice,
}) => {
  test.slow();
  Object.assign(practice.practices[7] ?? {}, { skipPreviouslyCompletedFields: true });
  const tom = practice.users.find(({ email }) => email === 'tom@example.com');
  const record = practice.patients['patient-1007'] ?? {};
  Object.assign(tom ?? {}, { isEmailVerified: false });
  Object.assign(record, { personalDetails: { ...record.personalDetails, ...answered.personalDetails } });
  record.personalDetails?.races?.forEach((race) => (race.isChecked = race.raceType === 'Asian'));
  // Skips the email check before the first page. The sign-in itself still gets the true answer.
  let asked = 0;
  await page.route('**/portal-account', (route) =>
    ++asked === 1 ? route.continue() : route.fulfill({ json: { isEmailVerified: true } }),
  );
  await signIn(page, 'tom');
  const { next, begin, type } = questions(page, english, 'patient');
  await begin('START');
  await type('Preferred name', 'Tommy');
  await page.keyboard.press('Enter');

  await begin('CONTINUE');
  await type('Home email', 'home@example.com');
  await expect(next).toBeDisabled();
  await page.getByRole('button', { name: 'Verify my email' }).click();
  await expect(page.getByLabel('Digit 1 of 6')).toBeFocused();
  await page.keyboard.type(practice.emailCodes.at(-1)?.code ?? '');
  await page.getByRole('button', { name: 'Confirm' }).click();
  await expect(page.getByText('Email verified')).toBeVisible();
  await look(page, 'onboarding-emails');
  await next.click();
  await page.getByRole('button', { name: 'Log out' }).click();
  expect(record.emails).toEqual([
    { type: 'Portal', emailAddress: 'tom@example.com' },
    { type: 'Home', emailAddress: 'home@example.com' },
  ]);

  await page.getByRole('button', { name: 'Use my password' }).click();
  await fillIn(page, 'tom');
  await begin('START');
  await expect(page.getByRole('textbox', { name: 'Preferred name' })).toHaveValue('Tommy');
});
