export { FeedbackAreaEnum, FeedbackRatingEnum, FeedbackTypeEnum } from '../../api/portal/feedback';

/**
 * The form takes the lowest rating for thumb down, the highest for thumb up.
 */
export const FeedbackConstants = {
  lowestRating: 1,
  highestRating: 5,
  /** In characters. */
  longestComment: 10_000,
} as const;
