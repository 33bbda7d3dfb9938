import { inject, Injectable, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { subYears } from 'date-fns/subYears';
import { catchError, firstValueFrom } from 'rxjs';
import type { PatientAccountSummary } from '../../../api/portal/sign-in';
import { ForbiddenError } from '../../../base/errors/errors';
import { Overlays } from '../../../base/feedback/overlays';
import { formatDisplayDate } from '../../../base/helpers/date-formats';
import { readDate, startOfTomorrow } from '../../../base/helpers/date-helpers';
import { exclusive } from '../../../base/helpers/exclusive';
import { isBehindSignIn } from '../../../base/helpers/route-url-helpers';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { AuthService } from '../../../core/session/auth-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { LoginModeEnum, LoginQueryErrorEnum } from '../login-query';

export interface SelectableAccount extends PatientAccountSummary {
  readonly patientName: string;
  /** Formatted for the patient. */
  readonly accessExpirationDate: string | null;
}

/** The patients whose records the signed-in person may open, of whom one is chosen. */
@Injectable({ providedIn: 'root' })
export class SelectAccountService {
  private readonly auth = inject(AuthService);
  private readonly navigation = inject(NavController);
  private readonly overlays = inject(Overlays);
  private readonly storage = inject(StorageHelper);

  readonly accounts = signal<readonly SelectableAccount[]>([]);
  readonly isLoading = signal(false);
  private hasChosen = false;

  /** Takes the list out of the storage: it is only valid for one choice. */
  async loadAccounts(): Promise<void> {
    this.hasChosen = false;
    const stored = this.storage.read(StorageHelper.patientAccountsKey) ?? [];
    this.storage.delete(StorageHelper.patientAccountsKey);
    const accounts = stored.map((account) => ({
      ...account,
      patientName: [account.preferredName || account.firstName, account.lastName].filter(Boolean).join(' '),
      accessExpirationDate: this.getAccessExpirationDate(account),
    }));
    this.accounts.set(accounts.sort(byPatientAndPractice));
    this.isLoading.set(false);
    await this.logOutIfNoAccounts(accounts);
  }

  async logOutIfNoAccounts(accounts: readonly unknown[]): Promise<void> {
    if (accounts.length === 0) await this.auth.logOut();
  }

  /** Keeps links out of the app until the patient has chosen an account or is signed out. */
  async mayBeLeftFor(url: string): Promise<boolean> {
    if (this.hasChosen || !isBehindSignIn(url)) return true;
    return (await firstValueFrom(this.auth.currentUserLogOnState$())) === 'signedOut';
  }

  /** When a guardian's or guarantor's access ends, if that is within a year. */
  getAccessExpirationDate({ associatedPatientRoleId, accessExpirationDate }: PatientAccountSummary): string | null {
    const endsSoon = subYears(readDate(accessExpirationDate), 1) < startOfTomorrow();
    return associatedPatientRoleId && endsSoon ? formatDisplayDate(accessExpirationDate) : null;
  }

  readonly selectPatient = exclusive(({ patientUid }: PatientAccountSummary) => {
    this.isLoading.set(true);
    this.hasChosen = true;
    void this.overlays.closeToasts(); // toasts of the last try
    return this.auth.switchToPatientAccount(patientUid).pipe(
      catchError((failure: unknown) => {
        if (failure instanceof ForbiddenError) return this.askForPassword();
        this.isLoading.set(false);
        this.hasChosen = false;
        throw failure;
      }),
    );
  });

  /** Signs out: one of the accounts is open already. */
  navigateBackToLogin(): void {
    void this.auth.logOut();
  }

  private async askForPassword(): Promise<void> {
    await this.auth.logOut(false);
    await this.navigation.navigateRoot(appRoutePaths.loginForm, {
      queryParams: { mode: LoginModeEnum.Password, error: LoginQueryErrorEnum.Forbidden },
    });
  }
}

/** Compares character codes, so capitals come first. */
function byPatientAndPractice(a: SelectableAccount, b: SelectableAccount): number {
  return compare(a.patientName, b.patientName) || compare(a.practiceName, b.practiceName);
}

function compare(a: string, b: string): number {
  if (a === b) return 0;
  return a < b ? -1 : 1;
}
