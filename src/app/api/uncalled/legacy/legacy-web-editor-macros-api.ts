/*
 * Declares the list, save and delete calls for web editor macros on a single route, told apart by
 * their verb.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyWebEditorMacrosApi extends LegacyClient {
  /**
   * The shared route has no placeholder, so macroId is a required query value.
   */
  readonly webEditorMacrosDelete = this.operation('DELETE /api/web-editor-macros', json(), required(query('macroId')), apiVersion);
  readonly webEditorMacrosGet = this.operation('GET /api/web-editor-macros', json(), apiVersion);
  readonly webEditorMacrosSave = this.operation('POST /api/web-editor-macros', json(), required(body('macro')), apiVersion);
}
