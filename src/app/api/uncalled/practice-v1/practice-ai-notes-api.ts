/*
 * Declares three JSON reads of AI note configuration, filtered through query values.
 */
import { Injectable } from '@angular/core';
import { clientId, json, query, type Value } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeAiNotesApi extends PracticeV1Client {
  /**
   * `query<Value[]>` types the two status filters as lists, while the others are single values.
   * Query names here start with a capital and must keep that spelling.
   */
  readonly apiV1AiNotesElementTemplatesGet = this.operation('GET /api/v1/ai-notes/element-templates', json(), query('CategoryRefName'), query<Value[]>('TemplateStatuses'), query<Value[]>('TemplateVersionStatuses'), query('InactiveTemplate'), query('InactiveTemplateVersion'), clientId);
  readonly apiV1AiNotesPromptTagsGet = this.operation('GET /api/v1/ai-notes/prompt-tags', json(), clientId);
  /**
   * Only `VersionStatuses` is a list; `TemplateStatus` is single.
   */
  readonly apiV1AiNotesPromptTemplatesGet = this.operation('GET /api/v1/ai-notes/prompt-templates', json(), query('CategoryRefName'), query('TemplateType'), query('TemplateStatus'), query<Value[]>('VersionStatuses'), clientId);
}
