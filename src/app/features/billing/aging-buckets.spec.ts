import type { PatientBalancesDto } from '../../api/portal/billing';
import { toAgingBucketRows } from './aging-buckets';

const chargesOf = (balances?: PatientBalancesDto) => toAgingBucketRows(balances).map(({ charges }) => charges);

it('counts a part of the balance that is left out as nothing, and knows nothing while there is no balance', () => {
  expect(chargesOf({ patientBalance: 30, under31DaysBalance: 30, over120DaysBalance: null })).toEqual([30, 0, 0, 0, 0]);
  expect(new Set(chargesOf())).toEqual(new Set([undefined]));
});
