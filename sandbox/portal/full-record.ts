import { readFileSync } from 'node:fs';
import { RaceTypeEnum } from '../../src/app/api/portal/demographics-enums.ts';
import type { PatientDemographics } from '../../src/app/api/portal/patient-demographics.ts';

/** Ruth's record, as untidy as old ones are. */
export const fullRecord: Omit<PatientDemographics, 'patientUid'> = {
  personalDetails: {
    firstName: 'Ruth',
    lastName: 'Amari',
    middleInitial: 'K',
    suffix: 'Jr.',
    preferredName: 'Ruthie',
    ssn: '123456789',
    birthDate: '1961-02-28T00:00:00',
    preferredLanguage: 'English',
    races: Object.values(RaceTypeEnum).map((raceType) => ({ raceType, isChecked: raceType === 'White' })),
    ethnicity: 'NotHispanicOrLatino',
    educationLevel: 'BachelorDegree',
    maritalStatus: 'Widowed',
    sex: 'Female',
    genderIdentity: 'Female',
    pronouns: 'She/Her',
  },
  emails: [
    { type: 'Work', emailAddress: 'ruth@office.example.com' },
    { type: 'Home', emailAddress: 'ruth.amari@example.com' },
    { type: 'Portal', emailAddress: 'ruth@example.com' },
  ],
  addresses: [
    {
      type: 'Home',
      address1: '12 Bay Street',
      address2: 'Apt 4',
      city: 'Oakland',
      state: 'CA',
      zipCode: '94607',
      zipPlus4: null,
    },
    {
      type: 'Work',
      address1: '1 Main Street',
      address2: null,
      city: 'Oakland',
      state: 'CA',
      zipCode: '94612',
      zipPlus4: '1234',
    },
  ],
  telecoms: [
    { phone: '5105550142', phoneExtension: null, phoneType: 'Mobile' },
    { phone: '(510) 555-0143', phoneExtension: '21', phoneType: 'Work' },
    { phone: '510-555-0144', phoneExtension: null, phoneType: 'Home' },
  ],
  emergencyContact: { name: 'Daniel Amari', phone: '5105550177' },
  preferences: { confidentialCommunication: 'Phone' },
  insurances: [
    {
      insuranceOrder: 1,
      insuranceName: 'Harbor Mutual',
      insuranceAddress1: '900 Bay Street',
      insuranceAddress2: null,
      insuranceCity: 'San Francisco',
      insuranceState: 'California',
      insuranceZip: '94105-1234',
      insuranceMemberId: 'HM-204417',
      insuranceGroupNumber: '8810',
      subscriberRelation: 'Spouse',
      frontPhotoId: 'card-harbor-front',
      backPhotoId: 'card-harbor-back',
    },
    {
      insuranceOrder: 2,
      insuranceName: 'Old Friends Mutual Aid',
      insuranceAddress1: '5 Hill Road',
      insuranceCity: 'Reno',
      insuranceState: null,
      insuranceMemberId: '77-1',
      frontPhotoId: 'card-friends-front',
      backPhotoId: 'card-friends-back',
    },
  ],
};

const card = (id: string, side: 'Front' | 'Back', file: string) => ({
  id,
  patientUid: 'patient-1015',
  side,
  extension: 'jpg',
  picture: readFileSync(new URL(`../files/${file}`, import.meta.url)),
});

export const cardsOfFullRecord = [
  card('card-harbor-front', 'Front', 'card-harbor-front.jpg'),
  card('card-harbor-back', 'Back', 'card-back.jpg'),
  card('card-friends-front', 'Front', 'card-friends-front.jpg'),
  card('card-friends-back', 'Back', 'card-back.jpg'),
];
