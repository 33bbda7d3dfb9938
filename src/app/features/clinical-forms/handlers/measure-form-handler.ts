import { inject } from '@angular/core';
import type { Observable } from 'rxjs';
import type { ClinicalFormItem } from '../../../api/portal/clinical-form';
import { EnvironmentToken } from '../../../core/config/environment';
import { InAppBrowserFormHandler } from './in-app-browser-form-handler';

/** Opens a questionnaire on the practice's older portal. Its log-on takes the token from a posted form. */
export class MeasureFormHandler extends InAppBrowserFormHandler {
  private readonly environment = inject(EnvironmentToken);

  override sign({ title, measureFormId }: ClinicalFormItem): Observable<unknown> {
    return this.openPage({
      name: title,
      page: async () => {
        const access = await this.address.renewAccess();
        if (!access) return null;
        const portal = `${this.environment.OLD_PORTAL_BASE_URL}/${access.practice}`;
        return {
          url: `${portal}/PatientAuthentication/LogOn`,
          fields: {
            token: access.token,
            succeedReturnUrl: `${portal}/PatientDocuments/${String(measureFormId)}`,
            failedReturnUrl: this.environment.PORTAL_BASE_URL,
          },
        };
      },
    });
  }

  /** Opens the same page as `sign`, since no other shows the answers. */
  override view(item: ClinicalFormItem): Observable<unknown> {
    return this.sign(item);
  }
}
