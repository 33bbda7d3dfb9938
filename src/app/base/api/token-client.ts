import { RestClient } from './rest-client';

/** A client that authenticates by its configuration's access token, or else its API key. */
export abstract class TokenClient extends RestClient {
  protected override authorization(): string | undefined {
    const { accessToken } = this.configuration;
    if (!accessToken) return super.authorization();
    return `Bearer ${typeof accessToken === 'function' ? accessToken() : accessToken}`;
  }
}
