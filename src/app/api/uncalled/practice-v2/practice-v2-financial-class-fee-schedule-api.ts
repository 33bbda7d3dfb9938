/*
 * Declares the V2 fee schedule calls, nested in three levels: a financial class holds schedules,
 * and a schedule holds date ranges. In the URLs, financialClassId is the class, the plain id is
 * the schedule and dateRangeId is the range. Reads of data expect JSON, while copies, downloads
 * and deletes use noAccept().
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2FinancialClassFeeScheduleApi extends PracticeV2Client {
  readonly v2FinancialClassFinancialClassIdFeeScheduleGet = this.operation('GET /v2/financial-class/{financialClassId}/fee-schedule', json(), path('financialClassId'), clientId);
  /**
   * The id in the path is the schedule being copied; details of the copy go in the body.
   */
  readonly v2FinancialClassFinancialClassIdFeeScheduleIdCopyPost = this.operation('POST /v2/financial-class/{financialClassId}/fee-schedule/{id}/copy', noAccept(), path('financialClassId'), path('id'), body(), clientId);
  /**
   * Downloads one date range; the variant further down without dateRangeId covers the schedule.
   */
  readonly v2FinancialClassFinancialClassIdFeeScheduleIdDateRangeDateRangeIdDownloadGet = this.operation('GET /v2/financial-class/{financialClassId}/fee-schedule/{id}/date-range/{dateRangeId}/download', noAccept(), path('financialClassId'), path('id'), path('dateRangeId'), clientId);
  /**
   * With financialClassId 3, id 7 and dateRangeId 2 the path becomes
   * /v2/financial-class/3/fee-schedule/7/date-range/2. Swapping two of the ids still gives a
   * well-formed URL, so a mix-up would not show in its shape.
   */
  readonly v2FinancialClassFinancialClassIdFeeScheduleIdDateRangeDateRangeIdGet = this.operation('GET /v2/financial-class/{financialClassId}/fee-schedule/{id}/date-range/{dateRangeId}', json(), path('financialClassId'), path('id'), path('dateRangeId'), clientId);
  /**
   * Posts to a date range that is already named in the URL, so dateRangeId is needed here as well
   * as the body.
   */
  readonly v2FinancialClassFinancialClassIdFeeScheduleIdDateRangeDateRangeIdPost = this.operation('POST /v2/financial-class/{financialClassId}/fee-schedule/{id}/date-range/{dateRangeId}', json(), path('financialClassId'), path('id'), path('dateRangeId'), body(), clientId);
  /**
   * Addresses the schedule as a whole, with no dateRangeId.
   */
  readonly v2FinancialClassFinancialClassIdFeeScheduleIdDelete = this.operation('DELETE /v2/financial-class/{financialClassId}/fee-schedule/{id}', noAccept(), path('financialClassId'), path('id'), clientId);
  readonly v2FinancialClassFinancialClassIdFeeScheduleIdDownloadGet = this.operation('GET /v2/financial-class/{financialClassId}/fee-schedule/{id}/download', noAccept(), path('financialClassId'), path('id'), clientId);
  readonly v2FinancialClassFinancialClassIdFeeScheduleIdUnusedProviderTypesGet = this.operation('GET /v2/financial-class/{financialClassId}/fee-schedule/{id}/unused-provider-types', json(), path('financialClassId'), path('id'), clientId);
  readonly v2FinancialClassFinancialClassIdFeeScheduleIddateRangeDateRangeIdDelete = this.operation('DELETE /v2/financial-class/{financialClassId}/fee-schedule/{id}date-range/{dateRangeId}', noAccept(), path('financialClassId'), path('id'), path('dateRangeId'), clientId);
  readonly v2FinancialClassFinancialClassIdFeeScheduleIddateRangeDateRangeIdHistoryGet = this.operation('GET /v2/financial-class/{financialClassId}/fee-schedule/{id}date-range/{dateRangeId}/history', json(), path('financialClassId'), path('id'), path('dateRangeId'), clientId);
}
