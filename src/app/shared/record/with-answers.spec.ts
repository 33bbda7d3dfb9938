/*
 * Runs `withAnswers` against one record with four sets of answers. Each row holds a title, the
 * answers and the personal details expected from them.
 */
import { expect, it } from 'vitest';
import type { PatientDemographics } from '../../api/portal/patient-demographics';
import { withAnswers } from './with-answers';

it.each([
  ['one detail, and the others stay', { personalDetails: { lastName: 'Ng' } }, { firstName: 'Ana', lastName: 'Ng' }],
  ['a detail taken back', { personalDetails: { lastName: null } }, { firstName: 'Ana' }],
  ['a detail left empty', { personalDetails: { lastName: '' } }, { firstName: 'Ana', lastName: '' }],
  ['another part, which is replaced whole', { emails: [] }, { firstName: 'Ana', lastName: 'Li' }],
])('lays answers over the record: %s', (_, answers, personalDetails) => {
  const record: PatientDemographics = {
    personalDetails: { firstName: 'Ana', lastName: 'Li', suffix: null },
    emails: [{ type: 'Portal', emailAddress: 'ana@example.com' }],
  };
  // `toStrictEqual` tells a missing key from an undefined one, so the record's null `suffix` must
  // be gone in every case. `answers` comes after `emails` to replace them when given.
  expect(withAnswers(record, answers)).toStrictEqual({ emails: record.emails, ...answers, personalDetails });
});
