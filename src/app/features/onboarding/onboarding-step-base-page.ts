import { computed, DestroyRef, Directive, inject, type OnInit } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { filter, Subscription } from 'rxjs';
import type { PatientDemographics } from '../../api/portal/patient-demographics';
import { BadRequestError } from '../../base/errors/errors';
import { Overlays } from '../../base/feedback/overlays';
import { Persona } from '../../core/token/persona';
import { OnboardingService } from './engine/onboarding-service';

/** A question, filled from the patient's record. "Next" and "Back" stand in the frame around it. */
@Directive()
export abstract class OnboardingStepBasePage implements OnInit {
  protected readonly onboarding = inject(OnboardingService);
  private readonly dictionary = inject(TranslateService);
  private readonly overlays = inject(Overlays);
  private readonly destroyRef = inject(DestroyRef);
  private subscriptions = Subscription.EMPTY;

  protected readonly translationPersona = toSignal(this.onboarding.translationPersonaChanges, { requireSync: true });
  protected readonly isGuardian = computed(() =>
    [Persona.Guardian, Persona.GuardianLimited].some((persona) => persona === this.translationPersona()),
  );
  protected readonly isGuarantor = computed(() => this.translationPersona() === Persona.Guarantor);

  protected abstract onNextTapped(): unknown;
  /**
   * Called when the page is made, and after each change of the record. `patient` is the record with what was typed here
   * before the patient went back.
   */
  protected abstract onPatientChanged(patient: PatientDemographics, record: PatientDemographics): void;

  /** Fills the form before the page is shown, so that nothing typed is overwritten. */
  ngOnInit(): void {
    const { address } = this.onboarding;
    this.onboarding.patientChanged.pipe(filter(Boolean), takeUntilDestroyed(this.destroyRef)).subscribe((record) => {
      this.onPatientChanged(this.onboarding.withDraft(record, address), record);
    });
    // Signing out removes the whole frame without calling `ionViewWillLeave` on its pages.
    this.destroyRef.onDestroy(() => {
      this.ionViewWillLeave();
    });
  }

  ionViewWillEnter(): void {
    const { address } = this.onboarding;
    // False when the next page is opening already, while this one is still shown.
    const isAsked = () => this.onboarding.address === address;
    this.subscriptions.unsubscribe();
    this.subscriptions = new Subscription();
    this.subscriptions.add(this.onboarding.onNextTapped.pipe(filter(isAsked)).subscribe(() => this.onNextTapped()));
    this.subscriptions.add(
      this.onboarding.onBackTapped.pipe(filter(isAsked)).subscribe(() => {
        this.onBackTapped();
      }),
    );
  }

  ionViewWillLeave(): void {
    this.subscriptions.unsubscribe();
  }

  protected onBackTapped(): void {
    void this.onboarding.navigate('back');
  }

  /** A text for the signed-in persona: `translateForPersona('personal-details.ssn', 'WHAT_IS_YOUR_SSN')`. */
  protected translateForPersona(section: string, key: string): string {
    return this.dictionary.instant(`onboarding.${section}.${this.translationPersona()}.${key}`) as string;
  }

  protected onSuccess(): Promise<void> {
    return this.onboarding.navigate();
  }

  /** Shows why the practice refuses an answer; throws every other failure. */
  protected async onError(failure: unknown): Promise<void> {
    if (!BadRequestError.isBadRequestError(failure)) throw failure;
    await this.overlays.askAlert({
      header: 'onboarding.VALIDATION_ERROR',
      message: failure.message,
      buttons: ['OK'],
    });
  }
}
