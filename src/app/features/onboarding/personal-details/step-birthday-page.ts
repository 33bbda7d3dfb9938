/*
 * Asks for the birth date and puts it into the record without a request of its own. "Next" still
 * runs through onNextTapped of the parent class, but there it meets the save() below, which
 * succeeds at once.
 */
import { Component, viewChild } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { type Observable, of } from 'rxjs';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { BirthDateFieldComponent } from '../../../shared/widgets/birth-date-field-component';
import { QuestionComponent } from '../question-component';
import { type DetailName, PersonalDetailsStepBasePage } from './personal-details-step-base-page';

/** Asked only when the practice doesn't know the birth date. */
@Component({
  selector: 'kpt-step-birthday',
  imports: [BirthDateFieldComponent, FormValidatorDirective, QuestionComponent, ReactiveFormsModule, TranslatePipe],
  template: `
    <kpt-question [heading]="'account-setup.CONFIRM_IDENTITY' | translate" [wrongDetails]="wrongDetails()">
      <form kptFormValidator [formGroup]="formGroup">
        <kpt-birth-date-field
          [label]="isGuardian() ? 'account-setup.PATIENT_DOB' : 'account-setup.WHEN_WERE_YOU_BORN'"
          [control]="inforForm.controls.birthDate"
        />
      </form>
    </kpt-question>
  `,
})
export class StepBirthdayPage extends PersonalDetailsStepBasePage {
  protected readonly asked = (): readonly DetailName[] => ['birthDate'];
  /**
   * A required view query throws when read before the view exists, so it is read only after the
   * page has been entered.
   */
  private readonly field = viewChild.required(BirthDateFieldComponent);

  ionViewDidEnter(): void {
    void this.field().setFocus();
  }

  /** Only keeps the date: the next question, which always follows, sends it along. */
  protected override save(): Observable<unknown> {
    // Hands over the whole model, not only the birth date.
    this.onboarding.update({ personalDetails: this.inforForm.getModel() });
    // Has to emit once: onNextTapped calls onSuccess() for an emitted value, so EMPTY would leave
    // the patient on this page.
    return of(null);
  }
}
