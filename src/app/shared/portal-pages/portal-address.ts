import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { EnvironmentToken } from '../../core/config/environment';
import { AuthService } from '../../core/session/auth-service';
import { PracticeConfigService } from '../../core/session/practice-config-service';
import { StorageHelper } from '../../core/storage/storage-helper';

/** Opens the portal as the signed-in patient, so it must never get into a log or an error. */
export interface PortalAccess {
  readonly token: string;
  readonly refreshToken: string;
  /** The practice's part of the portal's addresses. */
  readonly practice: string;
}

/** Builds addresses that sign the patient in to the portal: they must never get into a log or an error. */
@Injectable({ providedIn: 'root' })
export class PortalAddress {
  private readonly auth = inject(AuthService);
  private readonly storage = inject(StorageHelper);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly environment = inject(EnvironmentToken);

  /** Null when the session is over. */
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

  /** Renews the tokens first. Null when the session is over. */
  async renewAccess(): Promise<PortalAccess | null> {
    if (!(await firstValueFrom(this.auth.refresh()))) return null;
    const token = this.storage.read(StorageHelper.tokenKey) ?? '';
    const refreshToken = this.storage.read(StorageHelper.refreshTokenKey) ?? '';
    const { portalUrl } = await firstValueFrom(this.practiceConfig.practiceConfigCache$());
    return { token, refreshToken, practice: portalUrl?.split('/').at(-1) ?? '' };
  }
}
