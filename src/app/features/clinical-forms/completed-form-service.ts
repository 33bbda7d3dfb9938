import { inject, Injectable } from '@angular/core';
import { PdfViewer } from '../../shared/documents/pdf-viewer';
import { ClinicalFormService } from './clinical-form-service';

@Injectable({ providedIn: 'root' })
export class CompletedFormService {
  private readonly forms = inject(ClinicalFormService);
  private readonly viewer = inject(PdfViewer);

  /** Shows the file until the patient closes it. There is no id before the practice has made the file. */
  async viewPdf(documentId?: number | null): Promise<void> {
    if (!documentId) throw new Error('The file of this form isn’t there yet');
    await this.viewer.show(this.forms.downloadDocument(documentId));
  }
}
