import { TestBed } from '@angular/core/testing';
import { NEVER, of } from 'rxjs';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { MyAccountService } from '../my-account-service';
import { MyAccountEmailAddressesComponent } from './my-account-email-addresses-component';

it.each([
  ['says whether the addresses can be saved', false, { isEmailAddressesFormValid: true }],
  ['says nothing in the account settings, where no address waits for a save', true, undefined],
])('%s', async (_what, hideNonPortalEmails, status) => {
  const emails = [{ type: 'Portal', emailAddress: 'ruth@example.com' }];
  const setMyAccountFormStatus = vi.fn();
  const account = {
    account: { emails },
    isEmailVerified: true,
    verifiedEmail$: NEVER,
    dataChanges: () => of({ emails }),
    geographyDataChanged: () => NEVER,
    onSaveTapped: () => NEVER,
    onCheckDirty: () => NEVER,
    setReference: vi.fn(),
    setMyAccountFormStatus,
  };
  const stored: Record<string, unknown> = { 'portal-user-email': 'ruth@example.com', 'is-email-verified': true };
  TestBed.configureTestingModule({
    providers: [
      { provide: MyAccountService, useValue: account },
      { provide: StorageHelper, useValue: { get: ({ name }: { name: string }) => of(stored[name]) } },
    ],
  });
  TestBed.overrideComponent(MyAccountEmailAddressesComponent, { set: { template: '', imports: [] } });
  const section = TestBed.createComponent(MyAccountEmailAddressesComponent);
  section.componentRef.setInput('hideNonPortalEmails', hideNonPortalEmails);
  await section.whenStable();
  expect(setMyAccountFormStatus.mock.lastCall?.[0]).toEqual(status);
});
