/*
 * Downloads a shared document and passes it on, with its title and media type, to be opened. The
 * signal inherited from the base class ties this to the life of the list: `destroy` aborts it, and
 * the abort event completes the stream.
 */
import { inject } from '@angular/core';
import { fromEvent, map, type Observable, takeUntil } from 'rxjs';
import type { ClinicalFormItem } from '../../../api/portal/clinical-form';
import { ResourcesService } from '../../../shared/documents/resources-service';
import { ClinicalFormService } from '../clinical-form-service';
import { ClinicalFormHandler } from './clinical-form-handler';

/** Opens what the practice shares in the phone's own viewer. */
export class SharedDocumentHandler extends ClinicalFormHandler {
  private readonly forms = inject(ClinicalFormService);
  private readonly resources = inject(ResourcesService);

  override sign(): never {
    throw new Error('Method not implemented.');
  }

  override view({ documentId, title }: ClinicalFormItem): Observable<unknown> {
    // The type is read from the downloaded content, as the item isn't asked for one.
    const document$ = this.forms
      .downloadDocument(Number(documentId))
      .pipe(map((content) => ({ content, name: title, type: content.type })));
    // Nothing opens after somebody has been signed out.
    return this.resources.fetchAndOpen(document$).pipe(takeUntil(fromEvent(this.signal, 'abort')));
  }
}
