/*
 * Leads from a thumb to one of two endings. A thumb up is sent, then the store is asked for a
 * review and the flow closes. A thumb down is sent too, but the flow stays open for a comment,
 * which submit sends with the same rating. The answers go through send, which builds them from the
 * form.
 */
import { Component, computed, DestroyRef, inject, input, output, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { TranslatePipe } from '@ngx-translate/core';
import { closeOutline } from 'ionicons/icons';
import { tap } from 'rxjs';
import { exclusive } from '../../../base/helpers/exclusive';
import { FeedbackAreaEnum, FeedbackConstants, FeedbackRatingEnum, FeedbackTypeEnum } from '../feedback-constants';
import { FeedbackService } from '../feedback-service';
import { FeedbackFormModel } from './feedback-form-model';
import { ThumbsComponent } from './thumbs-component';

/** Asks whether the patient likes the app. If so, offers a review in the app store; if not, asks for the reason. */
@Component({
  selector: 'kpt-patient-portal-feedback-flows',
  imports: [IonButton, IonIcon, IonSpinner, IonTextarea, ReactiveFormsModule, ThumbsComponent, TranslatePipe],
  templateUrl: './patient-portal-feedback-flows-component.html',
})
export class PatientPortalFeedbackFlowsComponent {
  readonly feedbackType = input<FeedbackTypeEnum>(FeedbackTypeEnum.PatientPortal);
  readonly feedbackArea = input<FeedbackAreaEnum>(FeedbackAreaEnum.None);
  /**
   * Emits true however the flow ends, even if the patient closes it without an answer.
   */
  readonly dismissed = output<boolean>();

  private readonly feedback = inject(FeedbackService);
  private readonly destroyRef = inject(DestroyRef);

  /**
   * A change of either input makes a new model, and with it an empty answer.
   */
  protected readonly feedbackForm = computed(() => new FeedbackFormModel(this.feedbackType(), this.feedbackArea()));
  protected readonly currentFeedbackRating = signal<FeedbackRatingEnum>(FeedbackRatingEnum.None);
  protected readonly formSubmitted = signal(false);
  protected readonly longestComment = FeedbackConstants.longestComment;
  protected readonly closeIcon = closeOutline;

  /** Sends one answer at a time: all change the same record. */
  private readonly send = exclusive((andThen: () => void) =>
    this.feedback
      .updateFeedbackForm(this.feedbackForm().getModel())
      .pipe(takeUntilDestroyed(this.destroyRef), tap(andThen)),
  );
  protected readonly loading = this.send.isRunning;

  protected selectLike(): void {
    // Has to come before the sending, which reads the rating from the form.
    this.feedbackForm().setLike();
    // The service emits even if the update failed or there is no record, so the review and the
    // closing don't depend on success. If the flow is destroyed first, neither follows, though the
    // answer itself is still sent.
    void this.send(() => {
      void this.feedback.requestInAppReview();
      this.dismiss();
    });
  }

  /** Sends the thumb at once: it counts without a comment. */
  protected selectUnlike(): void {
    this.feedbackForm().setDislike();
    void this.send(() => undefined);
    // Set without waiting for the answer to arrive, unlike formSubmitted.
    this.currentFeedbackRating.set(FeedbackRatingEnum.HadIssue);
  }

  protected submit(): void {
    // The form still holds the thumb down, so the second answer repeats HadIssue and adds the
    // comment, which may be empty.
    void this.send(() => {
      this.formSubmitted.set(true);
    });
  }

  protected dismiss(): void {
    this.dismissed.emit(true);
  }
}
