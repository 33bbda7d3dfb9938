import { Injectable } from '@angular/core';
import { body, json, noAccept, path, required } from '../../base/api/rest-client';
import type { InsurancePhoto, InsurancePhotoUpload } from './insurance-photo';
import { PortalV2Client } from './portal-v2-client';

@Injectable({ providedIn: 'root' })
export class PortalV2InsurancePhotosApi extends PortalV2Client {
  readonly v2PatientsPatientUidInsurancePhotosFileNameDownloadGet = this.operation('GET /v2/patients/{patientUid}/insurance-photos/{FileName}/download', json(), path('patientUid'), path('FileName'));
  readonly v2PatientsPatientUidInsurancePhotosFileNameGet = this.operation('GET /v2/patients/{patientUid}/insurance-photos/{FileName}', noAccept(), path('patientUid'), path('FileName'));
  readonly v2PatientsPatientUidInsurancePhotosGet = this.operation('GET /v2/patients/{patientUid}/insurance-photos', json<{ photos: InsurancePhoto[] | null }>(), path('patientUid'));
  readonly v2PatientsPatientUidInsurancePhotosPhotoIdDelete = this.operation('DELETE /v2/patients/{patientUid}/insurance-photos/{photoId}', noAccept(), path('patientUid'), path('photoId'));
  readonly v2PatientsPatientUidInsurancePhotosUploadPost = this.operation('POST /v2/patients/{patientUid}/insurance-photos/upload', noAccept(), required(body<InsurancePhotoUpload>()), path('patientUid'));
  readonly v2PatientsPatientUidInsuranceThumbnailsFileNameGet = this.operation('GET /v2/patients/{patientUid}/insurance-thumbnails/{FileName}', json(), path('patientUid'), path('FileName'));
  readonly v2PatientsPatientUidInsuranceThumbsFileNameGet = this.operation('GET /v2/patients/{patientUid}/insurance-thumbs/{FileName}', noAccept(), path('patientUid'), path('FileName'));
}
