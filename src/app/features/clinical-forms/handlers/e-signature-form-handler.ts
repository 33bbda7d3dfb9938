import { inject } from '@angular/core';
import { catchError, type Observable, of, switchMap, tap } from 'rxjs';
import type { ClinicalFormItem } from '../../../api/portal/clinical-form';
import { NotFoundError } from '../../../base/errors/errors';
import { withLoader } from '../../../base/feedback/with-loader';
import { ESignatureService } from '../e-signature/e-signature-service';
import { PortalFormHandler } from './portal-form-handler';

/** Opens a form of the form service, which first has to be begun for the practice's request. */
export class ESignatureFormHandler extends PortalFormHandler {
  private readonly signatures = inject(ESignatureService);

  override sign(item: ClinicalFormItem): Observable<unknown> {
    const { tarnelESignatureFormId, tarnelESignatureRequestId } = item;
    const requestId = String(tarnelESignatureRequestId);
    const formId$ = tarnelESignatureFormId ? of(tarnelESignatureFormId) : this.begin(requestId);
    return formId$.pipe(
      tap((formId) => {
        // Kept for the next tap: it opens the begun form again, not an empty one.
        item.tarnelESignatureFormId = formId;
      }),
      switchMap((formId) => this.open(item, formId, requestId)),
    );
  }

  private begin(requestId: string): Observable<string> {
    return this.signatures.initiateForm(requestId).pipe(
      withLoader(),
      catchError((failure: unknown) => {
        this.statusChanges$.next(false); // the form may have been begun all the same: the list then knows it
        throw failure instanceof NotFoundError ? new Error('The practice no longer asks for this form') : failure;
      }),
    );
  }
}
