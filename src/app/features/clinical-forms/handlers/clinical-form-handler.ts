import { type ObservableInput, Subject } from 'rxjs';
import type { ClinicalFormItem } from '../../../api/portal/clinical-form';

/** Opens one kind of form. Each tap on Start or View makes a new handler. */
export abstract class ClinicalFormHandler {
  protected readonly statusChanges$ = new Subject<boolean>();
  private readonly list = new AbortController();
  /** Aborted when the list with the button is gone. */
  protected readonly signal = this.list.signal;

  /** Whether the patient may be asked afterwards how it went. */
  readonly isReviewEligible: boolean = true;

  /** Emits when to load the list again: true when the patient is done with the form, false when it didn’t open. */
  statusChanged() {
    return this.statusChanges$.asObservable();
  }

  // `sign` and `view` complete when the patient is back from the form.
  abstract sign(item: ClinicalFormItem): ObservableInput<unknown>;
  abstract view(item: ClinicalFormItem): ObservableInput<unknown>;

  /** Keeps a form that is still loading from opening; an open one stays. */
  destroy(): void {
    this.list.abort();
  }
}
