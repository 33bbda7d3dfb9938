import { randomUUID } from 'node:crypto';
import type { ClinicalFormItem } from '../../src/app/api/portal/clinical-form.ts';
import { escape } from '../own-page/html.ts';
import { complete, formsOf } from '../portal/clinical-forms.ts';
import type { Answer, Call, Routes } from '../service.ts';
import { state } from '../state.ts';
import { verify } from '../tokens.ts';
import { talkToApp } from './talk-to-app.ts';

/** A form with one question. Its button posts to the page's own address, and sends the app "close". */
const formPage = (title: string, question: string, button: string) => `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width" />
  <title>${escape(title)}</title>
  <style>
    body { margin: 0; padding: 24px 20px; font: 17px/1.5 system-ui; color: #222; background: #fff }
    h1 { font-size: 24px; line-height: 1.3 }
    label { display: flex; gap: 12px; padding: 12px 0 }
    input { flex: none; width: 24px; height: 24px; margin: 0 }
    button { width: 100%; min-height: 52px; margin-top: 12px; border: 0; background: #2f5d50; color: #fff; font: inherit }
  </style>
  <main>
    <h1>${escape(title)}</h1>
    <form>
      <label><input type="checkbox" required /> ${question}</label>
      <button>${button}</button>
    </form>
  </main>
  <script>
    ${talkToApp()}
    document.querySelector('form').onsubmit = async (event) => {
      event.preventDefault();
      const { ok } = await fetch(location.href, { method: 'POST' });
      if (ok) send({ action: 'close' });
    };
  </script>
</html>`;

const notHere: Answer = [403, '<!doctype html><html lang="en"><title>Sign in</title><h1>Please sign in</h1></html>'];

/**
 * The tokens in the page's address begin a session of its own, which outlives the app's. For a treatment plan the app
 * sends "undefined" as `requestId`.
 */
function findFormToSign({ path, query }: Call): ClinicalFormItem | undefined {
  const token = query.get('token') ?? '';
  const claims = verify(token);
  const isSignedIn = claims && state.refreshTokens.has(query.get('refreshToken') ?? '');
  if (isSignedIn) state.portalSessions.set(token, String(claims['sub']));
  if (query.get('type') !== 'esignature') return undefined;
  return formsOf(state.portalSessions.get(token)).find(
    ({ treatmentPlanFormId, tarnelESignatureFormId, tarnelESignatureRequestId }) =>
      (treatmentPlanFormId ?? tarnelESignatureFormId) === path['formId'] &&
      String(tarnelESignatureRequestId) === query.get('requestId'),
  );
}

/** Finds the measure form of a patient who has logged on to the older portal. */
function findMeasureForm({ path, query }: Call): ClinicalFormItem | undefined {
  const patientUid = state.portalSessions.get(query.get('session') ?? '');
  return formsOf(patientUid).find(({ measureFormId }) => measureFormId === path['formId']);
}

const leadTo = (address: string): Answer => [303, undefined, { Location: address }];

const finish = (form: ClinicalFormItem | undefined): Answer => {
  if (!form) return notHere;
  complete(form);
  return [204];
};

const formForPhones = '/zuna/{practice}/clinical-form/mobile/{formId}/';
const measureForm = '/portal/{practice}/PatientDocuments/{formId}';

export const formPageRoutes: Routes = {
  [`GET ${formForPhones}`]: (call) => {
    const form = findFormToSign(call);
    return form ? [200, formPage(form.title, 'I have read this and agree.', 'Sign and send')] : notHere;
  },
  [`POST ${formForPhones}`]: (call) => finish(findFormToSign(call)),

  'POST /portal/{practice}/PatientAuthentication/LogOn': ({ body }) => {
    const fields = new URLSearchParams(String(body));
    const claims = verify(fields.get('token') ?? '');
    if (!claims) return leadTo(fields.get('failedReturnUrl') ?? '');
    const session = randomUUID();
    state.portalSessions.set(session, String(claims['sub']));
    return leadTo(`${fields.get('succeedReturnUrl') ?? ''}?session=${session}`);
  },
  [`GET ${measureForm}`]: (call) => {
    const form = findMeasureForm(call);
    return form ? [200, formPage(form.title, 'On most days I felt well.', 'Send my answers')] : notHere;
  },
  [`POST ${measureForm}`]: (call) => finish(findMeasureForm(call)),
};
