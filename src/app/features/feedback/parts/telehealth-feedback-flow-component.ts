/*
 * Collects a thumb and a comment on a visit and sends both together in one answer. Nothing leaves
 * the form before submit, which checks it, sends it, thanks the patient and reports the end
 * through dismissed. Closing the flow reports false instead.
 */
import { Component, DestroyRef, inject, output, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { TranslatePipe } from '@ngx-translate/core';
import { closeOutline } from 'ionicons/icons';
import { EMPTY, tap } from 'rxjs';
import { ToastService } from '../../../base/feedback/toast-service';
import { exclusive } from '../../../base/helpers/exclusive';
import { FeedbackConstants, FeedbackTypeEnum } from '../feedback-constants';
import { FeedbackService } from '../feedback-service';
import { FeedbackFormModel } from './feedback-form-model';
import { ThumbsComponent } from './thumbs-component';

/** Asks how the visit was: a thumb, and a few words if the patient likes. */
@Component({
  selector: 'kpt-telehealth-feedback-flow',
  imports: [IonButton, IonIcon, IonSpinner, IonTextarea, ReactiveFormsModule, ThumbsComponent, TranslatePipe],
  templateUrl: './telehealth-feedback-flow-component.html',
})
export class TelehealthFeedbackFlowComponent {
  /** True when the patient has answered. */
  readonly dismissed = output<boolean>();

  private readonly feedback = inject(FeedbackService);
  private readonly toasts = inject(ToastService);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly feedbackForm = new FeedbackFormModel(FeedbackTypeEnum.Telehealth);
  /**
   * Turns true with the first tap, even one that sends nothing, which tells an untouched form from
   * one that lacks a thumb.
   */
  protected readonly submitTapped = signal(false);
  protected readonly longestComment = FeedbackConstants.longestComment;
  protected readonly closeIcon = closeOutline;

  protected readonly submit = exclusive(() => {
    this.submitTapped.set(true);
    const { rating, comment } = this.feedbackForm;
    // Without a thumb the rating is 0 and invalid. EMPTY then completes without a value, so there
    // is no request and no thanks, and the flow stays open.
    if (rating.invalid || comment.invalid) return EMPTY;
    // A failed update arrives here as null, so the patient is thanked and the flow closes in that
    // case too.
    return this.feedback.updateFeedbackForm(this.feedbackForm.getModel()).pipe(
      takeUntilDestroyed(this.destroyRef),
      tap(() => {
        void this.toasts.success('feedback.THANK_YOU_FEEDBACK');
        this.dismissed.emit(true);
      }),
    );
  });

  protected dismiss(): void {
    this.dismissed.emit(false);
  }
}
