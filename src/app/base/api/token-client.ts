import { RestClient } from './rest-client';

/** A client of a service that takes the access token of its configuration, before any API key. */
export abstract class TokenClient extends RestClient {
  protected override authorization(): string | undefined {
    const { accessToken } = this.configuration;
    if (!accessToken) return super.authorization();
    return `Bearer ${typeof accessToken === 'function' ? accessToken() : accessToken}`;
  }
}
