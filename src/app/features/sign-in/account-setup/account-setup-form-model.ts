import type { AccountSetupRequest } from '../../../api/portal-v2/account-activation';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { passwordPair } from '../../../shared/forms/password-pair';

/** The password for a new account, typed twice. */
export class AccountSetupFormModel {
  readonly formGroup = passwordPair('password', 'Password does not match the confirm password.');

  constructor(private readonly storage: StorageHelper) {}

  /** Adds the date of birth that the activation has checked. */
  getModels(): Promise<AccountSetupRequest> {
    const birthDate = this.storage.read(StorageHelper.dobKey) ?? '';
    return Promise.resolve({ ...this.formGroup.getRawValue(), birthDate });
  }
}
