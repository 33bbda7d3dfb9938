import type { PatientBalancesDto, PaymentReceiptDto, StatementDto } from '../../src/app/api/portal/billing.ts';
import type { CardOnFile } from '../../src/app/api/portal/card.ts';

/** What a patient owes, has paid and pays with. */
export interface BillingAccount {
  balances: Record<keyof PatientBalancesDto, number>;
  statements: StatementDto[];
  /** The newest come first. */
  receipts: PaymentReceiptDto[];
  cards: CardOnFile[];
  hasAutoCopayFailed: boolean;
}

export const newAccount = (balances: Partial<BillingAccount['balances']> = {}): BillingAccount => ({
  balances: {
    patientBalance: 0,
    unbilledBalance: 0,
    under31DaysBalance: 0,
    under61DaysBalance: 0,
    under91DaysBalance: 0,
    under121DaysBalance: 0,
    over120DaysBalance: 0,
    ...balances,
  },
  statements: [],
  receipts: [],
  cards: [],
  hasAutoCopayFailed: false,
});

/** The first day of a month; `offset` 0 is this month. */
function month(offset: number): Date {
  const today = new Date();
  return new Date(today.getFullYear(), today.getMonth() + offset, 1);
}

function statement(monthsAgo: number): StatementDto {
  const day = new Date(month(1 - monthsAgo).getTime() - 1); // the last day of that month
  return {
    rid: 300 + monthsAgo,
    name: `${day.toLocaleString('en', { month: 'long' })} statement`,
    date: `${day.toLocaleDateString('sv')}T00:00:00`,
  };
}

const receipt = (weeksAgo: number, more: Partial<PaymentReceiptDto> = {}): PaymentReceiptDto => ({
  rid: 9000 - weeksAgo,
  timeRecordAdded: new Date(Date.now() - (weeksAgo * 7 + 1) * 86_400_000).toISOString(),
  amount: 30,
  wasApplied: true,
  autoPayAuthorizationCode: `A${String(10_294 - weeksAgo)}`,
  autoPayLast4CCNumber: '4242',
  ...more,
});

function card(label: string, last4Digits: string, monthsLeft: number, isAuto = false): CardOnFile {
  const end = month(monthsLeft);
  return {
    id: `00000000-0000-4000-8000-00000000${last4Digits}`,
    label,
    token: `token-${last4Digits}`,
    last4Digits,
    expirationDate: `${String(end.getMonth() + 1).padStart(2, '0')}${String(end.getFullYear()).slice(2)}`,
    billingDetails: {
      preferredName: null,
      firstName: 'Maya',
      lastName: 'Tran',
      address: '482 Alder Street',
      address2: null,
      city: 'San Jose',
      state: 'CA',
      zipCode: '95112',
      email: null,
    },
    includeInPortal: true,
    selectedForAutoCopayPlan: isAuto,
  };
}

/** By patient uid. Patients without an entry have never had a bill. */
export const newBilling = (): Record<string, BillingAccount> => ({
  'patient-1001': {
    ...newAccount({ patientBalance: 145, unbilledBalance: 15, under31DaysBalance: 30, under61DaysBalance: 100 }),
    statements: Array.from({ length: 8 }, (_, index) => statement(index + 1)),
    receipts: [
      receipt(0),
      receipt(1, { amount: 1250, wasApplied: false, autoPayAuthorizationCode: null, autoPayLast4CCNumber: null }),
      ...Array.from({ length: 43 }, (_, index) => receipt(index + 2)),
    ],
    cards: [
      card('My everyday card', '4242', 16, true),
      card('Blue card', '1881', 23),
      card('Savings account card', '0042', -3),
      card('Mom’s card', '7310', 5),
    ],
  },
  'patient-1002': newAccount({ patientBalance: -10, under31DaysBalance: -10 }), // paid too much
  'patient-1004': newAccount({ patientBalance: 25.5, under31DaysBalance: 25.5 }),
  'patient-1005': {
    ...newAccount({ patientBalance: 80, over120DaysBalance: 80 }),
    statements: [statement(5)],
    cards: [card('Frank’s card', '5556', 30)],
  },
});
