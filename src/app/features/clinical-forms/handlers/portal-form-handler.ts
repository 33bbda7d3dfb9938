import { inject } from '@angular/core';
import type { Observable } from 'rxjs';
import type { ClinicalFormItem } from '../../../api/portal/clinical-form';
import { CompletedFormService } from '../completed-form-service';
import { InAppBrowserFormHandler } from './in-app-browser-form-handler';

/** Opens forms to sign on the portal's page for phones, and completed ones as a PDF. */
export abstract class PortalFormHandler extends InAppBrowserFormHandler {
  private readonly completedForms = inject(CompletedFormService);

  override view({ documentId }: ClinicalFormItem): Promise<void> {
    return this.completedForms.viewPdf(documentId);
  }

  /** The page wants both ids unencoded, and "undefined" where there is no request. */
  protected open({ title }: ClinicalFormItem, formId: string, requestId?: string): Observable<unknown> {
    return this.openPage({
      name: title,
      page: async () => {
        const address = await this.address.build(`clinical-form/mobile/${formId}/`, { type: 'esignature' });
        return address && `${address}&requestId=${String(requestId)}`;
      },
      openFailed: { header: 'clinicalForms.OPEN_FORM_FAILED', subHeader: 'clinicalForms.DO_YOU_WANT_RETRY' },
    });
  }
}
