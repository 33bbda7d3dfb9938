/*
 * Shows the current question from showFeedback$ in a modal, with the flow that fits its type. A
 * question first gets its record, and only then does the popup open. Closing runs the other way:
 * the flow's buttons put a withdrawal into showFeedback$, which hides the modal, and the request
 * is dropped once the modal has gone. Visibility and request are therefore two separate signals.
 */
import { Component, computed, inject, signal, ViewEncapsulation } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonModal } from '@ionic/angular/ion-modal';
import { TranslatePipe } from '@ngx-translate/core';
import { map, of, switchMap } from 'rxjs';
import { InlineOverlay } from '../../../base/feedback/inline-overlay';
import { FeedbackTypeEnum } from '../feedback-constants';
import { type FeedbackRequest, FeedbackService } from '../feedback-service';
import { PatientPortalFeedbackFlowsComponent } from './patient-portal-feedback-flows-component';
import { TelehealthFeedbackFlowComponent } from './telehealth-feedback-flow-component';

/** Asks over any page what `FeedbackService` wants to know. A tap beside it doesn't close it. */
@Component({
  selector: 'kpt-feedback-popup',
  imports: [
    InlineOverlay,
    IonModal,
    PatientPortalFeedbackFlowsComponent,
    TelehealthFeedbackFlowComponent,
    TranslatePipe,
  ],
  template: `
    @if (feedbackRequest(); as request) {
      <ion-modal
        class="feedback-modal confirmation-modal"
        [class.feedback-popup-portal]="!isAboutVisit()"
        [isOpen]="isVisible()"
        [backdropDismiss]="false"
        [attr.aria-label]="(isAboutVisit() ? 'feedback.HOW_WAS_YOUR_EXP' : 'feedback.ENJOYING_ZUNA') | translate"
        (didDismiss)="forget()"
      >
        <ng-template>
          @if (isAboutVisit()) {
            <kpt-telehealth-feedback-flow (dismissed)="dismiss()" />
          } @else {
            <kpt-patient-portal-feedback-flows
              [feedbackType]="request.type"
              [feedbackArea]="request.area"
              (dismissed)="dismiss()"
            />
          }
        </ng-template>
      </ion-modal>
    }
  `,
  styleUrl: './feedback-popup-component.css',
  encapsulation: ViewEncapsulation.None, // the styles also reach the parts that the modal holds
})
export class FeedbackPopupComponent {
  private readonly feedback = inject(FeedbackService);

  protected readonly isVisible = signal(false);
  /** Kept until the popup has faded. */
  protected readonly feedbackRequest = signal<(FeedbackRequest & { readonly show: true }) | null>(null);
  /**
   * Chooses the flow, the label and the style of the modal; false as well while there is no
   * request.
   */
  protected readonly isAboutVisit = computed(() => this.feedbackRequest()?.type === FeedbackTypeEnum.Telehealth);

  constructor() {
    // The subject repeats its last value, so a question asked before the popup existed is still
    // shown.
    this.feedback.showFeedback$
      .pipe(
        switchMap((request) => {
          // A withdrawal also passes through switchMap, so it drops a record still being made, and
          // that question can't open the popup afterwards.
          if (!request.show) return of(null);
          // Only the arrival of the record matters, not its id: initFeedbackForm emits null after
          // a failure, and the popup opens all the same.
          return this.feedback.initFeedbackForm(request.type, request.area, request.sessionId).pipe(map(() => request));
        }),
        takeUntilDestroyed(),
      )
      .subscribe((request) => {
        this.isVisible.set(!!request);
        // On a withdrawal the request stays, or the modal would vanish from the page before it had
        // faded. The forget method clears it.
        if (request) this.feedbackRequest.set(request);
      });
  }

  protected dismiss(): void {
    this.feedback.showFeedback$.next({ show: false });
  }

  /** Also takes the question back: the popup may have been closed without its buttons. */
  protected forget(): void {
    // If the modal closed by itself, isVisible is still true. This sets it to false by way of the
    // subject, before the request goes.
    this.dismiss();
    this.feedbackRequest.set(null);
  }
}
