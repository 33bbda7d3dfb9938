/*
 * Declares the list, create, update and delete calls for scheduler views on one resource path.
 */
import { Injectable } from '@angular/core';
import { apiVersion, body, json, noAccept, path, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacySchedulerViewsApi extends LegacyClient {
  readonly schedulerViewsDelete = this.operation('DELETE /api/SchedulerViews/{id}', noAccept(), path('id'), apiVersion);
  readonly schedulerViewsGet = this.operation('GET /api/SchedulerViews', json(), apiVersion);
  readonly schedulerViewsPost = this.operation('POST /api/SchedulerViews', json(), required(body('value')), apiVersion);
  /**
   * The id comes from the path and the content from the body, so a caller passes both; creating
   * takes the body alone.
   */
  readonly schedulerViewsPut = this.operation('PUT /api/SchedulerViews/{id}', json(), path('id'), required(body('value')), apiVersion);
}
