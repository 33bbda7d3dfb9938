export const FeedbackTypeEnum = { None: 'None', Telehealth: 'Telehealth', PatientPortal: 'PatientPortal' } as const;
export type FeedbackTypeEnum = (typeof FeedbackTypeEnum)[keyof typeof FeedbackTypeEnum];

/** The part of the app that the patient has just used. */
export const FeedbackAreaEnum = {
  None: 'None',
  PatientDemographics: 'PatientDemographics',
  ClinicalForm: 'ClinicalForm',
  BillingPayment: 'BillingPayment',
} as const;
export type FeedbackAreaEnum = (typeof FeedbackAreaEnum)[keyof typeof FeedbackAreaEnum];

export const FeedbackRatingEnum = { None: 'None', Great: 'Great', HadIssue: 'HadIssue' } as const;
export type FeedbackRatingEnum = (typeof FeedbackRatingEnum)[keyof typeof FeedbackRatingEnum];

export interface FeedbackEligibilityDto {
  canSubmitFeedback?: boolean;
}

export interface FeedbackCreateRequest {
  type: FeedbackTypeEnum;
  area: FeedbackAreaEnum;
  rating: FeedbackRatingEnum;
  telehealthSessionId?: string | null;
}

export interface FeedbackUpdateRequest {
  type: FeedbackTypeEnum;
  area: FeedbackAreaEnum;
  rating: FeedbackRatingEnum;
  feedback: string;
}
