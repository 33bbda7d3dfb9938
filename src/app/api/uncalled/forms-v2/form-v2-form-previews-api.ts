/*
 * Declares one v2 endpoint that posts a body of no stated type and takes JSON back.
 */
import { Injectable } from '@angular/core';
import { body, json } from '../../../base/api/rest-client';
import { FormsV2Client } from '../../forms-v2/forms-v2-client';

@Injectable({ providedIn: 'root' })
export class FormV2FormPreviewsApi extends FormsV2Client {
  readonly v2FormPreviewsPost = this.operation('POST /v2/form-previews', json(), body());
}
