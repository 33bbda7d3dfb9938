import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeEditorMacrosApi extends PracticeV1Client {
  readonly v1EditorMacrosDelete = this.operation('DELETE /v1/editor-macros', noAccept(), query('macroId'), clientId);
  readonly v1EditorMacrosGet = this.operation('GET /v1/editor-macros', json(), clientId);
  readonly v1EditorMacrosPost = this.operation('POST /v1/editor-macros', noAccept(), body(), clientId);
  readonly v1EditorMacrosPut = this.operation('PUT /v1/editor-macros', noAccept(), body(), clientId);
}
