/*
 * Tests how the account service loads, compares, saves and forgets a patient's record, with the
 * requests, the configuration and the sign-out replaced by mocks. `load` builds the service,
 * collects the records and save results that it emits, and loads the record once. The tests then
 * pass typed data to `saveModified` and ask `isDirty` whether it counts as a change.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable, of, Subject, throwError } from 'rxjs';
import type { InsuranceInformation } from '../../api/portal/insurance';
import type { PatientDemographics, PatientEmail } from '../../api/portal/patient-demographics';
import { PortalConfigItemsApi } from '../../api/portal/portal-config-items-api';
import { PatientDetailsService } from '../../core/session/patient-details-service';
import { PracticeConfigService } from '../../core/session/practice-config-service';
import { SignOut } from '../../core/session/sign-out';
import { fillStorage } from '../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../core/storage/storage-helper';
import { JwtHelper } from '../../core/token/jwt-helper';
import { PortalEmailService } from '../../shared/email/portal-email-service';
import { MyAccountSaveSectionEnum, MyAccountService } from './my-account-service';

const home: PatientEmail = { type: 'Home', emailAddress: 'home@example.com' };
const portal = (emailAddress: string): PatientEmail => ({ type: 'Portal', emailAddress });
/**
 * Holds both kinds of blank, `null` and an empty string. Its portal address differs from the one
 * that `load` puts into the storage, so a test can tell which of them is shown.
 */
const record: PatientDemographics = {
  personalDetails: { firstName: 'Maya', middleInitial: null, ssn: '123456789' },
  emails: [portal('old@example.com'), home],
  telecoms: [{ phone: '5550102030', phoneType: 'Home' }],
  insurances: [{ insuranceName: 'Harbor Health', insuranceType: 'Commercial', frontPhotoId: '' }],
};
/**
 * The tests fire these two themselves, to play a sign-out and a verified address.
 */
const begun$ = new Subject<void>();
const emailVerified$ = new Subject<boolean>();
const get = vi.fn((): Observable<PatientDemographics> => of(record));
const getStates = vi.fn(() => of({ TX: 'Texas' }));
/**
 * One mock stands for all four update requests, so a test sees every save, whichever section it
 * belongs to.
 */
const save = vi.fn(() => of(null));

async function load(claims: Record<string, string> = {}, allowCanadianAddresses = false) {
  // The address comes after the claims, so no test can replace it through them; `sub` they could
  // replace.
  const storage = fillStorage({ sub: 'p', ...claims, [JwtHelper.portalUserEmailKey]: 'own@example.com' });
  const patientDetails = {
    get,
    updatePersonalDetails: save,
    updateEmailAddresses: save,
    updateContactInformation: save,
    updateInsurances: save,
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: PatientDetailsService, useValue: patientDetails },
      { provide: PracticeConfigService, useValue: { practiceConfigCache$: () => of({ allowCanadianAddresses }) } },
      { provide: PortalConfigItemsApi, useValue: { v1PatientsPatientUidConfigItemsGeographyGet: getStates } },
      { provide: PortalEmailService, useValue: { emailVerified$ } },
      { provide: SignOut, useValue: { begun$ } },
    ],
  });
  const service = TestBed.inject(MyAccountService);
  // Both lists subscribe before the record is loaded, so they also catch what the first load
  // emits.
  const shown: PatientDemographics[] = [];
  service.dataChanges().subscribe((one) => shown.push(one));
  const results: boolean[] = [];
  service.saveResultChanges().subscribe((isSaved) => results.push(isSaved));
  await firstValueFrom(service.load());
  return { service, storage, shown, results };
}

beforeEach(() => {
  // Forgets the calls but keeps the default answers of the mocks, which all tests share.
  vi.clearAllMocks();
  vi.stubGlobal('reportError', vi.fn());
});
afterEach(() => {
  vi.unstubAllGlobals();
});

