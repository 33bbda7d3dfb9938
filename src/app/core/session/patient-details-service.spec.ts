import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of, throwError } from 'rxjs';
import { PortalPatientDetailsApi } from '../../api/portal/portal-patient-details-api';
import { PortalV2PatientDetailsApi } from '../../api/portal-v2/portal-v2-patient-details-api';
import { fillStorage } from '../storage/fill-storage.testing';
import { PatientDetailsService } from './patient-details-service';

/** What the app makes of a record. */
function read(record: object) {
  fillStorage({ sub: 'uid-7' });
  TestBed.configureTestingModule({
    providers: [{ provide: PortalV2PatientDetailsApi, useValue: { v2PatientsPatientUidGet: () => of(record) } }],
  });
  return firstValueFrom(TestBed.inject(PatientDetailsService).get());
}

it.each<[string, object, object]>([
  [
    'parts that are missing',
    { personalDetails: { suffix: null }, emails: [], insurances: null, emergencyContact: null },
    { personalDetails: { suffix: null }, emails: [] },
  ],
  [
    'rows without an entry',
    {
      addresses: [null, { city: 'Bend' }, { type: 'Work', address1: '', city: ' ' }, { state: 'OR' }],
      emails: [{ type: 'Portal', emailAddress: null }],
      telecoms: [{ phoneType: 'Home', phone: ' ' }, null, { phone: '5035550100' }],
    },
    { addresses: [{ city: 'Bend' }], emails: [], telecoms: [{ phone: '5035550100' }] },
  ],
  [
    'no place for the home, if the practice has only an office',
    { addresses: [{ type: 'Work', city: 'Bend' }, { type: 'Work', zipCode: ' ' }, { type: 'Home' }] },
    {
      addresses: [
        { type: 'Home', zipCode: '' },
        { type: 'Work', city: 'Bend' },
      ],
    },
  ],
  [
    'an empty first address before the home',
    { addresses: [{ type: 'Work' }, { type: 'Work', city: 'Bend' }, { type: null, city: 'Salem' }] },
    {
      addresses: [
        { type: 'Work', city: 'Bend' },
        { type: null, city: 'Salem' },
      ],
    },
  ],
  [
    'no row with a number in place of a text',
    { addresses: [{ zipCode: 97701 }], telecoms: [{ phone: 5035550100 }] },
    { addresses: [{ zipCode: 97701 }], telecoms: [{ phone: 5035550100 }] },
  ],
  [
    'blanks around a text, unless the practice compares it',
    { emails: [{ emailAddress: ' tom@example.com ' }], telecoms: [{ phone: '+84 90 123 4567 ' }] },
    { emails: [{ emailAddress: 'tom@example.com' }], telecoms: [{ phone: '+84 90 123 4567 ' }] },
  ],
  [
    'a text of blanks',
    { addresses: [{ city: 'Bend', zipCode: '  ' }] },
    { addresses: [{ city: 'Bend', zipCode: '' }] },
  ],
])('leaves out of the record %s', async (_, record, expected) => {
  expect(await read(record)).toEqual(expected);
});

it.each([
  [1234567, '001234567'],
  [1234, 1234],
  [0, 0],
])('reads the number %s as the social security number %s', async (ssn, expected) => {
  expect(await read({ personalDetails: { ssn } })).toEqual({ personalDetails: { ssn: expected } });
});

it.each<[string, 'the answer' | 'what was saved', object[]]>([
  [
    'holds it, and what the practice has filled in',
    'the answer',
    [{ insuranceGroupNumber: '7', subscriberUid: 'uid-9' }],
  ],
  ['has another member ID', 'what was saved', [{ insuranceMemberId: 'HM 1' }]],
  ['still has a photo', 'what was saved', [{ backPhotoId: 'photo-0' }]],
  ['still has a state', 'what was saved', [{ insuranceState: 'TX' }]],
  ['lacks it', 'what was saved', []],
  ['has another one of the same company, too', 'what was saved', [{}, { insuranceMemberId: 'HM 1' }]],
])('after an insurance was saved, if the record %s, %s counts', async (_, shown, differences) => {
  fillStorage({ sub: 'uid-7' });
  const saved = { insuranceName: 'Harbor', insuranceMemberId: 'HM 2', insuranceGroupNumber: null, backPhotoId: null };
  const answered = differences.map((difference) => ({ ...saved, ...difference }));
  const api = {
    v2PatientsPatientUidGet: () => of({ insurances: answered }),
    v2PatientsPatientUidInsurancesPut: () => of({}),
  };
  TestBed.configureTestingModule({ providers: [{ provide: PortalV2PatientDetailsApi, useValue: api }] });
  const service = TestBed.inject(PatientDetailsService);
  await firstValueFrom(service.updateInsurances({ insurances: [saved] }, 'MyAccount'));
  const { insurances } = await firstValueFrom(service.get());
  expect(insurances).toEqual(shown === 'the answer' ? answered : [saved]);
});

describe('saving contact information', () => {
  const updatedLocation = 'ContactInformation';
  const info = {
    addresses: [{ city: 'Salem' }],
    emergencyContact: { name: 'Ben' },
    telecoms: [{ phone: '5035550100' }, { phone: '' }],
    preferences: { confidentialCommunication: 'Phone' as const },
  };
  /** The practice hears late of each change. */
  const late = { addresses: [{ city: 'Bend' }], emergencyContact: { name: 'Ann' } };
  const sent: unknown[][] = [];
  const save = (part: string) => (patientUid: string, body: unknown) => {
    sent.push([part, patientUid, body]);
    return failing === part ? throwError(() => new Error(part)) : of({});
  };
  let failing = '';
  let service: PatientDetailsService;

  beforeEach(() => {
    fillStorage({ sub: 'uid-7' });
    sent.length = 0;
    failing = '';
    const api = {
      v1PatientsPatientUidAddressesPut: save('addresses'),
      v1PatientsPatientUidEmergencyContactsPut: save('contact'),
      v1PatientsPatientUidTelecomsPut: save('phones'),
      v1PatientsPatientUidPreferencesPut: save('preferences'),
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: PortalPatientDetailsApi, useValue: api },
        { provide: PortalV2PatientDetailsApi, useValue: { v2PatientsPatientUidGet: () => of(late) } },
      ],
    });
    service = TestBed.inject(PatientDetailsService);
  });

  it('sends four parts in order, without the phones that were left empty', async () => {
    expect(await firstValueFrom(service.updateContactInformation(info))).toBeNull();
    expect(sent).toEqual([
      ['addresses', 'uid-7', { data: [{ city: 'Salem', updatedLocation }] }],
      ['contact', 'uid-7', { name: 'Ben', updatedLocation }],
      ['phones', 'uid-7', { data: [{ phone: '5035550100', updatedLocation }] }],
      ['preferences', 'uid-7', { confidentialCommunication: 'Phone', updatedLocation }],
    ]);
  });

  it('stops at the first that fails, and knows what was saved before it', async () => {
    failing = 'contact';
    await expect(firstValueFrom(service.updateContactInformation(info))).rejects.toThrow('contact');
    expect(sent.map(([part]) => part)).toEqual(['addresses', 'contact']);
    expect(await firstValueFrom(service.get())).toEqual({ ...late, addresses: info.addresses });
  });

  it('keeps a change that was taken back at once, whatever late copies answer in between', async () => {
    for (const city of ['Salem', 'Reno']) await firstValueFrom(service.updateAddresses([{ city }], updatedLocation));
    expect(await firstValueFrom(service.get())).toEqual({ ...late, addresses: [{ city: 'Reno' }] });
  });
});
