/*
 * Holds one answer while the patient gives it, and turns it into the request that updates the
 * record. The thumbs are kept as the two ends of the rating scale and become Great or HadIssue
 * only in getModel.
 */
import { FormControl, Validators } from '@angular/forms';
import type { FeedbackUpdateRequest } from '../../../api/portal/feedback';
import { textControl } from '../../../shared/forms/text-control';
import { FeedbackAreaEnum, FeedbackConstants, FeedbackRatingEnum, type FeedbackTypeEnum } from '../feedback-constants';

const { lowestRating, highestRating, longestComment } = FeedbackConstants;

/** A thumb up or down, and a comment. Only valid with a thumb. */
export class FeedbackFormModel {
  /**
   * Starts at 0, below the lowest rating of 1, so it is invalid until a thumb is chosen.
   */
  readonly rating = new FormControl(0, {
    nonNullable: true,
    validators: [Validators.min(lowestRating), Validators.max(highestRating)],
  });
  readonly comment = textControl('', Validators.maxLength(longestComment));

  constructor(
    private readonly type: FeedbackTypeEnum,
    private readonly area: FeedbackAreaEnum = FeedbackAreaEnum.None,
  ) {}

  setLike(): void {
    this.rating.setValue(highestRating);
  }

  setDislike(): void {
    this.rating.setValue(lowestRating);
  }

  /**
   * Whatever isn't the highest rating becomes HadIssue, even the 0 of an untouched form. Choose a
   * thumb or check the validity first.
   */
  getModel(): FeedbackUpdateRequest {
    const { type, area } = this;
    const rating = this.rating.value === highestRating ? FeedbackRatingEnum.Great : FeedbackRatingEnum.HadIssue;
    return { type, area, rating, feedback: this.comment.value };
  }
}
