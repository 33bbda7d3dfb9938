import { RestClient } from './rest-client';

/** A client that authenticates with its configuration's access token, or with the API key if there is none. */
export abstract class TokenClient extends RestClient {
  protected override authorization(): string | undefined {
    const { accessToken } = this.configuration;
    if (!accessToken) return super.authorization();
    return `Bearer ${typeof accessToken === 'function' ? accessToken() : accessToken}`;
  }
}
