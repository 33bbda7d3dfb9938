import { Injectable } from '@angular/core';
import { apiVersion, body, json, required } from '../../../base/api/rest-client';
import { LegacyClient } from './legacy-client';

@Injectable({ providedIn: 'root' })
export class LegacyElavonCredentialsApi extends LegacyClient {
  readonly elavonCredentialsGetCheckoutJsUrl = this.operation('GET /api/elavon/checkoutjs-url', json(), apiVersion);
  readonly elavonCredentialsGetCredentials = this.operation('GET /api/elavon/credentials', json(), apiVersion);
  readonly elavonCredentialsGetPayWithConvergeJsUrl = this.operation('GET /api/elavon/paywithconvergejs-url', json(), apiVersion);
  readonly elavonCredentialsGetTokenForPaymentCardTokenization = this.operation('GET /api/elavon/token/card-tokenization', json(), apiVersion);
  readonly elavonCredentialsSaveCredentials = this.operation('PUT /api/elavon/credentials', json(), required(body('credentials')), apiVersion);
}
