/** The account by which a patient is signed in. */
export interface PortalAccountDto {
  email: string;
  isEmailVerified: boolean;
  isCompletedOnboarding: boolean;
}

export interface EmailVerificationRequest {
  /** The code that was mailed to `email`. */
  code: string;
  email: string;
  deviceId: string;
}

export interface OnboardingCompleteRequest {
  recaptchaToken: string;
}
