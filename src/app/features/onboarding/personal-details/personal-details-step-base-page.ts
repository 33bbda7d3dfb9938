import { computed, Directive, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { AbstractControl } from '@angular/forms';
import { catchError, type Observable } from 'rxjs';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { PersonalDetailsFormModel } from '../../../shared/record/personal-details-form-model';
import { OnboardingStepEnum } from '../engine/onboarding-step-table';
import type { WrongDetail } from '../question-component';
import { SavingStepPage } from '../saving-step-page';

export type DetailName = keyof PersonalDetailsFormModel['controls'];

/** A question about the patient. Each page checks and saves all personal details. */
@Directive()
export abstract class PersonalDetailsStepBasePage extends SavingStepPage {
  protected readonly inforForm = new PersonalDetailsFormModel();
  protected readonly formGroup = this.inforForm.formGroup;
  protected readonly practice = toSignal(inject(PracticeConfigService).config$, { requireSync: true });
  private readonly change = toSignal(this.formGroup.events);

  /** What the patient can change here. */
  protected abstract readonly asked: () => readonly DetailName[];
  /** Wrong details that this page doesn't ask for, though they keep the patient from going on. */
  protected readonly wrongDetails = computed<WrongDetail[]>(() => {
    this.change();
    if (!this.inforForm.raceList) return []; // the record isn't loaded yet
    return Object.entries<AbstractControl>(this.inforForm.controls)
      .filter(([name, control]) => control.invalid && !this.asked().includes(name as DetailName))
      .map(([name, control]) => ({ name: `onboarding.personal-details.details.${name}`, problem: problemOf(control) }));
  });

  /** A text for the signed-in persona: `translate('ssn', 'WHAT_IS_YOUR_SSN')`. */
  protected translate(question: string, key: string): string {
    return this.translateForPersona(`personal-details.${question}`, key);
  }

  protected onPatientChanged({ personalDetails }: PatientDemographics, record: PatientDemographics): void {
    this.inforForm.update(personalDetails, record.personalDetails);
  }

  /** Only what this page asks: the rest may change before the patient comes back. */
  protected override getAnswer(): PatientDemographics {
    const details = this.inforForm.getModel();
    return { personalDetails: Object.fromEntries(this.asked().map((name) => [name, details[name]])) };
  }

  /** Takes a refused answer out of the record: the practice would refuse the next ones because of it. */
  protected save(): Observable<unknown> {
    const before = this.onboarding.patient ?? {};
    return this.send({ personalDetails: this.inforForm.getModel() }, OnboardingStepEnum.PersonalDetails).pipe(
      catchError((failure: unknown) => {
        this.onboarding.takeBack(this.getAnswer(), before);
        throw failure;
      }),
    );
  }
}

function problemOf(control: AbstractControl): string {
  if (control.hasError('maxlength')) return 'onboarding.personal-details.TOO_LONG';
  return `onboarding.personal-details.${control.hasError('required') ? 'MISSING' : 'NOT_RIGHT'}`;
}
