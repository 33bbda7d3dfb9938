import { inject, Injectable } from '@angular/core';
import { Router, type RouterStateSnapshot } from '@angular/router';
import { catchError, defer, map, type Observable, of, retry } from 'rxjs';
import { tellFailure } from '../../base/feedback/tell-failure';
import { growingPause } from '../../base/helpers/growing-pause';
import { isMissingPart } from '../window/restart-offer';
import { Detour } from './detour';
import { EmailHeadsUp } from './email-heads-up';

const retries = 3;

/** Signs out people whose email address still isn't verified after three more tries. */
@Injectable({ providedIn: 'root' })
export class VerifiedEmail {
  private readonly emailHeadsUp = inject(EmailHeadsUp);
  private readonly detour = inject(Detour);
  private readonly router = inject(Router);

  processEmailVerification({ url }: Pick<RouterStateSnapshot, 'url'>): Observable<boolean> {
    // The page on screen loads again at once: by the answer that has opened it, or without one.
    if (url === this.router.url) return this.emailHeadsUp.showHeadsUpIfNeeded().pipe(catchError(() => of(true)));
    return defer(() => {
      this.emailHeadsUp.reset();
      return this.emailHeadsUp.showHeadsUpIfNeeded();
    }).pipe(
      map((verified) => {
        if (!verified) throw new Error('E-mail not verified');
        return true;
      }),
      retry({ count: retries, delay: growingPause }),
      catchError((failure: unknown) => {
        if (isMissingPart(failure)) throw failure; // the page that has signed the patient in offers another try
        tellFailure(failure); // said here, because the sign-in page doesn't know the reason
        return this.detour.signOut();
      }),
    );
  }
}
