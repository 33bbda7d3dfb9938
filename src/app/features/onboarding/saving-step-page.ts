import { Directive } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import {
  catchError,
  defer,
  EMPTY,
  finalize,
  type Observable,
  startWith,
  Subscription,
  switchMap,
  takeUntil,
} from 'rxjs';
import type { PatientDemographics } from '../../api/portal/patient-demographics';
import { exclusive } from '../../base/helpers/exclusive';
import type { OnboardingService } from './engine/onboarding-service';
import { OnboardingStepBasePage } from './onboarding-step-base-page';

/** A question whose answer is saved before the next one opens. If that fails, the patient can try again. */
@Directive()
export abstract class SavingStepPage extends OnboardingStepBasePage {
  /** "Next" works only while this form is valid. */
  protected abstract readonly formGroup: AbstractControl;
  private formChanges = Subscription.EMPTY;

  /** Sends the answer, mostly by `this.send(…)`. Completes when the practice has it. */
  protected abstract save(): Observable<unknown>;

  /** The answer as it stands in the form, perhaps half typed, for a patient who taps "Back". */
  protected getAnswer(): PatientDemographics {
    return {};
  }

  protected isInvalid(): boolean {
    return this.formGroup.invalid;
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.onboarding.isAnswering = () => this.formGroup.dirty;
    this.formChanges.unsubscribe();
    this.formChanges = this.formGroup.statusChanges.pipe(startWith(null)).subscribe(() => {
      this.onboarding.updateDisabled(this.isInvalid());
    });
  }

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    this.formChanges.unsubscribe();
  }

  protected override onBackTapped(): void {
    if (this.formGroup.dirty) this.onboarding.keepDraft(this.getAnswer());
    super.onBackTapped();
  }

  /** Puts the answer into the record, and sends the step's part of the record. */
  protected send(
    answer: PatientDemographics,
    ...part: Parameters<OnboardingService['submitPartialPatientDemographics']>
  ) {
    this.onboarding.update(answer);
    return this.onboarding.submitPartialPatientDemographics(...part);
  }

  protected readonly onNextTapped = exclusive(() => {
    if (this.isInvalid()) return EMPTY;
    this.onboarding.isSaving.set(true);
    return defer(() => this.save()).pipe(
      takeUntil(this.onboarding.left$),
      switchMap(() => this.onSuccess()),
      catchError((failure: unknown) => this.onError(failure)),
      finalize(() => {
        this.onboarding.isSaving.set(false);
      }),
    );
  });
}
