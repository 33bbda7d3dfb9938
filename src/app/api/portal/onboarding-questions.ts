/** What the patient has answered elsewhere, so that onboarding needn't ask. */
export interface SkippedOnboardingQuestions {
  personalDetails?: SkippedQuestions<'SSN' | 'Sex' | 'GenderIdentity' | 'MaritalStatus' | 'Races' | 'Ethnicity' | 'PreferredLanguage' | 'EducationLevel'>;
  emergencyContact?: SkippedQuestions<'EmergencyContact'>;
  addresses?: SkippedSection;
  telecoms?: SkippedSection;
  preferences?: SkippedSection;
  insurances?: SkippedSection;
  paymentCards?: SkippedSection;
}

export interface SkippedQuestions<Name extends string> {
  skippedQuestions?: Name[] | null;
}

export interface SkippedSection {
  isSkipped?: boolean;
}
