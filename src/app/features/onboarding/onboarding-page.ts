/*
 * Loads what the onboarding needs, opens the saved step and then keeps the frame in line with the
 * service's state. The question pages appear in the inner outlet, while the footer's buttons call
 * the service, which passes the taps on to the page shown. Loading runs in a fixed order and is
 * repeated after connection failures; when it finally fails, the user is signed out. While an
 * answer is saved or a step is skipped, the page, the footer and the back key do not respond.
 */
import { Component, computed, DestroyRef, ElementRef, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { defer, filter, map, type Observable, retry, switchMap, takeUntil, throwError } from 'rxjs';
import { ExplainedError, isUnanswered } from '../../base/errors/errors';
import { Overlays } from '../../base/feedback/overlays';
import { tellFailure } from '../../base/feedback/tell-failure';
import { withLoader } from '../../base/feedback/with-loader';
import { exclusive } from '../../base/helpers/exclusive';
import { growingPause } from '../../base/helpers/growing-pause';
import { pathOf } from '../../base/helpers/route-url-helpers';
import { onBackKey } from '../../base/native/back-key';
import { AuthService } from '../../core/session/auth-service';
import { StorageHelper } from '../../core/storage/storage-helper';
import { AccessLevel, Persona } from '../../core/token/persona';
import { isMissingPart } from '../../core/window/restart-offer';
import { RouterOutlet } from '../../shared/pages/router-outlet';
import { askToDiscard } from '../../shared/widgets/ask-to-discard';
import { OnboardingFooterComponent } from '../../shared/widgets/onboarding-footer-component';
import { OnboardingNextUpRouteEnum } from './engine/next-up-step-table';
import { OnboardingService } from './engine/onboarding-service';
import { OnboardingStepEnum } from './engine/onboarding-step-table';
import { OnboardingHeaderComponent } from './onboarding-header-component';

/** How often to retry loading the questions. With the pauses in between, this takes a minute. */
const retries = 6;
/**
 * Typed as plain strings so that includes() accepts any path taken from an address.
 */
const routesWithoutFrame: readonly string[] = Object.values(OnboardingNextUpRouteEnum);

/** The frame around each question, with the progress and the buttons to go on and back. */
@Component({
  selector: 'kpt-onboarding',
  imports: [IonRouterOutlet, OnboardingFooterComponent, OnboardingHeaderComponent],
  template: `
    @if (!isProgressStep()) {
      <kpt-onboarding-header [currentQuestion]="currentQuestion()" [totalQuestions]="totalQuestions()" />
    }
    <div class="stage" [inert]="isSubmitting()">
      <ion-router-outlet [swipeGesture]="false" />
    </div>
    @if (!isProgressStep()) {
      <kpt-onboarding-footer
        [inert]="isSubmitting()"
        [isBusy]="isSubmitting()"
        [isBackHidden]="currentQuestion() <= 1"
        [isNextDisabled]="nextButtonDisabled()"
        [isShowSkipThisStep]="isShowSkipThisStep()"
        (next)="onboarding.next()"
        (back)="onboarding.back()"
        (skip)="skip()"
      />
    }
  `,
  styles: `
    /* Without the header, which low windows don't show, a question begins below the phone's clock. */
    @media (max-height: 420px) {
      .stage {
        margin-top: var(--ion-safe-area-top);
      }
    }
  `,
})
export class OnboardingPage {
  protected readonly onboarding = inject(OnboardingService);
  private readonly auth = inject(AuthService);
  private readonly overlays = inject(Overlays);
  private readonly storage = inject(StorageHelper);
  private readonly router = inject(Router);
  private readonly page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /**
   * These signals subscribe before the constructor's body calls init(), so the service must
   * already have a value for each of them. Otherwise requireSync throws.
   */
  protected readonly currentQuestion = toSignal(this.onboarding.questionChanges, { requireSync: true });
  protected readonly totalQuestions = toSignal(this.onboarding.totalQuestionChanges, { requireSync: true });
  protected readonly nextButtonDisabled = toSignal(this.onboarding.disabledChanges, { requireSync: true });
  protected readonly isShowSkipThisStep = toSignal(this.onboarding.skipThisStepChanges, { requireSync: true });
  /** True on the introduction of a step, which has no frame. */
  protected readonly isProgressStep = toSignal(
    this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map(({ urlAfterRedirects }) => routesWithoutFrame.includes(pathOf(urlAfterRedirects))),
    ),
    { initialValue: true },
  );
  /**
   * Names skip before that field is set, which works because computed() runs its function at the
   * first read.
   */
  protected readonly isSubmitting = computed(() => this.onboarding.isSaving() || this.skip.isRunning());

  /**
   * Asks for confirmation when something has been entered, and stays on the page if that is
   * declined. Skipping the insurance leads to the card step, as nothing is known that would make a
   * card unnecessary.
   */
  protected readonly skip = exclusive(async () => {
    if (this.onboarding.hasAnswer() && !(await askToDiscard(this.overlays))) return;
    if (this.onboarding.currentStepName === OnboardingStepEnum.Insurance) await this.onboarding.navigateToCard();
    else await this.onboarding.navigate('next', true);
  });

  constructor() {
    inject(RouterOutlet).swipeGesture = false; // a swipe that is given up would end the camera for a card's photo
    // The service belongs to the module and outlives this page, so init() is called both here and
    // when the page is destroyed.
    this.onboarding.init();
    // On an introduction, on the first question or under another page, the key is passed on
    // through leave(). Otherwise it goes back one question, for example from 3 to 2, and during a
    // submission it does nothing.
    onBackKey('onboarding', (leave) => {
      const isShown = this.page.checkVisibility(); // false while a photo page lies over this one
      if (!isShown || this.isProgressStep() || this.currentQuestion() <= 1) leave();
      else if (!this.isSubmitting()) this.onboarding.back();
    });
    inject(DestroyRef).onDestroy(() => {
      this.onboarding.init();
    });
    // defer() makes each retry call load() anew; a promise created once would just repeat its old
    // failure. Leaving during the load completes the stream without an error, so
    // startAtSavedStep() is not called and nobody is signed out. The retry covers both loading and
    // opening the step.
    defer(() => this.load())
      .pipe(
        takeUntil(this.onboarding.left$),
        switchMap(() => this.onboarding.startAtSavedStep()),
        retry({ count: retries, delay: waitForConnection }),
        withLoader(),
      )
      .subscribe({
        // Reached after the first try and 6 retries have failed, or at once for a failure that
        // waitForConnection() does not wait for.
        error: (failure: unknown) => {
          tellFailure(new ExplainedError('Your questions could not be loaded, so you were signed out: ', failure));
          void this.auth.logOut();
        },
      });
  }

  /**
   * Each part waits for the one before, and the steps are set up last, when patient and persona
   * are loaded. Without stored values the steps are those of a patient with full access.
   */
  private async load(): Promise<void> {
    await this.onboarding.loadPatient();
    await this.onboarding.loadTranslationPersona();
    const persona = this.storage.read(StorageHelper.personaKey) ?? Persona.Patient;
    const accessLevel = this.storage.read(StorageHelper.accessLevelKey) ?? AccessLevel.FullAccess;
    await this.onboarding.setupOnboardingSteps(persona, accessLevel);
  }
}

/** Waits for the connection. Giving up would end the session, and a mailed link that opened it works only once. */
function waitForConnection(failure: unknown, attempt: number): Observable<unknown> {
  // retry() starts again when the returned observable emits, and gives up when it throws. Failures
  // other than a missing part of the app or an unanswered request are passed on immediately, since
  // waiting would not change them.
  return isMissingPart(failure) || isUnanswered(failure) ? growingPause(failure, attempt) : throwError(() => failure);
}
