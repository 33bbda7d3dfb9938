import { inject, Injectable } from '@angular/core';
import { filter, map, type Observable, take } from 'rxjs';
import type { PageMessage } from '../../../base/native/embedded-browser-service';
import { PortalAddress } from '../../../shared/portal-pages/portal-address';
import { PortalPages } from '../../../shared/portal-pages/portal-pages';
import type { CardTokenResult } from './card-token-result';

/** The message that only the portal's card page sends. */
export const LightboxProxyAction = { CardDetailsReceived: 'cardDetailsReceived' } as const;

/** Opens the card processor's form on iPhones, where it stands in a page of the practice's portal. */
@Injectable({ providedIn: 'root' })
export class IosLightboxProxyService {
  private readonly address = inject(PortalAddress);
  private readonly pages = inject(PortalPages);

  /** Emits the card, or nothing if the patient closes the page. */
  enterCard(firstName: string | null, lastName: string | null): Observable<CardTokenResult> {
    return this.openCardDetailsForm(firstName, lastName).pipe(
      filter((message) => message['action'] === LightboxProxyAction.CardDetailsReceived),
      map((message) => message['card'] as CardTokenResult),
      take(1),
    );
  }

  openCardDetailsForm(firstName: string | null, lastName: string | null): Observable<PageMessage['data']> {
    return this.pages.open({
      page: () => this.address.build('lightbox-proxy/', { first: firstName, last: lastName }),
      openFailed: { header: 'payment.OPEN_FORM_FAILED', subHeader: 'payment.DO_YOU_WANT_RETRY' },
    });
  }
}
