import { firstValueFrom } from 'rxjs';
import type { AccountSetupRequest } from '../../../api/portal-v2/account-activation';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { passwordPair } from '../../../shared/forms/password-pair';

/** What a new account starts from. */
export class AccountSetupFormModel {
  readonly formGroup = passwordPair('password', 'Password does not match the confirm password.');

  constructor(private readonly storage: StorageHelper) {}

  /** With the date of birth that the activation has checked. */
  async getModels(): Promise<AccountSetupRequest> {
    const birthDate = await firstValueFrom(this.storage.get(StorageHelper.dobKey));
    return { ...this.formGroup.getRawValue(), birthDate: birthDate ?? '' };
  }
}
