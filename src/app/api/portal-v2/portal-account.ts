/** The account by which a patient is signed in. */
export interface PortalAccountDto {
  email: string;
  isEmailVerified: boolean;
  isCompletedOnboarding: boolean;
}

export interface EmailVerificationRequest {
  /** What the patient received at that address. */
  code: string;
  email: string;
  deviceId: string;
}

export interface OnboardingCompleteRequest {
  recaptchaToken: string;
}
