/*
 * The v1 counterpart of the form preview POST: a body of no stated type goes out, JSON comes back.
 */
import { Injectable } from '@angular/core';
import { body, json } from '../../../base/api/rest-client';
import { FormsClient } from '../../forms/forms-client';

@Injectable({ providedIn: 'root' })
export class FormFormPreviewsApi extends FormsClient {
  readonly v1FormPreviewsPost = this.operation('POST /v1/form-previews', json(), body());
}