// The loaded record has no portal address, so the one shown must come from the storage. It stands
// first here, but last for a patient in the next test.
it('shows somebody who acts for a patient their own sign-in address, and the states that the practice serves', async () => {
  get.mockReturnValueOnce(of({ ...record, emails: [home] }));
  const guardian = { [JwtHelper.associatedPatientRoleIdKey]: 'r', [JwtHelper.userTypeKey]: '1' };
  const { shown } = await load(guardian, true);
  expect(shown.at(-1)?.emails).toEqual([portal('own@example.com'), home]);
  expect(getStates).toHaveBeenCalledWith('p', false);
});

it('shows a patient the address to sign in with beside those that were just saved, which never hold it', async () => {
  get.mockReturnValueOnce(of({ ...record, emails: [home] }));
  expect((await load()).shown.at(-1)?.emails).toEqual([home, portal('own@example.com')]);
});

// Each part is laid over `record`. "1 555 010 2030" without its country code and spaces is
// 5550102030, as loaded, so nothing has changed. In the case of the blank insurance, the first
// `{}` keeps the fields of Harbor Health, which has the same position, and the second has nothing
// filled in and isn't counted.
it.each<[string, PatientDemographics, boolean]>([
  ['nothing', {}, false],
  ['a name', { personalDetails: { ...record.personalDetails, firstName: 'Mai' } }, true],
  ['numbers as a mask writes them', { telecoms: [{ phone: '(555) 010-2030', phoneType: 'Home' }] }, false],
  ['a number with its country code', { telecoms: [{ phone: '1 555 010 2030', phoneType: 'Home' }] }, false],
  ['another number', { telecoms: [{ phone: '(555) 010-2031', phoneType: 'Home' }] }, true],
  [
    'the social security number with dashes',
    { personalDetails: { ...record.personalDetails, ssn: '123-45-6789' } },
    false,
  ],
  [
    'the social security number as a number',
    { personalDetails: { ...record.personalDetails, ssn: 123456789 as unknown as string } },
    false,
  ],
  ['a blank insurance more', { insurances: [{}, { insuranceName: '', insuranceOrder: 2 }] }, false],
  ['a photo of the card', { insurances: [{ frontPhotoId: 'photo-1' }] }, true],
  ['no insurance any more', { insurances: [] }, true],
])('compares %s with the record', async (_, part, isDirty) => {
  const { service } = await load();
  service.saveModified(part);
  expect(service.isDirty()).toBe(isDirty);
});

// The form turns a `null` initial into an empty string and adds an empty suffix. The clone makes
// sure that contents are compared, not whether it is the same object.
it('treats what a form makes of a loaded record as no change', async () => {
  const { service } = await load();
  const asFilled = { personalDetails: { ...record.personalDetails, middleInitial: '', suffix: '' } };
  service.setReference(asFilled);
  service.saveModified(structuredClone(asFilled));
  expect(service.isDirty()).toBe(false);
});

it('saves one section, and still knows of a change in another', async () => {
  const { service, results } = await load();
  const emails = [portal('own@example.com'), { ...home, emailAddress: 'new@example.com' }];
  service.saveModified({ telecoms: [] });
  service.saveModified({ emails });
  const saved = service.save({ emails }, MyAccountSaveSectionEnum.EmailAddresses);
  // Only the home address is sent: the portal address is left out of the request.
  expect(save).toHaveBeenCalledExactlyOnceWith([emails[1]], 'ContactInformation');
  // The `null` initial must be gone from the result, since `toEqual` overlooks `undefined` but not
  // `null`.
  expect(saved.personalDetails).toEqual({ firstName: 'Maya', ssn: '123456789' });
  expect(results).toEqual([true]);
  // The emptied phone numbers are still unsaved. Only when the loaded ones are put back is there
  // no change left.
  expect(service.isDirty()).toBe(true);
  service.saveModified({ telecoms: record.telecoms ?? [] });
  expect(service.isDirty()).toBe(false);
});

