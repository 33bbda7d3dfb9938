import type { Request } from '@playwright/test';
import { faultNames, lateParts, nameOf, walkToCheckIn } from './check-in-road.ts';
import { expect, test } from './walk.ts';

/** All that the app requests between its start and the check-in, except for the first screen. */
const requests = [
  'GET /runtime-config.js',
  'GET /assets/i18n/en.json',
  'POST /portal/v1/oauth/get-token-from-username-password',
  'GET /portal/v2/patients/patient-1001',
  'GET /portal/v2/patients/patient-1001/portal-account',
  'GET /portal/v1/users/1/terms-of-uses',
  'GET /portal/v1/patients/patient-1001/practice-configurations',
  'GET /portal/v1/patients/patient-1001/config-items/geography',
  'GET /portal/api/v1/feature-flags/TelehealthFeatureFlag',
  'GET /portal/api/v1/feature-flags/SchedulerCacheFeatureFlag',
  'GET /portal/api/v1/feature-flags/PatientPortalFeatureFlag',
  'GET /portal/v1/patients/patient-1001/providers',
  'GET /portal/v1/patients/patient-1001/facilities',
  'GET /portal/v1/patients/patient-1001/balances',
  'GET /portal/v1/patients/patient-1001/clinical-forms/signature-needed',
  'GET /portal/v1/patients/patient-1001/appointments',
  'GET /portal/v1/patients/patient-1001/appointments/patient-responsibility',
  'PUT /portal/v1/patients/patient-1001/appointments/5001/check-in',
  'GET /telehealth/v1/patients/patient-1001/sessions',
  'POST /notifications/tarnelHub/negotiate',
];

const roads = [...lateParts, ...requests].flatMap((request, at) =>
  faultNames
    // Lets each request go wrong in one way, and uses all ways in turn; `node tools/failures.ts` tries every pair.
    .filter((_, way) => process.env['FAILURES'] === 'all' || at % faultNames.length === way)
    // Leaves out what is the same as "no answer" for a script: the browser gives it up if it is cut off or too slow.
    .filter((fault) => !(lateParts.includes(request) && ['cut off', 'too slow'].includes(fault)))
    .map((fault) => [request, fault] as const),
);

test.describe.configure({ timeout: 180_000 }); // sixty looks at the page take their time on a busy machine

test('without a failure, no other request is sent on the way to the check-in', async ({ page }) => {
  const sent: Request[] = [];
  page.on('request', (request) => sent.push(request));
  expect(await walkToCheckIn(page, 'nothing', '500')).toMatchObject({ result: 'goal', words: [] });
  // The services have another host than the app, which brings only its dictionary and its settings.
  const { origin } = new URL(page.url());
  const services = sent.filter((request) => !request.url().startsWith(origin) || /i18n|config/.test(request.url()));
  expect([...new Set(services.map(nameOf))].sort()).toEqual(requests.toSorted());
});

for (const [request, fault] of roads) {
  test(`${request}: ${fault}`, async ({ page }, { annotations }) => {
    const outcome = await walkToCheckIn(page, request, fault);
    annotations.push({ type: 'outcome', description: JSON.stringify({ request, fault, ...outcome }) });
    expect(outcome).toMatchObject({ arrives: true, typedAgain: false });
    expect(outcome.result).not.toBe('neither');
  });
}
