import type { PatientDemographics } from '../../api/portal/patient-demographics';

/** Puts answers in place of the record: personal details one by one, every other part as a whole. */
export function withAnswers(record: PatientDemographics | null, answers: PatientDemographics): PatientDemographics {
  const details = Object.entries({ ...record?.personalDetails, ...answers.personalDetails });
  const personalDetails = Object.fromEntries(details.filter(([, value]) => value !== null));
  return { ...record, ...answers, personalDetails };
}
