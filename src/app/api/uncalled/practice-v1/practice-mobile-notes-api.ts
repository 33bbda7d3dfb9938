import { Injectable } from '@angular/core';
import { clientId, json, query, type Value } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeMobileNotesApi extends PracticeV1Client {
  readonly v1MobileNotesElementsAiGet = this.operation(
    'GET /v1/mobile-notes/elements/ai',
    json(),
    query<Value[]>('VisualDisplays'),
    query<Value[]>('DefinitionVersionStatuses'),
    query<Value[]>('SectionDefinitionIds'),
    query<Value[]>('StartTemplateStatuses'),
    query<Value[]>('StartTemplateIds'),
    query<Value[]>('StartTemplateDocumentTypes'),
    clientId,
  );
  readonly v1MobileNotesElementsGet = this.operation(
    'GET /v1/mobile-notes/elements',
    json(),
    query('RefName'),
    query('Id'),
    query('SectionDefinitionVersionId'),
    query<Value[]>('VisualDisplays'),
    query<Value[]>('DefinitionVersionStatuses'),
    query<Value[]>('StartTemplateStatuses'),
    query<Value[]>('SectionDefinitionIds'),
    clientId,
  );
  readonly v1MobileNotesSectionsGet = this.operation('GET /v1/mobile-notes/sections', json(), query<Value[]>('Statuses'), query<Value[]>('VisualDisplays'), query('XNotesStartTemplateId'), clientId);
  readonly v1MobileNotesTemplatesAiGet = this.operation('GET /v1/mobile-notes/templates/ai', json(), query('startTemplateId'), clientId);
}