// Insurances are matched by position. After the save Lakeside Fund stands first, where Harbor
// Health had "TX", and must not inherit that state.
it('knows of a state that is taken away from an insurance, which is then saved without one', async () => {
  const { service } = await load();
  const [harbor, lakeside] = [{ insuranceName: 'Harbor Health' }, { insuranceName: 'Lakeside Fund' }];
  const change = (...insurances: InsuranceInformation[]) => {
    service.saveModified({ insurances });
    return service.isDirty();
  };
  service.setReference({ insurances: [{ ...harbor, insuranceState: 'TX' }, lakeside] });
  expect(change(harbor, lakeside)).toBe(true);
  service.save({ insurances: [lakeside] }, MyAccountSaveSectionEnum.Insurances);
  expect(change(lakeside)).toBe(false);
});

it('treats a newly verified address as no change: the practice has it', async () => {
  const { service, storage } = await load();
  service.saveModified({ emails: [portal('new@example.com'), home] });
  expect(service.isDirty()).toBe(true);
  // The storage must hold the new address before the event goes out, so that it can be read when
  // the event arrives.
  storage.write(StorageHelper.portalUserEmailKey, 'new@example.com');
  emailVerified$.next(true);
  expect(service.isDirty()).toBe(false);
});

it('says that a save has failed, and keeps what was typed as a change', async () => {
  const { service, results } = await load();
  // Only the next save fails; later ones get the default answer again.
  save.mockReturnValueOnce(throwError(() => new Error('offline')));
  const part = { personalDetails: { firstName: 'Mai' } };
  service.saveModified(part);
  expect(service.save(part, MyAccountSaveSectionEnum.PersonalDetails).personalDetails?.firstName).toBe('Mai');
  expect(results).toEqual([false]);
  expect(reportError).toHaveBeenCalledOnce();
  expect(service.isDirty()).toBe(true);
});

// After a failure nobody knows which value the practice holds, so even the old one must count as
// unsaved, or the patient couldn't send it again.
it.each([
  ['a save works', (service: MyAccountService) => service.save({ telecoms: [] }, 'ContactInformation')],
  ['the record is read again', (service: MyAccountService) => firstValueFrom(service.load())],
])('after a failed save counts the old value as a change until %s', async (_, mend) => {
  const { service } = await load();
  save.mockReturnValueOnce(throwError(() => new Error('offline'))); // the practice may have saved it all the same
  service.save({ telecoms: [] }, MyAccountSaveSectionEnum.ContactInformation);
  service.saveModified({ telecoms: record.telecoms ?? [] });
  expect(service.isDirty()).toBe(true);
  await mend(service);
  // The two cases end with different records: the repeated save leaves no phone numbers, the new
  // load brings back the old ones. Hence the value is taken from `originalData`.
  service.saveModified({ telecoms: service.originalData.telecoms ?? [] });
  expect(service.isDirty()).toBe(false);
});

// The saved removal of the phone numbers survives, the unsaved removal of the addresses doesn't.
// The caller still learns of the failure, as `deleteChanges` rejects.
it('discards without a connection: the record is there as last loaded, with what was saved since', async () => {
  const { service, shown } = await load();
  service.save({ telecoms: [] }, MyAccountSaveSectionEnum.ContactInformation);
  service.saveModified({ emails: [] });
  get.mockReturnValueOnce(throwError(() => new Error('offline')));
  await expect(firstValueFrom(service.deleteChanges())).rejects.toThrow('offline');
  expect(shown.at(-1)).toMatchObject({ telecoms: [], emails: [portal('own@example.com'), home] });
  expect(service.isDirty()).toBe(false);
});

// The last record emitted must be empty too, not just the stored ones, or a page that listens
// would go on showing the previous person's data.
it('has forgotten everything for the next person on this phone', async () => {
  const { service, shown } = await load();
  begun$.next();
  expect(shown.at(-1)).toEqual({});
  expect([service.account, service.originalData, service.modifiedData]).toEqual([{}, {}, {}]);
});
