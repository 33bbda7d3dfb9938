/*
 * Declares two reads of date qualifiers, one for onset dates and one for other dates, neither
 * taking input besides apiVersion.
 */
import { Injectable } from '@angular/core';
import { apiVersion, json } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyQualifiersApi extends LegacyClient {
  readonly qualifiersGetOnsetQualifiers = this.operation('GET /api/qualifiers/on-set-date', json(), apiVersion);
  readonly qualifiersGetOtherDateQualifiers = this.operation('GET /api/qualifiers/other-date', json(), apiVersion);
}
