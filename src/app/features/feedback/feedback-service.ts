import { inject, Injectable } from '@angular/core';
import type { InAppReviewPlugin } from '@capacitor-community/in-app-review';
import {
  BehaviorSubject,
  catchError,
  filter,
  map,
  type Observable,
  of,
  shareReplay,
  switchMap,
  takeUntil,
  tap,
} from 'rxjs';
import type { FeedbackEligibilityDto, FeedbackUpdateRequest } from '../../api/portal/feedback';
import { PortalFeedbackApi } from '../../api/portal/portal-feedback-api';
import { nativePort } from '../../base/native/native-port';
import { AppLogger } from '../../core/logging/app-logger';
import { AuthService } from '../../core/session/auth-service';
import { PatientPortalFeatureFlagService } from '../../core/session/patient-portal-feature-flag-service';
import { TelehealthFeatureFlagService } from '../telehealth/flags/telehealth-feature-flag-service';
import { FeedbackAreaEnum, FeedbackRatingEnum, FeedbackTypeEnum } from './feedback-constants';

/** A question to the patient. `show: false` takes it back. */
export type FeedbackRequest =
  | { readonly show: false }
  | {
      readonly show: true;
      readonly type: Exclude<FeedbackTypeEnum, 'None'>;
      readonly area: FeedbackAreaEnum;
      /** The visit that the question is about. */
      readonly sessionId: string | null;
    };

/** Asks patients how it went, if the practice wants to know, and sends it their answers. */
@Injectable({ providedIn: 'root' })
export class FeedbackService {
  private readonly api = inject(PortalFeedbackApi);
  private readonly telehealthFlags = inject(TelehealthFeatureFlagService);
  private readonly portalFlags = inject(PatientPortalFeatureFlagService);
  private readonly logger = inject(AppLogger);
  private readonly appStore = nativePort<InAppReviewPlugin | null>('InAppReview', null);
  private readonly signedOut$ = inject(AuthService).loggedInStatus$.pipe(filter((isSignedIn) => isSignedIn === false));

  /** What `FeedbackPopupComponent` asks over any page. */
  readonly showFeedback$ = new BehaviorSubject<FeedbackRequest>({ show: false });
  /** The record that the answer goes into; null when the service has made none. */
  private feedbackId: string | null = null;

  constructor() {
    // Takes the question back at a sign-out.
    this.signedOut$.subscribe(() => {
      this.showFeedback$.next({ show: false });
    });
  }

  shouldShowFeedbackForm(type: FeedbackTypeEnum): Observable<boolean> {
    const isOn$ =
      type === FeedbackTypeEnum.Telehealth
        ? this.telehealthFlags.hasUsePatientFeedback()
        : this.portalFlags.isInAppReviewEnabled();
    return isOn$.pipe(switchMap((isOn) => (isOn ? this.maySubmit(type) : of(false))));
  }

  /**
   * If the practice wants to know, asks the patient how it went. Emits whether it did, or nothing after a sign-out.
   * Never fails.
   */
  checkAndEmitFeedbackDisplay(
    type: Exclude<FeedbackTypeEnum, 'None'>,
    area: FeedbackAreaEnum,
    sessionId: string | null = null,
  ): Observable<boolean> {
    return this.shouldShowFeedbackForm(type).pipe(
      takeUntil(this.signedOut$),
      catchError((failure: unknown) => {
        this.logger.error('Nobody can tell whether to ask for feedback', failure);
        return of(false);
      }),
      tap((show) => {
        if (show) this.showFeedback$.next({ area, type, show, sessionId });
      }),
    );
  }

  /** Begins a record for the answer. Never fails: without a record the patient can still answer. */
  initFeedbackForm(
    type: FeedbackTypeEnum,
    area: FeedbackAreaEnum = FeedbackAreaEnum.None,
    sessionId: string | null = null,
  ): Observable<string | null> {
    const visit = type === FeedbackTypeEnum.Telehealth ? { telehealthSessionId: sessionId } : {};
    return this.api.v1FeedbackPost({ type, area, rating: FeedbackRatingEnum.None, ...visit }).pipe(
      catchError(() => of(null)),
      tap((feedbackId) => {
        this.feedbackId = feedbackId;
      }),
    );
  }

  /** Goes on if the patient closes the question. Never fails: somebody kind enough to answer needn't hear of it. */
  updateFeedbackForm(answer: FeedbackUpdateRequest): Observable<unknown> {
    if (!this.feedbackId) return of(null);
    return this.api.v1FeedbackFeedbackUidPut(this.feedbackId, answer).pipe(
      catchError(() => of(null)),
      shareReplay(),
    );
  }

  /** Lets the app store ask for a review; the store decides whether it does. */
  async requestInAppReview(): Promise<void> {
    try {
      await this.appStore?.requestReview();
    } catch (error) {
      this.logger.error('Error requesting in-app review:', error);
    }
  }

  private maySubmit(type: FeedbackTypeEnum): Observable<boolean> {
    return this.api
      .v1FeedbackGet(type)
      .pipe(map((answer: FeedbackEligibilityDto | null) => answer?.canSubmitFeedback ?? false));
  }
}
