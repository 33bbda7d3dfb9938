import { inject } from '@angular/core';
import { fromEvent, type Observable, switchMap, takeUntil } from 'rxjs';
import type { ClinicalFormItem } from '../../../api/portal/clinical-form';
import { withLoader } from '../../../base/feedback/with-loader';
import { ResourcesService } from '../../../shared/documents/resources-service';
import { ClinicalFormService } from '../clinical-form-service';
import { ClinicalFormHandler } from './clinical-form-handler';

/** What the practice shares opens in the phone's own viewer. */
export class SharedDocumentHandler extends ClinicalFormHandler {
  private readonly forms = inject(ClinicalFormService);
  private readonly resources = inject(ResourcesService);

  override sign(): never {
    throw new Error('Method not implemented.');
  }

  override view({ documentId, title }: ClinicalFormItem): Observable<unknown> {
    return this.forms.downloadDocument(Number(documentId)).pipe(
      switchMap((document) => this.resources.storeAndOpen(document, title, document.type)),
      takeUntil(fromEvent(this.signal, 'abort')), // nothing opens after somebody has been signed out
      withLoader(),
    );
  }
}
