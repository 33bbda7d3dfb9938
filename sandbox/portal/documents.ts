import { readFileSync } from 'node:fs';
import type { PortalDocumentDto } from '../../src/app/api/portal/document.ts';
import type { PagedResult } from '../../src/app/api/portal/paged-result.ts';
import type { Routes } from '../service.ts';
import { state } from '../state.ts';
import { chartFilesOf } from './clinical-forms.ts';
import { brokenDocument } from './document-list.ts';

const read = (file: string) => readFileSync(new URL(`../files/${file}`, import.meta.url));
const docx = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';

/** Every patient sees the same. */
export const documentRoutes: Routes = {
  'GET /v1/patients/{patientUid}/documents': ({ query }) => {
    const [page, size] = [Number(query.get('PageNumber')), Number(query.get('PageSize'))];
    const answer: PagedResult<PortalDocumentDto> = {
      items: state.documents.slice((page - 1) * size, page * size),
      currentPage: page,
      totalPages: Math.ceil(state.documents.length / size),
    };
    return [200, answer];
  },

  'GET /v1/patients/{patientUid}/documents/{id}': ({ path }) => {
    const name = [...state.documents, ...chartFilesOf(path['patientUid'])].find(
      ({ rid }) => rid === Number(path['id']),
    )?.name;
    if (!name) return [404];
    if (name === brokenDocument) return [500];
    return name.endsWith('.docx')
      ? [200, read('letter.docx'), { 'Content-Type': docx }]
      : [200, read('two-pages.pdf'), { 'Content-Type': 'application/pdf' }];
  },
};
