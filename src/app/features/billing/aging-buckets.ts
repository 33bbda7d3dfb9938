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
  const sumOf = (...parts: readonly (keyof PatientBalancesDto)[]) =>
    balances && parts.reduce((sum, part) => sum + (balances[part] ?? 0), 0);
  const charges: Readonly<Record<AgingBucket, number | undefined>> = {
    [AgingBucket.Current]: sumOf('under31DaysBalance', 'unbilledBalance'),
    [AgingBucket.From31To60]: sumOf('under61DaysBalance'),
    [AgingBucket.From61To90]: sumOf('under91DaysBalance'),
    [AgingBucket.From91To120]: sumOf('under121DaysBalance'),
    [AgingBucket.Over120]: sumOf('over120DaysBalance'),
  };
  return Object.values(AgingBucket).map((title) => ({
    title,
    chargesStatus: title === AgingBucket.Current ? ChargeStatus.CURRENT_CHARGES : ChargeStatus.PAST_DUE,
    charges: charges[title],
  }));
}
