import { Injectable } from '@angular/core';
import { clientId, json } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeDashboardApi extends PracticeV1Client {
  readonly v1DashboardDemographicUpdatesCountGet = this.operation('GET /v1/dashboard/demographic-updates/count', json(), clientId);
  readonly v1DashboardInsuranceUpdatesCountGet = this.operation('GET /v1/dashboard/insurance-updates/count', json(), clientId);
  readonly v1DashboardTasksCountGet = this.operation('GET /v1/dashboard/tasks/count', json(), clientId);
}
