import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { BillingSummaryDto, PatientBillingInfoDto, PaymentReceiptDto } from '../../src/app/api/portal/billing.ts';
import type { CardOnFile, PaymentCardDto } from '../../src/app/api/portal/card.ts';
import type { PagedResult } from '../../src/app/api/portal/paged-result.ts';
import type { Call, Routes } from '../service.ts';
import { copied, state } from '../state.ts';
import { type BillingAccount, newAccount } from './billing-accounts.ts';

export const accountOf = ({ path }: Call, accounts = state.billing): BillingAccount =>
  (accounts[path['patientUid'] ?? ''] ??= newAccount());
const pdf = () => readFileSync(new URL('../files/statement.pdf', import.meta.url));

/** The fields in an order of the practice's own, as real services may write them. */
const inOwnOrder = <T extends object>(record: T): T => Object.fromEntries(Object.entries(record).reverse()) as T;

/** Lets one card pay all copays, or none without an `id`. */
function payCopaysWith(account: BillingAccount, id?: string): void {
  account.hasAutoCopayFailed = false;
  for (const card of account.cards) card.selectedForAutoCopayPlan = card.id === id;
}

function keep(account: BillingAccount, card: PaymentCardDto): CardOnFile {
  const kept = { ...card, id: randomUUID(), selectedForAutoCopayPlan: false };
  account.cards.push(kept);
  return kept;
}

function remove(account: BillingAccount, id?: string | null): [status: number] {
  const at = account.cards.findIndex((card) => card.id === id);
  if (at < 0) return [404];
  account.cards.splice(at, 1);
  return [204];
}

export const billingRoutes: Routes = {
  'GET /v1/patients/{patientUid}/balances': (call) => [200, accountOf(call, copied().billing).balances],

  'GET /v1/patients/{patientUid}/billing-summary': (call) => {
    const answer: BillingSummaryDto = {
      statements: accountOf(call).statements,
      standardMessage: 'Questions about a bill?\nCall us at 555-0142.',
      dunningNote: null,
      footerMessage: 'We are here from 9 to 5.',
      lastReceipt: null,
    };
    return [200, answer];
  },

  'GET /v1/patients/{patientUid}/payment-receipts': (call) => {
    const [page, size] = [Number(call.query.get('PageNumber')), Number(call.query.get('PageSize'))];
    const { receipts } = accountOf(call, copied().billing);
    const answer: PagedResult<PaymentReceiptDto> = {
      items: receipts.slice((page - 1) * size, page * size),
      currentPage: page,
      totalPages: Math.ceil(receipts.length / size),
    };
    return [200, answer];
  },

  'GET /v1/patients/{patientUid}/statements/{documentId}': (call) =>
    accountOf(call).statements.some(({ rid }) => rid === Number(call.path['documentId']))
      ? [200, pdf(), { 'Content-Type': 'application/pdf' }]
      : [404],
  'POST /v1/patients/{patientUid}/statement-bundles': () => [200, { fileName: 'statements 1.pdf' }],
  'GET /v1/patients/{patientUid}/statement-bundles/{fileName}': () => [
    200,
    pdf(),
    { 'Content-Type': 'application/pdf' },
  ],

  'GET /v1/patients/{patientUid}/billing-info': ({ path, claims }) => {
    const { firstName = null, lastName = null } = state.patients[path['patientUid'] ?? '']?.personalDetails ?? {};
    const address = { address: '482 Alder Street', address2: null, city: 'San Jose', state: 'CA', zipCode: '95112' };
    const answer: PatientBillingInfoDto = {
      patientBillingInformation: { preferredName: null, firstName, lastName, ...address, email: null },
      guarantorBillingInformation:
        claims['UserPatientTypeCustomClaim'] === '2' ? { firstName: 'Frank', lastName: 'Weber', ...address } : null,
    };
    return [200, answer];
  },

  'GET /v1/patients/{patientUid}/payment-cards': (call) => [
    200,
    { items: accountOf(call, copied().billing).cards.map(inOwnOrder) },
  ],
  'POST /v1/patients/{patientUid}/payment-cards': (call) => {
    const { id } = keep(accountOf(call), call.body as PaymentCardDto);
    return [200, { id }];
  },
  'PUT /v1/patients/{patientUid}/payment-cards': (call) => {
    const { selectedForAutoCopayPlan, ...changes } = call.body as CardOnFile;
    const card = accountOf(call).cards.find(({ id }) => id === changes.id);
    if (!card) return [404];
    Object.assign(card, changes);
    return [204];
  },
  'DELETE /v1/patients/{patientUid}/payment-cards': (call) => remove(accountOf(call), call.query.get('cardId')),

  'GET /v1/patients/{patientUid}/auto-copay': (call) => [
    200,
    { lastPaymentFailed: accountOf(call, copied().billing).hasAutoCopayFailed },
  ],
  'POST /v1/patients/{patientUid}/auto-copay': (call) => {
    payCopaysWith(accountOf(call), (call.body as { paymentCardId: string }).paymentCardId);
    return [200, {}];
  },
  'PUT /v1/patients/{patientUid}/auto-copay': (call) => {
    payCopaysWith(accountOf(call));
    return [204];
  },
  'POST /v1/patients/{patientUid}/auto-copay/card': (call) => {
    const account = accountOf(call);
    payCopaysWith(account, keep(account, (call.body as { paymentCard: PaymentCardDto }).paymentCard).id);
    return [200, {}];
  },
  'DELETE /v1/patients/{patientUid}/auto-copay/card/{cardId}': (call) => {
    payCopaysWith(accountOf(call));
    return remove(accountOf(call), call.path['cardId']);
  },
};
