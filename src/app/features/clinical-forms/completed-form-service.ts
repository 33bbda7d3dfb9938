import { inject, Injectable } from '@angular/core';
import { PdfViewer } from '../../shared/documents/pdf-viewer';
import { ClinicalFormService } from './clinical-form-service';

@Injectable({ providedIn: 'root' })
export class CompletedFormService {
  private readonly forms = inject(ClinicalFormService);
  private readonly viewer = inject(PdfViewer);

  /** Ends when the patient closes it. Without an id there is nothing to see. */
  async viewPdf(documentId?: number | null): Promise<void> {
    if (documentId) await this.viewer.show(this.forms.downloadDocument(documentId));
  }
}
