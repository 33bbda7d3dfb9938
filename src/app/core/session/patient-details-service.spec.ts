import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of, throwError } from 'rxjs';
import { PortalPatientDetailsApi } from '../../api/portal/portal-patient-details-api';
import { PortalV2PatientDetailsApi } from '../../api/portal-v2/portal-v2-patient-details-api';
import { fillStorage } from '../storage/fill-storage.testing';
import { PatientDetailsService } from './patient-details-service';

it('leaves out of the record what it lacks', async () => {
  fillStorage({ sub: 'uid-7' });
  const record = { personalDetails: { suffix: null }, emails: [], insurances: null, emergencyContact: null };
  TestBed.configureTestingModule({
    providers: [{ provide: PortalV2PatientDetailsApi, useValue: { v2PatientsPatientUidGet: () => of(record) } }],
  });
  const { personalDetails, emails } = record;
  expect(await firstValueFrom(TestBed.inject(PatientDetailsService).get())).toEqual({ personalDetails, emails });
});

it('keeps a saved insurance and its photos, with what only the practice knows of it', async () => {
  fillStorage({ sub: 'uid-7' });
  const onFile = { insuranceName: 'Harbor', insuranceState: 'TX', insuranceMemberId: 'HM 1', subscriberUid: 'uid-9' };
  const api = {
    v2PatientsPatientUidGet: () => of({ insurances: [onFile] }),
    v2PatientsPatientUidInsurancesPut: () => of({}),
  };
  TestBed.configureTestingModule({ providers: [{ provide: PortalV2PatientDetailsApi, useValue: api }] });
  const service = TestBed.inject(PatientDetailsService);
  const saved = { insuranceName: 'Harbor', insuranceMemberId: '', subscriberUid: null, frontPhotoId: 'photo-1' };
  const [blank, lakeside] = [{ ...saved, frontPhotoId: 'photo-0' }, { insuranceName: 'Lakeside' }];
  for (const insurances of [[blank], [saved, lakeside]])
    await firstValueFrom(service.updateInsurances({ insurances }, 'MyAccount'));
  expect((await firstValueFrom(service.get())).insurances).toEqual([
    { ...onFile, insuranceState: null, insuranceMemberId: '', frontPhotoId: 'photo-1' },
    { insuranceState: null, insuranceName: 'Lakeside' },
  ]);
  expect(service.savedPhotoIds.value).toContain('photo-1');
  expect(service.savedPhotoIds.value).not.toContain('photo-0');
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
