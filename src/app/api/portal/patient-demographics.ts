import type { ConfidentialCommunicationEnum, EducationLevelEnum, EthnicityTypeEnum, MaritalStatusEnum, PhoneTypeEnum, PreferredLanguageEnum, RaceTypeEnum, SexEnum, UpdatedLocationEnum } from './demographics-enums';
import type { InsuranceInformation } from './insurance';

/** The patient's record at the practice. It is read whole and written in parts. */
export interface PatientDemographics {
  patientUid?: string;
  personalDetails?: PersonalDetails;
  emails?: PatientEmail[];
  addresses?: PatientAddress[];
  telecoms?: PatientTelecom[];
  emergencyContact?: EmergencyContact;
  preferences?: PatientPreferences;
  insurances?: InsuranceInformation[];
}

export interface PersonalDetails {
  firstName?: string | null;
  lastName?: string | null;
  middleInitial?: string | null;
  suffix?: string | null;
  preferredName?: string | null;
  ssn?: string | null;
  /** "YYYY-MM-DD", perhaps with a time; "0001-01-01" when the practice doesn't know it. */
  birthDate?: string | null;
  preferredLanguage?: PreferredLanguageEnum | null;
  /** The practice's list, the patient's own checked. It may lack races, or all of them. */
  races?: PatientRace[] | null;
  ethnicity?: EthnicityTypeEnum | null;
  educationLevel?: EducationLevelEnum | null;
  maritalStatus?: MaritalStatusEnum | null;
  sex?: SexEnum | null;
  genderIdentity?: string | null;
  pronouns?: string | null;
  updatedLocation?: UpdatedLocationEnum;
}

export interface PatientRace {
  raceType: RaceTypeEnum;
  isChecked: boolean;
}

export interface PatientEmail {
  /** "Portal" is the address that the patient signs in with. */
  type: 'Portal' | 'Home' | 'Work';
  emailAddress: string;
  updatedLocation?: UpdatedLocationEnum;
}

export interface PatientAddress {
  address1?: string | null;
  address2?: string | null;
  city?: string | null;
  /** A code of `GeographyData`. */
  state?: string | null;
  zipCode?: string | null;
  zipPlus4?: string | null;
  type?: 'Home' | 'Work' | 'Other' | null;
  updatedLocation?: UpdatedLocationEnum;
}

export interface PatientTelecom {
  phone?: string | null;
  phoneExtension?: string | null;
  phoneType?: PhoneTypeEnum | null;
  updatedLocation?: UpdatedLocationEnum;
}

export interface EmergencyContact {
  name?: string | null;
  phone?: string | null;
  updatedLocation?: UpdatedLocationEnum;
}

export interface PatientPreferences {
  confidentialCommunication?: ConfidentialCommunicationEnum | null;
  updatedLocation?: UpdatedLocationEnum;
}

/** The body of an update that replaces a whole list. */
export interface ListUpdate<T> {
  data: T[];
}

export type InsurancesUpdateRequest = ListUpdate<InsuranceInformation>;
