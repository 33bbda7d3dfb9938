/*
 * Chooses from two inputs, the forms and the error, what to show: a failure notice with a retry, a
 * text for an empty list, or the list. Forms that are already there stay visible below a failure
 * notice. Undefined forms without an error still bring up the list, which then draws its
 * placeholders.
 */
import { Component, input, output } from '@angular/core';
import { IonCardContent } from '@ionic/angular/ion-card-content';
import type { ClinicalFormItem } from '../../api/portal/clinical-form';
import { LoadFailedComponent } from '../../base/feedback/load-failed-component';
import { ClinicalFormListComponent } from './parts/clinical-form-list-component';

/** A list of forms, or words that say why there is none. */
@Component({
  selector: 'kpt-form-section',
  imports: [ClinicalFormListComponent, IonCardContent, LoadFailedComponent],
  template: `
    @if (error()) {
      <ion-card-content>
        <kpt-load-failed [text]="whenFailed()" (again)="again.emit()" />
      </ion-card-content>
    } @else if (forms()?.length === 0) {
      <ion-card-content>
        <p>{{ whenEmpty() }}</p>
      </ion-card-content>
    }
    @if (forms()?.length ?? !error()) {
      <!-- Stays beside a failure, too: the list hears when the patient is done with an open form. -->
      <kpt-clinical-form-list
        [data]="forms()"
        [maxLengthFormView]="maxLengthFormView()"
        (statusChanged)="statusChanged.emit($event)"
      />
    }
  `,
})
export class FormSectionComponent {
  /** Undefined while loading. */
  readonly forms = input.required<readonly ClinicalFormItem[] | undefined>();
  /**
   * Goes before the empty text: with an error and zero forms, only the failure notice is shown.
   */
  readonly error = input.required<Error | undefined>();
  readonly whenEmpty = input.required<string>();
  readonly whenFailed = input.required<string>();
  readonly maxLengthFormView = input(Infinity);
  readonly statusChanged = output<boolean>();
  /**
   * Nothing is loaded here, so the parent has to read the forms again.
   */
  readonly again = output();
}
