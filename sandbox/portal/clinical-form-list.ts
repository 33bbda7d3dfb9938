import type { ClinicalFormItem } from '../../src/app/api/portal/clinical-form.ts';
import type { SharedDocument } from '../../src/app/api/portal/document.ts';

const day = (offset: number) => new Date(Date.now() + offset * 86_400_000).toLocaleDateString('sv');

/** A completed form with a file. */
const signed = (title: string, daysAgo: number, at: number): ClinicalFormItem => ({
  title,
  dueDate: day(7 - daysAgo),
  completedDate: day(-daysAgo),
  documentId: 700 + at,
  tarnelESignatureRequestId: `request-${String(at)}`,
  tarnelESignatureFormId: `form-${String(at)}`,
  eSignatureStatus: 'Signed',
});

/** Forms of each kind: four to fill in and twelve completed ones. */
const newForms = (): ClinicalFormItem[] => [
  {
    title: 'Consent to telehealth',
    dueDate: day(-40),
    tarnelESignatureRequestId: 'request-1',
    eSignatureStatus: 'Requested',
  },
  {
    title: 'How have you been feeling?',
    dueDate: day(6),
    measureFormId: 'measure-2',
    measureFormStatus: 'Assigned',
  },
  {
    title: 'Treatment plan for the winter',
    dueDate: day(0),
    treatmentPlanFormId: 'plan-3',
    treatmentPlanStatus: 'Pending',
  },
  {
    title: 'Medical history',
    tarnelESignatureRequestId: 'request-4',
    tarnelESignatureFormId: 'form-4',
    eSignatureStatus: 'Requested',
  },
  {
    title: 'Treatment plan for the summer',
    completedDate: day(-120),
    documentId: 705,
    treatmentPlanFormId: 'plan-5',
    treatmentPlanStatus: 'Active',
  },
  {
    title: 'How well do you sleep?',
    completedDate: day(-125),
    measureFormId: 'measure-6',
    measureFormStatus: 'PatientCompleted',
  },
  ...[
    'Notice of privacy practices',
    'Insurance consent',
    'Emergency contact',
    'Financial agreement',
    'Release of information',
    'Consent to treatment',
    'Medications',
    'Consent to group therapy',
    'Contact by text message',
    'Cancellation policy',
  ].map((title, at) => signed(title, 130 + at, 7 + at)),
];

const newSharedDocuments = (): SharedDocument[] => [
  { rid: 801, documentName: 'Care plan', documentDate: day(-30) },
  { rid: 802, documentName: 'Visit summary', documentDate: day(-50) },
];

/** By patient uid. */
export const newClinicalForms = (): Record<string, ClinicalFormItem[]> => ({ 'patient-1001': newForms() });
export const newChartDocuments = (): Record<string, SharedDocument[]> => ({ 'patient-1001': newSharedDocuments() });
