import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { addMonths } from 'date-fns/addMonths';
import { of, throwError } from 'rxjs';
import type { PatientAccountSummary } from '../../../api/portal/sign-in';
import { ForbiddenError } from '../../../base/errors/errors';
import { AuthService } from '../../../core/session/auth-service';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { SelectAccountService } from './select-account-service';

const account = (firstName: string, practiceName = 'Harbor', more: Partial<PatientAccountSummary> = {}) => ({
  patientUid: firstName,
  firstName,
  lastName: 'Kim',
  clientId: 7,
  practiceName,
  ...more,
});
const inMonths = (months: number) => addMonths(new Date(), months).toISOString();

describe('SelectAccountService', () => {
  const auth = {
    currentUserLogOnState$: vi.fn(),
    logOut: vi.fn(() => Promise.resolve()),
    switchToPatientAccount: vi.fn(),
  };
  const navigation = { navigateRoot: vi.fn() };
  let service: SelectAccountService;

  beforeEach(() => {
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [
        { provide: AuthService, useValue: auth },
        { provide: NavController, useValue: navigation },
      ],
    });
    service = TestBed.inject(SelectAccountService);
  });

  it('lists the stored accounts once, by name and practice', async () => {
    const bo = account('Robert', 'Harbor', { preferredName: 'Bo' });
    const nameless = account('', 'Harbor', { patientUid: 'x' });
    const accounts = [nameless, account('ann'), account('Zoe', 'Juniper'), account('Zoe'), bo];
    const storage = fillStorage({}, [StorageHelper.patientAccountsKey, accounts]);
    await service.loadAccounts();
    const rows = service.accounts().map(({ patientName, practiceName }) => `${patientName}, ${practiceName}`);
    expect(rows).toEqual(['Bo Kim, Harbor', 'Kim, Harbor', 'Zoe Kim, Harbor', 'Zoe Kim, Juniper', 'ann Kim, Harbor']);
    expect(storage.read(StorageHelper.patientAccountsKey)).toBeNull();
    expect(auth.logOut).not.toHaveBeenCalled();
  });

  it('signs out whoever has nothing to choose from', async () => {
    fillStorage({});
    await service.loadAccounts();
    expect(auth.logOut).toHaveBeenCalled();
  });

  it('keeps links out of the app while the patient chooses, but not after a sign-out', async () => {
    auth.currentUserLogOnState$.mockReturnValue(of('signedIn'));
    expect(await service.mayBeLeftFor('/login')).toBe(true);
    expect(await service.mayBeLeftFor('/app/pages/messages')).toBe(false);
    auth.currentUserLogOnState$.mockReturnValue(of('signedOut'));
    expect(await service.mayBeLeftFor('/app/pages/messages')).toBe(true);
  });

  it.each([
    ['a guardian whose access ends soon', 'role', inMonths(6), true],
    ['a guardian with years to go', 'role', inMonths(24), false],
    ['a guardian without an end', 'role', null, false],
    ['the patient', null, inMonths(6), false],
  ])('says until when the access lasts: %s', (_, associatedPatientRoleId, accessExpirationDate, isShown) => {
    const ending = account('Noah', 'Harbor', { associatedPatientRoleId, accessExpirationDate });
    expect(service.getAccessExpirationDate(ending) !== null).toBe(isShown);
  });

  it('leads back to the sign-in page when the account is refused, and says when something else fails', async () => {
    const told = vi.spyOn(window, 'reportError').mockReturnValue();
    auth.switchToPatientAccount.mockReturnValue(throwError(() => new Error('lost')));
    void service.selectPatient(account('Ann'));
    expect(service.isLoading()).toBe(false);
    expect(told.mock.calls).toMatchObject([[{ failure: { message: 'lost' } }]]);
    told.mockRestore();
    expect(auth.logOut).not.toHaveBeenCalled();
    auth.switchToPatientAccount.mockReturnValue(throwError(() => new ForbiddenError()));
    void service.selectPatient(account('Ann'));
    await vi.waitFor(() => {
      expect(navigation.navigateRoot).toHaveBeenCalledExactlyOnceWith('/login/login', {
        queryParams: { mode: 'password', error: '3' },
      });
    });
    expect(auth.logOut).toHaveBeenCalledExactlyOnceWith(false);
  });
});
