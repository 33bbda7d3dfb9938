import { Injectable } from '@angular/core';
import { json } from '../../../base/api/rest-client';
import { PracticeV1Client } from './practice-v1-client';

@Injectable({ providedIn: 'root' })
export class PracticeHealthcareServiceProgramsApi extends PracticeV1Client {
  readonly v1HealthcareServiceProgramsGet = this.operation('GET /v1/healthcare-service-programs', json());
}
