import { inject, Injectable } from '@angular/core';
import { filter, map, type Observable, take } from 'rxjs';
import type { PageMessage } from '../../../base/native/embedded-browser-service';
import { PortalAddress } from '../../../shared/portal-pages/portal-address';
import { PortalPages } from '../../../shared/portal-pages/portal-pages';
import type { CardTokenResult } from './card-token-result';

/** What the portal's card page tells, besides what every page of the portal does. */
export const LightboxProxyAction = { CardDetailsReceived: 'cardDetailsReceived' } as const;

/** On iPhones the card processor's form stands in a page of the practice's portal. */
@Injectable({ providedIn: 'root' })
export class IosLightboxProxyService {
  private readonly address = inject(PortalAddress);
  private readonly pages = inject(PortalPages);

  /** The card that the page sends; nothing when the patient closes it before. */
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
