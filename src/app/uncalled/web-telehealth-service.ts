/*
 * Has the address of the visit built first, which can take a while, and then hands it to the
 * browser.
 */
import { inject, Injectable } from '@angular/core';
import { EmbeddedBrowserService } from '../base/native/embedded-browser-service';
import { PortalAddress } from '../shared/portal-pages/portal-address';

/** Opens a visit on the practice's portal, in the phone's own browser. */
@Injectable({ providedIn: 'root' })
export class WebTelehealthService {
  private readonly portalAddress = inject(PortalAddress);
  private readonly browser = inject(EmbeddedBrowserService);

  async openWebTelehealth(sessionId: string, providerName: string): Promise<void> {
    const address = await this.portalAddress.build('join-telehealth', { sessionId, providerName });
    // Without an address nothing opens, and the promise still resolves: the caller is not told.
    if (address) this.browser.openSystemBrowser(address);
  }
}
