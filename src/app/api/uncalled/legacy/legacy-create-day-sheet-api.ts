import { Injectable } from '@angular/core';
import { apiVersion, json, query, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyCreateDaySheetApi extends LegacyClient {
  readonly createDaySheetCreateDaySheet = this.operation('POST /api/billing/day-sheet', json(), required(query('usersTransactionsOnly')), apiVersion);
}
