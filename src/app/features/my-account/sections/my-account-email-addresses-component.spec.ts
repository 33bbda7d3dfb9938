import { TestBed } from '@angular/core/testing';
import { NEVER, of, Subject } from 'rxjs';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { MyAccountSaveSectionEnum, MyAccountService } from '../my-account-service';
import { MyAccountEmailAddressesComponent } from './my-account-email-addresses-component';

it.each([
  ['says whether the addresses can be saved, and saves them', false, { isEmailAddressesFormValid: true }, 1],
  ['leaves both to that section in the account settings, where no address waits for a save', true, undefined, 0],
])('%s', async (_what, hideNonPortalEmails, status, saves) => {
  const emails = [{ type: 'Portal', emailAddress: 'ruth@example.com' }];
  const setMyAccountFormStatus = vi.fn();
  const saveTapped = new Subject();
  const save = vi.fn(() => ({ emails }));
  const saveResults = new Subject();
  const answered = vi.fn();
  saveResults.subscribe(answered);
  const account = {
    account: { emails },
    isEmailVerified: true,
    verifiedEmail$: NEVER,
    dataChanges: () => of({ emails }),
    geographyDataChanged: () => NEVER,
    onSaveTapped: () => saveTapped,
    saveResultChanges: () => saveResults,
    save,
    onCheckDirty: () => NEVER,
    setReference: vi.fn(),
    setMyAccountFormStatus,
  };
  fillStorage({}, [StorageHelper.portalUserEmailKey, 'ruth@example.com'], [StorageHelper.isEmailVerifiedKey, true]);
  TestBed.configureTestingModule({
    providers: [{ provide: MyAccountService, useValue: account }],
  });
  TestBed.overrideComponent(MyAccountEmailAddressesComponent, { set: { template: '', imports: [] } });
  const section = TestBed.createComponent(MyAccountEmailAddressesComponent);
  section.componentRef.setInput('hideNonPortalEmails', hideNonPortalEmails);
  await section.whenStable();
  expect(setMyAccountFormStatus.mock.lastCall?.[0]).toEqual(status);

  saveTapped.next(MyAccountSaveSectionEnum.EmailAddresses);
  await new Promise((resolve) => setTimeout(resolve));
  expect(save).toHaveBeenCalledTimes(saves);
  expect(answered).not.toHaveBeenCalled();
});
