import type { PatientDemographics } from '../../api/portal/patient-demographics';
import { withoutCountryCode } from '../../shared/forms/country-code';
import { InsurancesFormModel } from '../insurance/parts/insurances-form-model';

/** Puts a section's data into the record. An insurance keeps fields that its form leaves out, except its state. */
export function withPart(record: PatientDemographics, part: PatientDemographics): PatientDemographics {
  const { insurances = [] } = record;
  return {
    ...record,
    ...part,
    insurances:
      part.insurances?.map((insurance, at) => ({ ...insurances[at], insuranceState: null, ...insurance })) ??
      insurances,
  };
}

/** Whether two records hold the same data, however it is written. */
export function hasSameData(one: PatientDemographics, other: PatientDemographics): boolean {
  return standardizeAccountData(one) === standardizeAccountData(other);
}

/** The digits alone, since input masks change how a number is written. Some records keep a number. */
const digitsOf = (text: string | number | null | undefined): string => String(text ?? '').replace(/\D/g, '');
const phoneOf = (text: string | null | undefined): string => digitsOf(withoutCountryCode(text));

function standardizeAccountData({ telecoms, insurances = [], ...record }: PatientDemographics): string {
  const { personalDetails, emergencyContact } = record;
  const standard = {
    ...record,
    personalDetails: personalDetails && { ...personalDetails, ssn: digitsOf(personalDetails.ssn) },
    emergencyContact: emergencyContact && { ...emergencyContact, phone: phoneOf(emergencyContact.phone) },
    telecoms: telecoms?.map((telecom) => ({ ...telecom, phone: phoneOf(telecom.phone) })),
    insurances: insurances
      .filter((insurance) => !InsurancesFormModel.isInsuranceEmpty(insurance))
      .map((insurance) => ({
        ...insurance,
        id: undefined,
        showAddressFields: undefined,
        hasDeclinedInsurance: undefined,
      })),
  };
  return JSON.stringify(standard, (_name, value: unknown) => {
    if (value === null || value === '') return undefined; // a blank field is the same as a missing one
    return isRecord(value) ? sortedByName(value) : value;
  });
}

const isRecord = (value: unknown): value is object => typeof value === 'object' && !Array.isArray(value);

const sortedByName = (record: object): object =>
  Object.fromEntries(Object.entries(record).sort(([one], [other]) => (one < other ? -1 : 1)));
