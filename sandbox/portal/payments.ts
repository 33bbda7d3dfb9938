import type { PaymentRequestDto, PaymentResultDto } from '../../src/app/api/portal/payment.ts';
import type { Answer, Routes } from '../service.ts';
import { state } from '../state.ts';
import { findAppointment, takeOutOfSeries } from './appointments.ts';
import type { BillingAccount } from './billing-accounts.ts';
import { accountOf } from './billing.ts';
import type { PaymentTrouble } from './portal-state.ts';

const troubles: Readonly<Partial<Record<PaymentTrouble, Answer>>> = { 'no answer': [0], 'error 500': [500] };

/** Parts of a balance. */
const oldestFirst = [
  'over120DaysBalance',
  'under121DaysBalance',
  'under91DaysBalance',
  'under61DaysBalance',
  'under31DaysBalance',
  'unbilledBalance',
] as const;

function lower(balances: BillingAccount['balances'], amount: number): void {
  balances.patientBalance = toCents(balances.patientBalance - amount);
  let rest = amount;
  for (const part of oldestFirst) {
    const paid = Math.min(rest, Math.max(0, balances[part]));
    balances[part] = toCents(balances[part] - paid);
    rest -= paid;
  }
  balances.under31DaysBalance = toCents(balances.under31DaysBalance - rest); // negative when too much was paid
}

const toCents = (amount: number) => Math.round(amount * 100) / 100;

export const paymentRoutes: Routes = {
  'POST /v1/patients/{patientUid}/payments': (call) => {
    if (state.paymentTrouble === 'refused') return [400, { errorMessage: 'The card was declined.' }];
    const { amount, paymentCardDetails: card, appointment } = call.body as PaymentRequestDto;
    const account = accountOf(call);
    const rid = Math.max(9000, ...account.receipts.map((receipt) => receipt.rid)) + 1;
    account.receipts.unshift({
      rid,
      timeRecordAdded: new Date().toISOString(),
      amount,
      wasApplied: true,
      autoPayAuthorizationCode: `A${String(rid + 1294)}`,
      autoPayLast4CCNumber: card.last4Digits,
    });
    lower(account.balances, amount);
    const paid = appointment && findAppointment(call.path['patientUid'], appointment.rid, appointment.start);
    if (paid) {
      paid.copay = 0;
      takeOutOfSeries(paid);
    }
    const answer: PaymentResultDto = { rid, appointmentRid: paid?.rid ?? null };
    return (state.paymentTrouble && troubles[state.paymentTrouble]) ?? [200, answer];
  },
  'GET /v1/patients/{patientUid}/payment-receipts/{receiptId}': (call) => {
    if (state.paymentTrouble === 'no receipt') return [500];
    const receipt = accountOf(call).receipts.find(({ rid }) => rid === Number(call.path['receiptId']));
    return receipt ? [200, receipt] : [404];
  },
};
