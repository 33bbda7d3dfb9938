/*
 * Declares four POSTs that report how the creation of insurance claims ended or what held it up.
 * Completion, error, missing adjustment codes and vendor lock each have a route, and the optional
 * body is declared alike for them.
 */
import { Injectable } from '@angular/core';
import { body, noAccept } from '../../../base/api/rest-client';
import { NotificationClient } from './notification-client';

@Injectable({ providedIn: 'root' })
export class NotificationInsuranceClaimsCreationApi extends NotificationClient {
  readonly apiInsuranceClaimsCreationCompletedPost = this.operation('POST /api/insurance-claims-creation/completed', noAccept(), body());
  readonly apiInsuranceClaimsCreationErrorPost = this.operation('POST /api/insurance-claims-creation/error', noAccept(), body());
  readonly apiInsuranceClaimsCreationMissingAdjustmentCodesPost = this.operation('POST /api/insurance-claims-creation/missing-adjustment-codes', noAccept(), body());
  readonly apiInsuranceClaimsCreationVendorLockPost = this.operation('POST /api/insurance-claims-creation/vendor-lock', noAccept(), body());
}
