import { OnboardingStepEnum } from './onboarding-step-table';

/** The introduction of each step. It has the screen to itself. */
export const OnboardingNextUpRouteEnum = {
  PersonalDetails: '/onboarding/personal-details/tell-us-about-yourself',
  EmailAddresses: '/onboarding/email-addresses/next-up',
  ContactInformation: '/onboarding/contact-information/next-up',
  Insurance: '/onboarding/insurance/next-up',
  ThankYou: '/onboarding/thank-you/all-done',
  CreditCardInfo: '/onboarding/credit-card-info/next-up',
  Default: '/onboarding',
} as const;
export type OnboardingNextUpRouteEnum = (typeof OnboardingNextUpRouteEnum)[keyof typeof OnboardingNextUpRouteEnum];

export interface NextUpStep {
  readonly name: OnboardingStepEnum;
  readonly route: OnboardingNextUpRouteEnum;
  readonly questionNumber: number;
  /** The last part of the button's dictionary key. */
  readonly buttonTitle: 'START' | 'CONTINUE' | 'ALL_DONE';
  readonly isThankYouStep: boolean;
}

const row = (
  name: Exclude<keyof typeof OnboardingNextUpRouteEnum, 'Default'>,
  questionNumber: number,
  buttonTitle: NextUpStep['buttonTitle'] = 'CONTINUE',
): NextUpStep => ({
  name: OnboardingStepEnum[name],
  route: OnboardingNextUpRouteEnum[name],
  questionNumber,
  buttonTitle,
  isThankYouStep: name === 'ThankYou',
});

export const NextUpStepTable: readonly NextUpStep[] = [
  row('PersonalDetails', 8, 'START'),
  row('EmailAddresses', 1),
  row('ContactInformation', 4),
  row('Insurance', 1),
  row('CreditCardInfo', 1),
  row('ThankYou', 0, 'ALL_DONE'),
];
