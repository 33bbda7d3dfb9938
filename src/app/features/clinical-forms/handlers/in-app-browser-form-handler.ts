import { inject } from '@angular/core';
import { type Observable, tap } from 'rxjs';
import { PortalAddress } from '../../../shared/portal-pages/portal-address';
import { closeAction, type PortalPageRequest, PortalPages } from '../../../shared/portal-pages/portal-pages';
import { ClinicalFormHandler } from './clinical-form-handler';

/** Opens forms that the patient fills in on a page of the practice's portal. */
export abstract class InAppBrowserFormHandler extends ClinicalFormHandler {
  protected readonly address = inject(PortalAddress);
  private readonly pages = inject(PortalPages);

  protected openPage(request: PortalPageRequest): Observable<unknown> {
    const whenGivenUp = () => {
      this.statusChanges$.next(false); // the list is read again: the practice may have withdrawn the form
    };
    return this.pages.open({ ...request, whenGivenUp, signal: this.signal }).pipe(
      tap(({ action }) => {
        if (action === closeAction) this.statusChanges$.next(true);
      }),
    );
  }
}
