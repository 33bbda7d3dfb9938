import type { Observable } from 'rxjs';

/** Where the realtime hub gets its access token. */
export abstract class AccessTokenProvider {
  abstract get(): Observable<string | null>;
  /** Called before the hub connects again. */
  abstract clearCache(): void;
}
