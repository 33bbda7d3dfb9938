import { inject, Injectable } from '@angular/core';
import { Router, type RouterStateSnapshot } from '@angular/router';
import { catchError, defer, map, type Observable, of, retry } from 'rxjs';
import { tellFailure } from '../../base/feedback/tell-failure';
import { growingPause } from '../../base/helpers/growing-pause';
import { isMissingPart } from '../updates/restart-offer';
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
    const isVerified = defer(() => {
      this.emailHeadsUp.reset();
      return this.emailHeadsUp.showHeadsUpIfNeeded();
    }).pipe(
      map((verified) => {
        if (!verified) throw new Error('E-mail not verified');
        return true;
      }),
    );
    // Never signs out when it checks the page that is already on screen: the patient stays there.
    if (url === this.router.url) return isVerified.pipe(catchError(() => of(false)));
    return isVerified.pipe(
      retry({ count: retries, delay: growingPause }),
      catchError((failure: unknown) => {
        if (isMissingPart(failure)) throw failure; // the page that has signed the patient in offers another try
        tellFailure(failure); // said here, because the sign-in page doesn't know the reason
        return this.detour.signOut();
      }),
    );
  }
}
