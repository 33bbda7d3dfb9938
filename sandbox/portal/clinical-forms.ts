import type { ClinicalFormItem } from '../../src/app/api/portal/clinical-form.ts';
import type { PortalDocumentDto } from '../../src/app/api/portal/document.ts';
import type { PagedResult } from '../../src/app/api/portal/paged-result.ts';
import type { Call, Routes } from '../service.ts';
import { state } from '../state.ts';

export const formsOf = (patientUid = ''): ClinicalFormItem[] => (state.clinicalForms[patientUid] ??= []);
const sharedWith = (patientUid = '') => (state.chartDocuments[patientUid] ??= []);

function page(forms: readonly ClinicalFormItem[], { query }: Call): PagedResult<ClinicalFormItem> {
  const [number, size] = [Number(query.get('PageNumber')), Number(query.get('PageSize'))];
  return {
    items: forms.slice((number - 1) * size, number * size),
    currentPage: number,
    totalPages: Math.ceil(forms.length / size),
  };
}

let lastDocumentId = 1000;

/** Marks a form as filled in by the patient. All but measures get a file. */
export function complete(form: ClinicalFormItem): void {
  form.completedDate = new Date().toLocaleDateString('sv');
  if (form.measureFormId) {
    form.measureFormStatus = 'PatientCompleted';
    return;
  }
  form.documentId = ++lastDocumentId;
  if (form.treatmentPlanFormId) form.treatmentPlanStatus = 'Active';
  else form.eSignatureStatus = 'Signed';
}

/** Files of completed forms and of the chart; the ending tells their type. */
export const chartFilesOf = (patientUid = ''): PortalDocumentDto[] => [
  ...formsOf(patientUid).map(({ documentId, title }) => ({ rid: documentId ?? 0, name: `${title}.pdf` })),
  ...sharedWith(patientUid).map(({ rid, documentName }, at) => ({
    rid,
    name: `${documentName}.${at % 2 === 0 ? 'pdf' : 'docx'}`,
  })),
];

/** The newest come first. */
const completedBy = (patientUid = '') =>
  formsOf(patientUid)
    .filter(({ completedDate }) => completedDate)
    .sort((a, b) => String(b.completedDate).localeCompare(String(a.completedDate)));

export const clinicalFormRoutes: Routes = {
  'GET /v1/patients/{patientUid}/clinical-forms': (call) => [200, page(completedBy(call.path['patientUid']), call)],
  'GET /v1/patients/{patientUid}/clinical-forms/signature-needed': (call) => {
    const open = formsOf(call.path['patientUid']).filter(({ completedDate }) => !completedDate);
    return [200, page(open, call)];
  },
  'GET /v2/patients/{patientUid}/clinical-forms': ({ path }) => [200, completedBy(path['patientUid'])],
  'GET /v1/patients/{patientUid}/shared-documents': ({ path }) => [200, sharedWith(path['patientUid'])],
};
