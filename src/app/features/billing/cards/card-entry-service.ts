import { inject, Injectable } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { catchError, EMPTY, type Observable, take } from 'rxjs';
import type { CardTokenResult } from './card-token-result';
import { ElavonLightboxService } from './elavon-lightbox-service';
import { IosLightboxProxyService } from './ios-lightbox-proxy-service';

/** Lets the patient enter a card at the card processor, so that its number never reaches the app. */
@Injectable({ providedIn: 'root' })
export class CardEntryService {
  private readonly lightbox = inject(ElavonLightboxService);
  private readonly portalPage = inject(IosLightboxProxyService);
  private readonly isIos = inject(Platform).is('ios');

  /**
   * Emits the card, or nothing if the patient leaves without one or the processor refuses it. Calls `onReady` when the
   * form covers the page. On iPhones, unsubscribing closes the form.
   */
  enter(firstName: string | null, lastName: string | null, onReady: () => void): Observable<CardTokenResult> {
    if (this.isIos) return this.portalPage.enterCard(firstName, lastName);
    return this.lightbox.getCardToken(onReady, firstName, lastName, true).pipe(
      take(1),
      catchError(() => EMPTY), // the processor's form has already shown what went wrong
    );
  }
}
