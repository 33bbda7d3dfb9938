import * as known from '../../src/app/api/portal/demographics-enums.ts';
import type {
  EmergencyContact,
  ListUpdate,
  PatientAddress,
  PatientDemographics,
  PatientEmail,
  PatientPreferences,
  PatientTelecom,
  PersonalDetails,
} from '../../src/app/api/portal/patient-demographics.ts';
import type { Handler, Routes } from '../service.ts';
import { state } from '../state.ts';

type Text = string | null | undefined;
type Rule = readonly [isKept: boolean, problem: string];

const isOneOf = (values: object, value: Text) => !value || Object.values(values).includes(value);
const isAtMost = (length: number, ...texts: Text[]) => texts.every((text) => (text ?? '').length <= length);
const isPhone = (text: Text) => /^\(?\d{3}\)?[-. ]*\d{3}[-. ]?\d{4}$/.test(text ?? '');
const isDay = (text: Text) => /^\d{4}-\d\d-\d\d$/.test(text ?? '') && !Number.isNaN(Date.parse(text ?? ''));

const rulesOfDetails = (details: PersonalDetails): Rule[] => {
  const races = (details.races ?? []).filter(({ isChecked }) => isChecked).map(({ raceType }) => raceType);
  const isDeclined = races.includes(known.RaceTypeEnum.DeclinedToSpecify);
  return [
    [Boolean(details.firstName && details.lastName), 'A patient needs a first and a last name.'],
    [isAtMost(20, details.firstName, details.preferredName) && isAtMost(30, details.lastName), 'A name is too long.'],
    [isAtMost(1, details.middleInitial) && isAtMost(10, details.suffix), 'The initial or the suffix is too long.'],
    [!details.ssn || /^\d{3}-?\d{2}-?\d{4}$/.test(details.ssn), 'A social security number has nine digits.'],
    [isDay(details.birthDate), 'The date of birth must be a day.'],
    [
      (details.birthDate ?? '') < new Date(Date.now() + 86_400_000).toISOString(),
      'The date of birth lies in the future.',
    ],
    [!isDeclined || races.length === 1, 'Who declines to specify a race has no other.'],
    [races.every((race) => isOneOf(known.RaceTypeEnum, race)), 'This race isn’t known.'],
    [isOneOf(known.SexEnum, details.sex), 'This sex isn’t known.'],
    [isOneOf(known.MaritalStatusEnum, details.maritalStatus), 'This marital status isn’t known.'],
    [isOneOf(known.EthnicityTypeEnum, details.ethnicity), 'This ethnicity isn’t known.'],
    [isOneOf(known.PreferredLanguageEnum, details.preferredLanguage), 'This language isn’t known.'],
    [isOneOf(known.EducationLevelEnum, details.educationLevel), 'This level of education isn’t known.'],
    [isAtMost(50, details.genderIdentity, details.pronouns), 'The gender identity is too long.'],
  ];
};

const rulesOfEmail = ({ type, emailAddress }: PatientEmail): Rule[] => [
  [['Portal', 'Home', 'Work'].includes(type), 'This kind of email address isn’t known.'],
  [/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(emailAddress) && isAtMost(320, emailAddress), 'This is no email address.'],
];

/** What comes from abroad passes only if the record has it already: the practice has entered it. */
const rulesOfAddress = (address: PatientAddress, { addresses }: PatientDemographics): Rule[] => [
  [Boolean(address.address1 && address.city && address.state), 'An address needs a street, a city and a state.'],
  [isAtMost(80, address.address1, address.address2) && isAtMost(25, address.city), 'The address is too long.'],
  [
    /^(\d{5}|[a-z]\d[a-z] ?\d[a-z]\d)$/i.test(address.zipCode ?? '') ||
      !!addresses?.some(({ zipCode }) => zipCode === address.zipCode),
    'This is no zip code.',
  ],
];

const rulesOfPhone = (
  { phone, phoneExtension, phoneType }: PatientTelecom,
  { telecoms }: PatientDemographics,
): Rule[] => [
  [isPhone(phone) || !!telecoms?.some((known) => known.phone === phone), 'This is no phone number.'],
  [/^\d{0,5}$/.test(phoneExtension ?? ''), 'An extension has five digits at most.'],
  [Boolean(phoneType) && phoneType !== 'None' && isOneOf(known.PhoneTypeEnum, phoneType), 'A phone needs a type.'],
];

const rulesOfContact = ({ name, phone }: EmergencyContact, { emergencyContact }: PatientDemographics): Rule[] => [
  [isAtMost(40, name), 'The name is too long.'],
  [!phone || isPhone(phone) || phone === emergencyContact?.phone, 'This is no phone number.'],
];

const rulesOfPreferences = ({ confidentialCommunication }: PatientPreferences): Rule[] => [
  [isOneOf(known.ConfidentialCommunicationEnum, confidentialCommunication), 'This way isn’t known.'],
];

/** Stores null for an empty text, and doesn't store where the app made the change. */
function toStored<T extends { updatedLocation?: unknown }>({ updatedLocation: _, ...part }: T): T {
  return Object.fromEntries(Object.entries(part).map(([name, value]) => [name, value === '' ? null : value])) as T;
}

interface Part {
  updatedLocation?: known.UpdatedLocationEnum;
}
type PartName = Exclude<keyof PatientDemographics, 'patientUid' | 'insurances'>;
/** A part, or one entry of a part that is a list. */
type Entry<Name extends PartName> = Part &
  (NonNullable<PatientDemographics[Name]> extends (infer One)[] ? One : NonNullable<PatientDemographics[Name]>);

function findProblem(part: Part, rulesOfPart: Rule[]): string | undefined {
  const isPlaceKnown = Boolean(part.updatedLocation) && isOneOf(known.UpdatedLocationEnum, part.updatedLocation);
  const rules: Rule[] = [[isPlaceKnown, 'Where was this changed?'], ...rulesOfPart];
  return rules.find(([isKept]) => !isKept)?.[1];
}

/** Replaces one part of the record. */
function keep<Name extends PartName>(
  name: Name,
  rulesOf: (part: Entry<Name>, record: PatientDemographics) => Rule[],
): Handler {
  return ({ path, body }) => {
    const record = state.patients[path['patientUid'] ?? ''];
    const isList = 'data' in (body as object);
    const parts = isList ? (body as ListUpdate<Entry<Name>>).data : [body as Entry<Name>];
    if (!record) return [404];
    const errorMessage = parts.map((part) => findProblem(part, rulesOf(part, record))).find(Boolean);
    if (state.failingPart === name) return [500];
    if (errorMessage) return [400, { errorMessage }];
    const stored = parts.map(toStored);
    Object.assign(record, { [name]: isList ? stored : stored[0] });
    return [204];
  };
}

/** The patient's record, changed part by part. */
export const recordRoutes: Routes = {
  'PUT /v1/patients/{patientUid}/personal-details': keep('personalDetails', rulesOfDetails),
  'PUT /v1/patients/{patientUid}/emails': keep('emails', rulesOfEmail),
  'PUT /v1/patients/{patientUid}/addresses': keep('addresses', rulesOfAddress),
  'PUT /v1/patients/{patientUid}/telecoms': keep('telecoms', rulesOfPhone),
  'PUT /v1/patients/{patientUid}/emergency-contacts': keep('emergencyContact', rulesOfContact),
  'PUT /v1/patients/{patientUid}/preferences': keep('preferences', rulesOfPreferences),
};
