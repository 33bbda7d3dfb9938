/*
 * Declares two JSON reads of measurement reference data for charts.
 */
import { Injectable } from '@angular/core';
import { clientId, json, query } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeChartApi extends PracticeV1Client {
  readonly v1ChartRefdataMeasurementTypesGet = this.operation('GET /v1/chart/refdata/measurement-types', json(), clientId);
  /**
   * Narrows by `measurementTypeId` in the query, although the codes sit beneath the types in the
   * path.
   */
  readonly v1ChartRefdataMeasurementTypesLoincCodesGet = this.operation('GET /v1/chart/refdata/measurement-types/loinc-codes', json(), query('measurementTypeId'), clientId);
}
