/*
 * Builds the address of the portal's page for joining a visit and hands it to the system browser.
 * The session is refreshed first, then the tokens and the practice's settings are read together.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom, forkJoin } from 'rxjs';
import { EnvironmentToken } from '../../../core/config/environment';
import { AuthService } from '../../../core/session/auth-service';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { EmbeddedBrowserService } from '../../../shared/native/embedded-browser-service';

/** Opens a visit on the practice's portal, in the phone's own browser. */
@Injectable({ providedIn: 'root' })
export class WebTelehealthService {
  private readonly authService = inject(AuthService);
  private readonly storage = inject(StorageHelper);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly browser = inject(EmbeddedBrowserService);
  private readonly environment = inject(EnvironmentToken);

  async openWebTelehealth(sessionId: string, providerName: string): Promise<void> {
    // Must come before the storage is read, so that the tokens are read after the refresh.
    if (!(await firstValueFrom(this.authService.refresh()))) return; // the app is starting anew
    // `forkJoin` emits once all three sources have completed, so the settings must complete as
    // well.
    const [token, refreshToken, { portalUrl }] = await firstValueFrom(
      forkJoin([
        this.storage.get<string>(StorageHelper.tokenKey),
        this.storage.get<string>(StorageHelper.refreshTokenKey),
        this.practiceConfig.practiceConfigCache$(),
      ]),
    );
    // The part after the last slash: `/north` gives `north`. Without a slash it is the whole text.
    const practice = portalUrl.slice(portalUrl.lastIndexOf('/') + 1);
    // Encoding keeps `&` or spaces in a name from breaking the query. A missing value is sent
    // empty.
    const query = Object.entries({ token, refreshToken, sessionId, providerName })
      .map(([key, value]) => `${key}=${encodeURIComponent(value ?? '')}`)
      .join('&');
    this.browser.openSystemBrowser(`${this.environment.PORTAL_BASE_URL}/${practice}/join-telehealth?${query}`);
  }
}
