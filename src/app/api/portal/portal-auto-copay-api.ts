import { Injectable } from '@angular/core';
import { body, json, noAccept, path } from '../../base/api/rest-client';
import type { AutoCopayPlanDto, PaymentCardDto } from './card';
import { PortalClient } from './portal-client';

@Injectable({ providedIn: 'root' })
export class PortalAutoCopayApi extends PortalClient {
  readonly v1PatientsPatientUidAutoCopayCardCardIdDelete = this.operation('DELETE /v1/patients/{patientUid}/auto-copay/card/{cardId}', noAccept(), path('patientUid'), path('cardId'));
  readonly v1PatientsPatientUidAutoCopayCardPost = this.operation('POST /v1/patients/{patientUid}/auto-copay/card', json(), path('patientUid'), body<{ paymentCard: PaymentCardDto }>());
  readonly v1PatientsPatientUidAutoCopayGet = this.operation('GET /v1/patients/{patientUid}/auto-copay', json<AutoCopayPlanDto>(), path('patientUid'));
  readonly v1PatientsPatientUidAutoCopayPost = this.operation('POST /v1/patients/{patientUid}/auto-copay', json(), path('patientUid'), body<{ paymentCardId: string }>());
  readonly v1PatientsPatientUidAutoCopayPut = this.operation('PUT /v1/patients/{patientUid}/auto-copay', noAccept(), path('patientUid'));
}
