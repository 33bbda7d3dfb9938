/*
 * Checks which handler `createHandler` picks and what that handler asks for, with the real
 * handlers and with stubs for the services around them. `handlerOf` sets up the injector and makes
 * a handler; `pageFor` runs it and reads the page request that the stub has recorded. The requests
 * and spies are shared by the tests and emptied before each one. A test that needs a second
 * handler has to reset the test bed first.
 */
import { TestBed } from '@angular/core/testing';
import { from, of, Subject } from 'rxjs';
import type { ClinicalFormItem } from '../../../api/portal/clinical-form';
import { appEnvironment, EnvironmentToken } from '../../../core/config/environment';
import { AuthService } from '../../../core/session/auth-service';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { type PortalPageRequest, PortalPages } from '../../../shared/portal-pages/portal-pages';
import { CompletedFormService } from '../completed-form-service';
import { ESignatureService } from '../e-signature/e-signature-service';
import { createHandler } from './create-handler';

/**
 * The id given here turns up in the address of a form that had to be begun, as `mobile/begun/`.
 */
const initiateForm = vi.fn(() => of('begun'));
const viewPdf = vi.fn(() => Promise.resolve());
const page = { messages$: new Subject<{ action: string }>(), requests: [] as PortalPageRequest[] };
const { PORTAL_BASE_URL: portal, OLD_PORTAL_BASE_URL: oldPortal } = appEnvironment;

function handlerOf(item: Partial<ClinicalFormItem>, tarnelEsignatureEligible = true) {
  // The tokens contain `+` and `/` on purpose: in an address they must arrive as `a%2Bb` and
  // `c%2Fd`, while a posted field carries `a+b` as it is.
  fillStorage(null, [StorageHelper.tokenKey, 'a+b'], [StorageHelper.refreshTokenKey, 'c/d']);
  TestBed.configureTestingModule({
    providers: [
      { provide: EnvironmentToken, useValue: { ...appEnvironment, featureFlags: { tarnelEsignatureEligible } } },
      { provide: AuthService, useValue: { refresh: () => of(true) } },
      {
        provide: PracticeConfigService,
        useValue: { practiceConfigCache$: () => of({ portalUrl: 'https://portal.test/zuna/harbor' }) },
      },
      { provide: ESignatureService, useValue: { initiateForm } },
      { provide: CompletedFormService, useValue: { viewPdf } },
      {
        provide: PortalPages,
        useValue: {
          open: (request: PortalPageRequest) => {
            page.requests.push(request);
            return page.messages$;
          },
        },
      },
    ],
  });
  // Both `createHandler` and the field initializers of the handlers call `inject`, which fails
  // outside an injection context.
  return TestBed.runInInjectionContext(() => createHandler({ title: 'Form', ...item }));
}

/** Which page a tap on the button asks for. */
async function pageFor(item: Partial<ClinicalFormItem>, mode: 'sign' | 'view' = 'sign') {
  // `from` takes the observable of `sign` as well as the promise of `view`. The item is copied
  // here, so an id that `sign` writes into it is lost to the caller.
  const opened = from(handlerOf(item)[mode]({ title: 'Form', ...item })).subscribe();
  const [request] = page.requests;
  opened.unsubscribe();
  // The address is worked out only when `page` is called. It stays undefined when no page was
  // requested, as with a PDF.
  return { address: await request?.page(), mayAskAgain: !!request?.openFailed };
}

beforeEach(() => {
  vi.clearAllMocks();
  page.requests = [];
});

const tokens = 'token=a%2Bb&refreshToken=c%2Fd&type=esignature';
/**
 * A questionnaire is reached through a posted log-on, so an object with fields is expected instead
 * of an address; the document id `m` is in the return address.
 */
const logOn = {
  url: `${oldPortal}/harbor/PatientAuthentication/LogOn`,
  fields: { token: 'a+b', succeedReturnUrl: `${oldPortal}/harbor/PatientDocuments/m`, failedReturnUrl: portal },
};

it.each<[string, Partial<ClinicalFormItem>, unknown]>([
  ['a form that has to be begun', { tarnelESignatureRequestId: 'r' }, `begun/?${tokens}&requestId=r`],
  ['a form', { tarnelESignatureRequestId: 'r', tarnelESignatureFormId: 'f' }, `f/?${tokens}&requestId=r`],
  ['a treatment plan', { treatmentPlanFormId: 't' }, `t/?${tokens}&requestId=undefined`],
])('opens %s on the page for phones, and asks when it doesn’t come', async (_, item, end) => {
  const address = `${portal}/harbor/clinical-form/mobile/${String(end)}`;
  expect(await pageFor(item)).toEqual({ address, mayAskAgain: true });
});

it('goes on with a form that was put aside, though the list doesn’t know yet that it was begun', () => {
  // Both taps must get this same object, without `pageFor` and its copy: the first `sign` writes
  // the id `begun` into it, and the second finds it there and skips `initiateForm`.
  const item = { title: 'Form', tarnelESignatureRequestId: 'r' };
  from(handlerOf(item).sign(item)).subscribe().unsubscribe();
  TestBed.resetTestingModule();
  from(handlerOf(item).sign(item)).subscribe().unsubscribe();
  expect(page.requests).toHaveLength(2);
  expect(initiateForm).toHaveBeenCalledOnce();
});

it('opens a questionnaire on the older portal, also once it is answered', async () => {
  // Has two ids to show that the questionnaire goes before the treatment plan.
  const item = { measureFormId: 'm', treatmentPlanFormId: 't' };
  expect(await pageFor(item)).toEqual({ address: logOn, mayAskAgain: false });
  TestBed.resetTestingModule();
  expect(await pageFor(item, 'view')).toMatchObject({ address: logOn });
});

it('shows what was signed as a PDF', async () => {
  expect(await pageFor({ treatmentPlanFormId: 't', documentId: 5 }, 'view')).toMatchObject({ address: undefined });
  expect(viewPdf).toHaveBeenCalledExactlyOnceWith(5);
});

it('knows no way to open a form without an id, or one whose kind is switched off', () => {
  expect(() => handlerOf({})).toThrow('Invalid clinical form');
  TestBed.resetTestingModule();
  expect(() => handlerOf({ tarnelESignatureRequestId: 'r' }, false)).toThrow('Invalid clinical form');
});

it('tells that the patient is done only when the page says so', () => {
  const item = { title: 'Plan', treatmentPlanFormId: 't' };
  const handler = handlerOf(item);
  const done = vi.fn();
  // Has to come before the messages, since a Subject doesn't repeat what it sent earlier.
  handler.statusChanged().subscribe(done);
  from(handler.sign(item)).subscribe();
  page.messages$.next({ action: 'openSucceed' });
  expect(done).not.toHaveBeenCalled();
  page.messages$.next({ action: 'close' });
  expect(done).toHaveBeenCalledOnce();
});
