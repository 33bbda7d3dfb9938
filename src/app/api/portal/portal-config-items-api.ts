import { Injectable } from '@angular/core';
import { json, path, query } from '../../base/api/rest-client';
import { PortalClient } from './portal-client';
import type { GeographyData, PracticeConfigurationDto } from './practice-configuration';

@Injectable({ providedIn: 'root' })
export class PortalConfigItemsApi extends PortalClient {
  readonly v1PatientsPatientUidConfigItemsGeographyGet = this.operation('GET /v1/patients/{patientUid}/config-items/geography', json<GeographyData>(), path('patientUid'), query<boolean>('usOnly'));
  readonly v1PatientsPatientUidPracticeConfigurationsGet = this.operation('GET /v1/patients/{patientUid}/practice-configurations', json<PracticeConfigurationDto>(), path('patientUid'));
}
