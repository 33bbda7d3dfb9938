import type { Observable } from 'rxjs';

/** Gives the realtime hub its access token. */
export abstract class AccessTokenProvider {
  abstract get(): Observable<string | null>;
  /** Called before the hub connects again. */
  abstract clearCache(): void;
}
