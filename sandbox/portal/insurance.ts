import type { InsuranceInformation } from '../../src/app/api/portal/insurance.ts';
import type { InsurancesUpdateRequest } from '../../src/app/api/portal/patient-demographics.ts';
import type { Routes } from '../service.ts';
import { state } from '../state.ts';

const longest: Partial<Record<keyof InsuranceInformation, number>> = {
  insuranceName: 40,
  insuranceCity: 25,
  insuranceGroupNumber: 20,
  insuranceMemberId: 20,
};

export const insuranceRoutes: Routes = {
  'GET /v1/patients/{patientUid}/insurance-companies': () => [200, { items: state.insuranceCompanies }],

  'GET /v1/patients/{patientUid}/insurance-companies/{id}': ({ path }) => {
    const company = state.insuranceCompanies.find(({ uid }) => uid === path['id']);
    return company ? [200, company] : [404];
  },

  'PUT /v2/patients/{patientUid}/insurances': ({ path, body }) => {
    const patient = state.patients[path['patientUid'] ?? ''];
    const { data } = body as InsurancesUpdateRequest;
    if (state.failingPart === 'insurances') return [500];
    const problem = findProblem(data);
    if (!patient || problem) return [400, { errorMessage: problem }];
    patient.insurances = data;
    return [204];
  },
};

function findProblem(insurances: readonly InsuranceInformation[]): string | undefined {
  if (insurances.length === 0 || insurances.length > 3) return 'A patient has one to three insurances.';
  if (insurances.some(({ insuranceOrder }, index) => insuranceOrder !== index + 1)) return 'The order has gaps.';
  const isTooLong = insurances.some((insurance) =>
    Object.entries(longest).some(
      ([name, most]) => String(insurance[name as keyof InsuranceInformation] ?? '').length > most,
    ),
  );
  return isTooLong ? 'A text is too long.' : undefined;
}
