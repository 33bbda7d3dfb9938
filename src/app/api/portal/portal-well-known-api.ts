/*
 * Describes two reads of the service's version, neither of which takes parameters.
 */
import { Injectable } from '@angular/core';
import { noAccept } from '../../base/api/rest-client';
import { PortalClient } from './portal-client';
import type { CompatibilityInfo } from './version-document';

@Injectable({ providedIn: 'root' })
export class PortalWellKnownApi extends PortalClient {
  readonly wellKnownVersionGet = this.operation('GET /.well-known/version', noAccept());
  /**
   * The `.json` address is the one whose answer is typed, as `CompatibilityInfo`.
   */
  readonly wellKnownVersionJsonGet = this.operation('GET /.well-known/version.json', noAccept<CompatibilityInfo>());
}
