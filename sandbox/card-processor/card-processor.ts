import { randomUUID } from 'node:crypto';
import type { Routes, Service } from '../service.ts';
import { state } from '../state.ts';
import { cardForm } from './card-form.ts';

/** What the app asks the portal for before it opens the card processor's form. */
export const cardEntryRoutes: Routes = {
  'GET /v1/patients/{patientUid}/payment-tokens': () => {
    const token = randomUUID();
    state.transactionTokens.add(token);
    return [200, token];
  },
  'GET /v1/patients/{patientUid}/paywithconvergejs-url': ({ headers }) => {
    const form = `http://${headers.host ?? ''}/processor/card-form`;
    return [200, `${headers.origin ?? ''}/pay-with-converge.js?form=${encodeURIComponent(form)}`];
  },
};

const buttons = {
  onApproval: 'Use this card',
  onDeclined: 'Decline the card',
  onCancelled: 'Cancel',
  onError: 'Fail',
};

/** The card processor's form. Each transaction token opens it once. */
export const cardProcessor: Service = {
  open: {
    'GET /card-form': ({ query }) => {
      const isKnown = state.transactionTokens.delete(query.get('ssl_txn_auth_token') ?? '');
      const name = ['ssl_first_name', 'ssl_last_name'].map((key) => decodeURIComponent(query.get(key) ?? ''));
      const script = `
        const send = (callback, answer) => parent.postMessage({ callback, answer }, '*');
        const tell = (callback, { number, expiry }) =>
          send(callback, callback === 'onApproval'
            ? { ssl_token: 'token-' + number.slice(-4), ssl_card_number: '40**********' + number.slice(-4), ssl_exp_date: expiry }
            : { ssl_result_message: callback });
        send(${isKnown ? "'onReady'" : "'onError', 'Unknown transaction token'"});`;
      return [200, cardForm(name.join(' '), buttons, script)];
    },
  },
};
