import { Injectable } from '@angular/core';
import { apiVersion, json } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyJwtConfigurationApi extends LegacyClient {
  readonly jwtConfigurationGetJsonWebKeySet = this.operation('GET /.well-known/jwks', json(), apiVersion);
  readonly jwtConfigurationGetWellKnownConfiguration = this.operation('GET /.well-known/configuration', json(), apiVersion);
}
