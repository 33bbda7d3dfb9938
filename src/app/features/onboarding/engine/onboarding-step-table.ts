/** The steps, as the practice's service and the texts name them. */
export const OnboardingStepEnum = {
  None: '',
  PersonalDetails: 'PERSONAL_DETAILS',
  EmailAddresses: 'EMAIL_ADDRESSES',
  ContactInformation: 'CONTACT_INFORMATION',
  Insurance: 'INSURANCE',
  ThankYou: 'THANK_YOU',
  CreditCardInfo: 'CREDIT_CARD_INFO',
} as const;
/**
 * A union of the literal values rather than of the keys, so a variable of this type holds
 * 'PERSONAL_DETAILS' and not 'PersonalDetails'.
 */
export type OnboardingStepEnum = (typeof OnboardingStepEnum)[keyof typeof OnboardingStepEnum];

/**
 * Every key here must also exist in OnboardingStepEnum, because step() looks up both tables with
 * the same key. None has no entry, as it has no page.
 */
export const OnboardingStepLinkEnum = {
  PersonalDetails: 'personal-details',
  EmailAddresses: 'email-addresses',
  ContactInformation: 'contact-information',
  Insurance: 'insurance',
  CreditCardInfo: 'credit-card-info',
  ThankYou: 'thank-you',
} as const;

/**
 * Shared by several steps: next-up introduces steps 2 to 5, and details is the one question of
 * both the e-mail and the insurance step.
 */
export const OnboardingCommonLinkEnum = { NextUp: 'next-up', Details: 'details', AllDone: 'all-done' } as const;

/**
 * The order of the keys is the order of the questions, since the table is built with
 * Object.values. Moving a line here moves the question.
 */
export const PersonalDetailsLinkEnum = {
  TellUs: 'tell-us-about-yourself',
  Birthday: 'birthday',
  IsThisYou: 'is-this-you',
  GenderIdentity: 'gender-identity',
  SSN: 'social-security-number',
  MaritalStatus: 'marital-status',
  Ethnicity: 'ethnicity',
  PreferredLanguage: 'language',
  EducationLevel: 'education-level',
} as const;

/**
 * Here too the order counts: address comes first after the introduction, emergency-contact last.
 */
export const ContactInformationLinkEnum = {
  Address: 'address',
  PhoneNumber: 'phone-number',
  PreferredMethod: 'preferred-method',
  EmergencyContact: 'emergency-contact',
} as const;

export const CreditCardLinkEnum = { CardDetails: 'card-details' } as const;

/** The parts of the contact information, each saved by itself. */
export const ContactInformationSectionEnum = {
  Addresses: 'Addresses',
  EmergencyContacts: 'Emergency Contacts',
  PhoneNumer: 'Phone Number',
  PreferedMethod: 'Prefered Method',
} as const;
export type ContactInformationSectionEnum =
  (typeof ContactInformationSectionEnum)[keyof typeof ContactInformationSectionEnum];

export const OnboardingQuestionTypeEnum = { Instruction: 'instruction', Question: 'question' } as const;
export type OnboardingQuestionTypeEnum = (typeof OnboardingQuestionTypeEnum)[keyof typeof OnboardingQuestionTypeEnum];

/** The part of the address that stands for each step and page. */
export const onboardingLinks = {
  ...OnboardingStepLinkEnum,
  ...OnboardingCommonLinkEnum,
  ...PersonalDetailsLinkEnum,
  ...ContactInformationLinkEnum,
  ...CreditCardLinkEnum,
} as const;

/** A page of a step: its introduction or a question. */
export interface OnboardingQuestion {
  /**
   * Unique within its step, but not in the whole table, so a page is identified by the step's link
   * together with this one.
   */
  readonly link: string;
  readonly type: OnboardingQuestionTypeEnum;
  /**
   * Left unset by step(). It can be written, unlike the other fields, which is one reason to work
   * on a copy of the table.
   */
  skipped?: boolean;
  readonly details?: string;
}

export interface OnboardingStep {
  /**
   * Counts from 1, so in the table below it is the array index plus one.
   */
  readonly order: number;
  readonly name: OnboardingStepEnum;
  readonly link: string;
  /** The introduction, then the questions. */
  questions: OnboardingQuestion[];
}

/**
 * Puts the introduction at index 0 and the questions behind it in the given order. A step
 * therefore has one entry more than it has questions: contact information has 4 questions and 5
 * entries, thank you has just its introduction.
 */
const step = (
  order: number,
  name: keyof typeof OnboardingStepLinkEnum,
  instruction: string,
  questions: readonly string[],
): OnboardingStep => ({
  order,
  name: OnboardingStepEnum[name],
  link: OnboardingStepLinkEnum[name],
  questions: [
    { link: instruction, type: OnboardingQuestionTypeEnum.Instruction },
    ...questions.map((link) => ({ link, type: OnboardingQuestionTypeEnum.Question })),
  ],
});

const { NextUp, Details, AllDone } = OnboardingCommonLinkEnum;
/**
 * Takes the introduction out of the personal links, so that it does not appear a second time as a
 * question. Of the 9 links, 8 remain, from birthday to education-level.
 */
const { TellUs, ...personalQuestions } = PersonalDetailsLinkEnum;

/** All steps with their questions. Copy the table before changing it. */
export const OnboardingStepTable: readonly OnboardingStep[] = [
  step(1, 'PersonalDetails', TellUs, Object.values(personalQuestions)),
  step(2, 'EmailAddresses', NextUp, [Details]),
  step(3, 'ContactInformation', NextUp, Object.values(ContactInformationLinkEnum)),
  step(4, 'Insurance', NextUp, [Details]),
  step(5, 'CreditCardInfo', NextUp, Object.values(CreditCardLinkEnum)),
  step(6, 'ThankYou', AllDone, []),
];
