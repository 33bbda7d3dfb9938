import type { PortalDocumentDto } from '../../src/app/api/portal/document.ts';

/** The document whose download fails. */
export const brokenDocument = 'Old scan.pdf';

export const newDocuments = (): PortalDocumentDto[] =>
  [
    'Welcome to Harbor Lane.pdf',
    'My crisis plan.docx',
    'Fees 2026/2027.pdf',
    brokenDocument,
    'Notice_of_privacy_practices_and_patient_rights_2026_revised.pdf',
    ...Array.from({ length: 40 }, (_, index) => `Sleep diary, week ${String(index + 1)}.pdf`),
  ].map((name, index) => ({ rid: 501 + index, name }));
