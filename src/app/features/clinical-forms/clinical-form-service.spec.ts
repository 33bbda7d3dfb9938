/*
 * Tests how the service turns dates and statuses into descriptions and flags, what it makes of
 * empty pages and shared documents, when it asks for feedback and how it reports a missing
 * document. The APIs, the file source and the feedback service are small fakes. The translation
 * service is real and gets three English texts.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { firstValueFrom, of, throwError } from 'rxjs';
import type { ClinicalFormItem } from '../../api/portal/clinical-form';
import { PortalClinicalFormsApi } from '../../api/portal/portal-clinical-forms-api';
import { PortalSharedDocumentsApi } from '../../api/portal/portal-shared-documents-api';
import { PortalV2ClinicalFormsApi } from '../../api/portal-v2/portal-v2-clinical-forms-api';
import { NotFoundError } from '../../base/errors/errors';
import { fillStorage } from '../../core/storage/fill-storage.testing';
import { ResourcesService } from '../../shared/documents/resources-service';
import { FeedbackService } from '../feedback/feedback-service';
import { ClinicalFormService } from './clinical-form-service';

/**
 * Returns an observable because the service subscribes to the result.
 */
const ask = vi.fn(() => of(true));
const getPage = vi.fn();
const getDocumentBlob = vi.fn();

/**
 * Called inside the tests and not in `beforeEach`, so that a test can set the time zone, the clock
 * and the answers first.
 */
function create(): ClinicalFormService {
  fillStorage({ sub: 'p' });
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: PortalClinicalFormsApi, useValue: { v1PatientsPatientUidClinicalFormsSignatureNeededGet: getPage } },
      { provide: PortalV2ClinicalFormsApi, useValue: {} },
      {
        provide: PortalSharedDocumentsApi,
        useValue: {
          v1PatientsPatientUidSharedDocumentsGet: () =>
            of([{ rid: 8, documentName: 'Care plan', documentDate: '2026-12-01' }]),
        },
      },
      { provide: ResourcesService, useValue: { getDocumentBlob } },
      { provide: FeedbackService, useValue: { checkAndEmitFeedbackDisplay: ask } },
    ],
  });
  const dictionary = TestBed.inject(TranslateService);
  const clinicalForms = {
    COMPLETED_ON: 'Completed {{date}}',
    DUE_ON: 'Due {{date}}',
    PAST_DUE_ON: 'Past Due {{date}}',
  };
  // Has to happen before the service describes a form: it translates with `instant`, which doesn't
  // wait for texts and would give back the key.
  dictionary.setTranslation('en', { clinicalForms });
  dictionary.use('en');
  return TestBed.inject(ClinicalFormService);
}

beforeEach(() => {
  vi.clearAllMocks();
  // Months count from zero, so 11 is December. Half an hour before midnight, zones west of
  // Greenwich already have the next day in UTC, which would show a mix-up of the two. Timers other
  // than `Date` stay real.
  vi.useFakeTimers({ now: new Date(2026, 11, 22, 23, 30), toFake: ['Date'] });
});
afterEach(() => {
  // The clock and the stubbed `TZ` would otherwise leak into later tests.
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

/**
 * Turns no-break spaces into plain ones, so that the expected texts can be typed normally.
 */
const plain = ({ description = '', ...item }: ClinicalFormItem) => ({
  ...item,
  description: description.replaceAll('\u00a0', ' '),
});

// Each row adds fields to a bare form and names just the results it cares about, since
// `toMatchObject` ignores the rest. A form that was signed late stays past due, although its
// description speaks of the completion.
it.each<[string, Partial<ClinicalFormItem>, Partial<ClinicalFormItem>]>([
  ['due today', { dueDate: '2026-12-22' }, { description: 'Due Dec 22, 2026', isPastDue: false, isSigned: false }],
  ['overdue', { dueDate: '2026-12-21' }, { description: 'Past Due Dec 21, 2026', isPastDue: true, isSigned: false }],
  ['without dates', {}, { description: '', isPastDue: false, isSigned: false }],
  [
    'signed late',
    { dueDate: '2026-12-01', completedDate: '2026-12-05', eSignatureStatus: 'Signed' },
    { description: 'Completed Dec 5, 2026', isPastDue: true, isSigned: true },
  ],
  ['answered', { measureFormStatus: 'PatientCompleted' }, { isSigned: true }],
  ['agreed on', { treatmentPlanStatus: 'Active' }, { isSigned: true }],
  ['agreed on and over', { treatmentPlanStatus: 'Closed' }, { isSigned: true }],
  ['waiting', { treatmentPlanStatus: 'Pending', measureFormStatus: 'Assigned' }, { isSigned: false }],
])('tells of a form that is %s', (_, item, expected) => {
  const [parsed] = create().parseClinicalForms([{ title: 'Form', ...item }]);
  expect(parsed && plain(parsed)).toMatchObject(expected);
});

// `Date` reads a day without a time as midnight UTC, which in Honolulu is still the afternoon
// before. Auckland is the opposite case: at 0:30 on December 22 there, UTC still has December 21.
it.each(['Pacific/Honolulu', 'Pacific/Auckland'])('keeps the day that a form is due, also in %s', (zone) => {
  vi.stubEnv('TZ', zone);
  vi.setSystemTime(new Date(2026, 11, 22, 0, 30));
  const [today, yesterday] = create().parseClinicalForms(
    ['2026-12-22', '2026-12-21T00:00:00'].map((dueDate) => ({ title: 'Form', dueDate })),
  );
  expect([today, yesterday].map((form) => form && plain(form).description)).toEqual([
    'Due Dec 22, 2026',
    'Past Due Dec 21, 2026',
  ]);
});

it('gives a page without forms as it is, and shares documents as signed items', async () => {
  getPage.mockReturnValue(of({ items: null, currentPage: 1, totalPages: 0 }));
  const forms = create();
  // The null list becomes an empty one, while the page numbers pass through unchanged.
  expect(await firstValueFrom(forms.getClinicalFormsNeedSignature(1, 5))).toEqual({
    items: [],
    currentPage: 1,
    totalPages: 0,
  });
  expect(getPage).toHaveBeenCalledExactlyOnceWith('p', 'All', 1, 5);
  const documents = await firstValueFrom(forms.getSharedDocuments());
  expect(documents.map(plain)).toEqual([
    { title: 'Care plan', description: 'Dec 1, 2026', documentId: 8, isSigned: true, isSharedDocument: true },
  ]);
});

// A form without any of the ids counts as done, just like an empty list. In the last row, a single
// form with a plan id is enough to hold the question back.
it.each<[boolean, Partial<ClinicalFormItem>[]]>([
  [true, []],
  [true, [{}]],
  [false, [{}, { treatmentPlanFormId: 'plan' }]],
])('asks how it went: %s when these are left: %o', (isAsked, left) => {
  create().checkAndEmitFeedbackPrompt(left.map((item) => ({ title: 'Form', ...item })));
  expect(ask.mock.calls).toEqual(isAsked ? [['PatientPortal', 'ClinicalForm']] : []);
});

it('says in words that a document is gone', async () => {
  getDocumentBlob.mockReturnValue(throwError(() => new NotFoundError()));
  await expect(firstValueFrom(create().downloadDocument(8))).rejects.toThrow(
    'The practice no longer has this document',
  );
});
