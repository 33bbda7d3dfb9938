/*
 * Shows the list of steps between the questions, and closes the onboarding on the thank you. The
 * step is read once when the component is made, and it decides the behaviour: an introduction
 * waits for next(), while the thank you starts complete() on entering. Completing submits the
 * step, stores the mark that onboarding is done, waits and then opens the dashboard. A failure on
 * that way leads back to the previous step or, without one, sets isStuck.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { alertCircleOutline, arrowForwardOutline, checkmarkCircle, ellipseOutline } from 'ionicons/icons';
import { catchError, delay, merge, switchMap, takeUntil } from 'rxjs';
import { tellFailure } from '../../../base/feedback/tell-failure';
import { exclusive } from '../../../base/helpers/exclusive';
import { AppLogger } from '../../../core/logging/app-logger';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { AuthService } from '../../../core/session/auth-service';
import { SignOut } from '../../../core/session/sign-out';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { LoginHeaderComponent } from '../../../shared/sign-in-frame/login-header-component';
import { SquareLoadingComponent } from '../../../shared/widgets/square-loading-component';
import { OnboardingService } from '../engine/onboarding-service';
import { OnboardingStepEnum } from '../engine/onboarding-step-table';

/**
 * Counted from the moment the completion is stored, so a slow submission does not shorten the
 * thank you.
 */
const thankYouMs = 3000;

/** Introduces a step, or says thank you after the last one and opens the app. */
@Component({
  selector: 'kpt-progress-steps',
  templateUrl: './progress-steps-component.html',
  styleUrl: './progress-steps-component.css',
  imports: [
    IonButton,
    IonCard,
    IonContent,
    IonFooter,
    IonIcon,
    IonSpinner,
    LoginHeaderComponent,
    SquareLoadingComponent,
    TranslatePipe,
  ],
})
export class ProgressStepsComponent {
  protected readonly auth = inject(AuthService);
  private readonly onboarding = inject(OnboardingService);
  private readonly logger = inject(AppLogger);
  private readonly navigation = inject(NavController);
  private readonly signOut = inject(SignOut);
  private readonly storage = inject(StorageHelper);

  /**
   * The position when this page was made. next() compares it with the current one to notice that
   * the onboarding has moved on.
   */
  private readonly address = this.onboarding.address;
  protected readonly stepName = this.onboarding.currentStepName;
  protected readonly isThankYou = this.stepName === OnboardingStepEnum.ThankYou;
  protected readonly persona = toSignal(this.onboarding.translationPersonaChanges, { requireSync: true });
  private readonly initialSteps = toSignal(this.onboarding.nextUpSteps$, { requireSync: true });
  protected readonly currentStep = computed(() => this.initialSteps().find(({ name }) => name === this.stepName));
  /**
   * Steps before the current one count as completed: with the current step at index 2, these are 0
   * and 1. If the current step is not in the list, findIndex gives -1 and none is completed. The
   * marks are set before the thank you is filtered out, so both indexes refer to the same list.
   */
  protected readonly displayedSteps = computed(() => {
    const steps = this.initialSteps();
    const current = steps.findIndex(({ name }) => name === this.stepName);
    return steps
      .map((step, index) => ({ ...step, isCompletedStep: index < current }))
      .filter(({ isThankYouStep }) => !isThankYouStep);
  });
  /** Whether the last step has failed and there is no question to go back to. */
  protected readonly isStuck = signal(false);

  /**
   * The card step has its own way in, navigateToCard(); from the other introductions navigate()
   * goes on to the next page.
   */
  protected readonly next = exclusive(async () => {
    if (this.onboarding.address !== this.address) return; // the next page is opening already
    if (this.stepName === OnboardingStepEnum.CreditCardInfo) await this.onboarding.navigateToCard();
    else await this.onboarding.navigate();
  });

  /**
   * The order matters. Storing follows a successful submission, so a refused one leaves no
   * completion mark. Signing out or leaving ends the stream while it submits or waits, and then no
   * dashboard opens. Because takeUntil stands before the navigation, leaving does not interrupt a
   * navigation that has already begun. catchError comes last and thus also covers failures of
   * storing and navigating.
   */
  protected readonly complete = exclusive(() => {
    this.isStuck.set(false);
    return this.onboarding.submitPartialPatientDemographics(OnboardingStepEnum.ThankYou).pipe(
      switchMap(() => this.storage.store(StorageHelper.onboardingCompletedKey, true)),
      delay(thankYouMs),
      takeUntil(merge(this.signOut.begun$, this.onboarding.left$)),
      switchMap(() => this.navigation.navigateRoot(appRoutePaths.dashboard)),
      catchError((failure: unknown) => this.goBack(failure)),
    );
  });
  protected readonly icons = { alertCircleOutline, arrowForwardOutline, checkmarkCircle, ellipseOutline };

  /**
   * Runs at each entering, so coming back to the thank you after a failure submits again.
   */
  ionViewWillEnter(): void {
    if (this.isThankYou) void this.complete();
  }

  /**
   * With a previous step the patient is told of the failure and taken back there. Without one
   * there is no page to return to, so the failure is logged and the page stays, marked as stuck.
   */
  private async goBack(failure: unknown): Promise<void> {
    if (this.onboarding.previousStep) {
      tellFailure(failure);
      await this.onboarding.backToPreviousStep();
    } else {
      this.logger.error('Onboarding could not be completed', failure);
      this.isStuck.set(true);
    }
  }
}
