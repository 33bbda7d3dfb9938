import { inject, type Signal } from '@angular/core';
import { tap } from 'rxjs';
import type { ClinicalFormItem } from '../../api/portal/clinical-form';
import type { FilledPage } from '../../api/portal/paged-result';
import { withLoader } from '../../base/feedback/with-loader';
import { pageData, type PageData } from '../../shared/pages/page-data';
import { ClinicalFormService } from './clinical-form-service';

export interface AssignedForms extends PageData<FilledPage<ClinicalFormItem>> {
  /** Loads the list again after a form. With `checkFeedback`, a patient who has none left may be asked how it went. */
  refreshAfterForm(checkFeedback: boolean): void;
}

/** The first forms that wait for the patient. */
export function assignedForms(isOnScreen: Signal<boolean>, pageSize: number): AssignedForms {
  const forms = inject(ClinicalFormService);
  let isAfterForm = false;
  let shouldCheckFeedback = false;

  const forgetForm = () => {
    isAfterForm = shouldCheckFeedback = false;
  };
  const data = pageData(isOnScreen, () => {
    const assigned$ = forms.getClinicalFormsNeedSignature(1, pageSize).pipe(
      tap({
        next: ({ items }) => {
          if (shouldCheckFeedback) forms.checkAndEmitFeedbackPrompt(items);
          forgetForm();
        },
        error: forgetForm, // a later answer may find the patient busy with something else
      }),
    );
    return isAfterForm ? assigned$.pipe(withLoader()) : assigned$;
  });
  return {
    ...data,
    refreshAfterForm: (checkFeedback) => {
      isAfterForm = true;
      shouldCheckFeedback = checkFeedback;
      data.refresh();
    },
  };
}
