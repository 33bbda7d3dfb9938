/*
 * Declares one PUT for measure status; its body is marked `required`, since the URL identifies no
 * measure.
 */
import { Injectable } from '@angular/core';
import { body, noAccept, required } from '../../../base/api/rest-client';
import { PortalClient } from '../../portal/portal-client';

@Injectable({ providedIn: 'root' })
export class PortalMeasuresApi extends PortalClient {
  readonly v1MeasuresUpdateStatusPut = this.operation('PUT /v1/measures/update-status', noAccept(), required(body()));
}
