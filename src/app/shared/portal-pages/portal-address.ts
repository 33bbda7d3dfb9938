import { inject, Injectable } from '@angular/core';
import { firstValueFrom, forkJoin } from 'rxjs';
import { EnvironmentToken } from '../../core/config/environment';
import { AuthService } from '../../core/session/auth-service';
import { PracticeConfigService } from '../../core/session/practice-config-service';
import { StorageHelper } from '../../core/storage/storage-helper';

/** What opens the portal for whoever is signed in here. It belongs in no log and no error. */
export interface PortalAccess {
  readonly token: string;
  readonly refreshToken: string;
  /** The practice's part of each address there. */
  readonly practice: string;
}

/** Addresses in the practice's portal, where the patient is signed in by them: they belong in no log and no error. */
@Injectable({ providedIn: 'root' })
export class PortalAddress {
  private readonly auth = inject(AuthService);
  private readonly storage = inject(StorageHelper);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly environment = inject(EnvironmentToken);

  /** Null when the session is over: then the app is starting anew. */
  async build(path: string, query: Readonly<Record<string, string | null>>): Promise<string | null> {
    const access = await this.renewAccess();
    if (!access) return null;
    const { practice, ...tokens } = access;
    const all: typeof query = { ...tokens, ...query };
    const parameters = Object.entries(all)
      .map(([key, value]) => `${key}=${encodeURIComponent(value ?? '')}`)
      .join('&');
    return `${this.environment.PORTAL_BASE_URL}/${practice}/${path}?${parameters}`;
  }

  /** With fresh tokens; null as above. */
  async renewAccess(): Promise<PortalAccess | null> {
    if (!(await firstValueFrom(this.auth.refresh()))) return null;
    const [token, refreshToken, { portalUrl }] = await firstValueFrom(
      forkJoin([
        this.storage.get(StorageHelper.tokenKey),
        this.storage.get(StorageHelper.refreshTokenKey),
        this.practiceConfig.practiceConfigCache$(),
      ]),
    );
    return { token: token ?? '', refreshToken: refreshToken ?? '', practice: portalUrl?.split('/').at(-1) ?? '' };
  }
}
