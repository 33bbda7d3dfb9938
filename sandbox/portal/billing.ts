import type { PatientBalancesDto } from '../../src/app/api/portal/billing.ts';
import type { Routes } from '../service.ts';
import { state } from '../state.ts';

/** What patients owe. */
export const billingRoutes: Routes = {
  'GET /v1/patients/{patientUid}/balances': ({ path }) => {
    const patientBalance = state.balances[path['patientUid'] ?? ''] ?? 0;
    const answer: PatientBalancesDto = {
      patientBalance,
      unbilledBalance: 0,
      under31DaysBalance: patientBalance,
      under61DaysBalance: 0,
      under91DaysBalance: 0,
      under121DaysBalance: 0,
      over120DaysBalance: 0,
    };
    return [200, answer];
  },
};
