const JSON_MIME = /^(application\/json|[^;/ \t]+\/[^;/ \t]+\+json)[ \t]*(;.*)?$/i;

/** Where a back-end service is, and how its clients authenticate. */
export class ApiConfiguration {
  /** Only the entry "Authorization" is used. */
  readonly apiKeys?: Readonly<Record<string, string>>;
  /** @uncalled */
  readonly username?: string;
  /** @uncalled */
  readonly password?: string;
  /** A function is called for each request. */
  readonly accessToken?: string | (() => string);
  readonly basePath?: string;
  /** Whether requests to another site carry cookies. */
  readonly withCredentials?: boolean;

  constructor(
    fields: Pick<
      ApiConfiguration,
      'apiKeys' | 'username' | 'password' | 'accessToken' | 'basePath' | 'withCredentials'
    > = {},
  ) {
    Object.assign(this, fields);
  }

  selectHeaderAccept(accepts: readonly string[]): string | undefined {
    return accepts.find((type) => this.isJsonMime(type)) ?? accepts[0];
  }

  /** @uncalled */
  selectHeaderContentType(contentTypes: readonly string[]): string | undefined {
    return this.selectHeaderAccept(contentTypes);
  }

  isJsonMime(mime: string | null | undefined): boolean {
    return JSON_MIME.test(mime ?? '');
  }
}
