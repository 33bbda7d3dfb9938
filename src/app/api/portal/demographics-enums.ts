// The values are what the service stores; their order is the order of the lists that patients choose from.

/** The screen on which a part of the patient's record was changed. */
export const UpdatedLocationEnum = {
  None: 'None',
  Onboarding: 'Onboarding',
  PersonalInformation: 'PersonalInformation',
  ContactInformation: 'ContactInformation',
  MyAccount: 'MyAccount',
} as const;
export type UpdatedLocationEnum = (typeof UpdatedLocationEnum)[keyof typeof UpdatedLocationEnum];

export const SexEnum = { Female: 'Female', Male: 'Male', Unspecified: 'Unspecified' } as const;
export type SexEnum = (typeof SexEnum)[keyof typeof SexEnum];

export const MaritalStatusEnum = {
  Single: 'Single',
  Married: 'Married',
  DomesticPartner: 'DomesticPartner',
  Separated: 'Separated',
  Divorced: 'Divorced',
  Widowed: 'Widowed',
} as const;
export type MaritalStatusEnum = (typeof MaritalStatusEnum)[keyof typeof MaritalStatusEnum];

export const RaceTypeEnum = {
  AmericanIndianOrAlaskaNative: 'AmericanIndianOrAlaskaNative',
  Asian: 'Asian',
  BlackOrAfricanAmerican: 'BlackOrAfricanAmerican',
  NativeHawaiianOrPacificIslander: 'NativeHawaiianOrPacificIslander',
  White: 'White',
  Other: 'Other',
  DeclinedToSpecify: 'Declined to specify',
} as const;
export type RaceTypeEnum = (typeof RaceTypeEnum)[keyof typeof RaceTypeEnum];

export const EthnicityTypeEnum = {
  HispanicOrLatino: 'HispanicOrLatino',
  NotHispanicOrLatino: 'NotHispanicOrLatino',
  DeclinedToSpecify: 'DeclinedToSpecify',
} as const;
export type EthnicityTypeEnum = (typeof EthnicityTypeEnum)[keyof typeof EthnicityTypeEnum];

export const PreferredLanguageEnum = {
  English: 'English',
  Spanish: 'Spanish',
  Vietnamese: 'Vietnamese',
  Arabic: 'Arabic',
  Chinese: 'Chinese',
  French: 'French',
  Korean: 'Korean',
  Russian: 'Russian',
  Tagalog: 'Tagalog',
  SignLanguage: 'SignLanguage',
  Other: 'Other',
} as const;
export type PreferredLanguageEnum = (typeof PreferredLanguageEnum)[keyof typeof PreferredLanguageEnum];

export const EducationLevelEnum = {
  SomeSchool: 'SomeSchool',
  HighSchool: 'HighSchool',
  VocationalTraining: 'VocationalTraining',
  SomeCollege: 'SomeCollege',
  AssociateDegree: 'AssociateDegree',
  BachelorDegree: 'BachelorDegree',
  GraduateDegree: 'GraduateDegree',
} as const;
export type EducationLevelEnum = (typeof EducationLevelEnum)[keyof typeof EducationLevelEnum];

export const PhoneTypeEnum = { Mobile: 'Mobile', Home: 'Home', Work: 'Work', None: 'None' } as const;
export type PhoneTypeEnum = (typeof PhoneTypeEnum)[keyof typeof PhoneTypeEnum];

/** How the practice may reach the patient in confidence. */
export const ConfidentialCommunicationEnum = {
  Phone: 'Phone',
  TextMessage: 'TextMessage',
  Email: 'Email',
  Mail: 'Mail',
} as const;
export type ConfidentialCommunicationEnum = (typeof ConfidentialCommunicationEnum)[keyof typeof ConfidentialCommunicationEnum];

export const RelationshipToInsuredEnum = {
  None: 'None',
  Child: 'Child',
  Other: 'Other',
  Spouse: 'Spouse',
  LifePartner: 'Life Partner',
  Employee: 'Employee',
  Unknown: 'Unknown',
} as const;
export type RelationshipToInsuredEnum = (typeof RelationshipToInsuredEnum)[keyof typeof RelationshipToInsuredEnum];
