/*
 * Declares the V2 calls for a patient's insurance photos: list, upload, delete, and fetch at full
 * size or as a thumbnail. Only the list expects JSON.
 */
import { Injectable } from '@angular/core';
import { body, clientId, json, noAccept, path, required } from '../../../base/api/rest-client';
import { PracticeV2Client } from './practice-v2-client';

@Injectable({ providedIn: 'root' })
export class PracticeV2InsurancePhotosApi extends PracticeV2Client {
  readonly v2PatientsPatientUidInsurancePhotosFilenameGet = this.operation('GET /v2/patients/{patientUid}/insurance-photos/{filename}', noAccept(), path('patientUid'), path('filename'), clientId);
  readonly v2PatientsPatientUidInsurancePhotosGet = this.operation('GET /v2/patients/{patientUid}/insurance-photos', json(), path('patientUid'), clientId);
  /**
   * Deletes by photoId, while the fetches use a filename, so callers need both values.
   */
  readonly v2PatientsPatientUidInsurancePhotosPhotoIdDelete = this.operation('DELETE /v2/patients/{patientUid}/insurance-photos/{photoId}', noAccept(), path('patientUid'), path('photoId'), clientId);
  /**
   * The body is wrapped in required() and listed ahead of patientUid, unlike the other calls here.
   */
  readonly v2PatientsPatientUidInsurancePhotosUploadPost = this.operation('POST /v2/patients/{patientUid}/insurance-photos/upload', noAccept(), required(body()), path('patientUid'), clientId);
  /**
   * Thumbnails live under a sibling path, insurance-thumbs, not below insurance-photos.
   */
  readonly v2PatientsPatientUidInsuranceThumbsFilenameGet = this.operation('GET /v2/patients/{patientUid}/insurance-thumbs/{filename}', noAccept(), path('patientUid'), path('filename'), clientId);
}
