import type { PatientBalancesDto } from '../../api/portal/billing';

/** How long ago something was charged; the values are keys of the dictionary. */
export enum AgingBucket {
  Current = 'billing.FROM_0_TO_30',
  From31To60 = 'billing.FROM_31_TO_60',
  From61To90 = 'billing.FROM_61_TO_90',
  From91To120 = 'billing.FROM_91_TO_120',
  Over120 = 'billing.OVER_120',
}

export enum ChargeStatus {
  CURRENT_CHARGES = 'billing.CURRENT_CHARGES',
  PAST_DUE = 'billing.PAST_DUE',
}

/** What is owed from one span of time. */
export interface AgingBucketRow {
  readonly title: AgingBucket;
  readonly chargesStatus: ChargeStatus;
  /** In US dollars; undefined while it isn't known. */
  readonly charges: number | undefined;
}

/** The latest charges come first. What hasn't been billed yet counts as current. */
export function toAgingBucketRows(balances?: PatientBalancesDto): readonly AgingBucketRow[] {
  const charges: Readonly<Record<AgingBucket, number | undefined>> = {
    [AgingBucket.Current]: balances && balances.under31DaysBalance + balances.unbilledBalance,
    [AgingBucket.From31To60]: balances?.under61DaysBalance,
    [AgingBucket.From61To90]: balances?.under91DaysBalance,
    [AgingBucket.From91To120]: balances?.under121DaysBalance,
    [AgingBucket.Over120]: balances?.over120DaysBalance,
  };
  return Object.values(AgingBucket).map((title) => ({
    title,
    chargesStatus: title === AgingBucket.Current ? ChargeStatus.CURRENT_CHARGES : ChargeStatus.PAST_DUE,
    charges: charges[title],
  }));
}
