import { inject, Injectable } from '@angular/core';
import { from, type Observable, Subject, switchMap, tap } from 'rxjs';
import { PortalV2PatientDetailsApi } from '../../api/portal-v2/portal-v2-patient-details-api';
import { PortalPatientDetailsApi } from '../../api/portal/portal-patient-details-api';
import { deviceId } from '../../base/native/device-id';
import { SessionTokens } from '../../core/session/session-tokens';
import { UserContextService } from '../../core/session/user-context-service';
import { StorageHelper } from '../../core/storage/storage-helper';

/** Proves that the address a patient signs in with is theirs: sends a code there, and takes it back. */
@Injectable({ providedIn: 'root' })
export class PortalEmailService {
  /** What the device remembers, once; then true for each accepted code and false for each one given up. */
  readonly emailVerified$ = new Subject<boolean | null>();

  private readonly storage = inject(StorageHelper);
  private readonly tokens = inject(SessionTokens);
  private readonly userContext = inject(UserContextService);
  private readonly portal = inject(PortalPatientDetailsApi);
  private readonly portalV2 = inject(PortalV2PatientDetailsApi);

  constructor() {
    this.storage.get(StorageHelper.isEmailVerifiedKey).subscribe((verified) => {
      this.emailVerified$.next(verified);
    });
  }

  sendEmailVerification(email: string): Observable<unknown> {
    return this.userContext
      .forPatient((uid) => this.portal.v1PatientsPatientUidPortalVerificationsEmailPost(uid, { email }))
      .pipe(
        tap(() => {
          this.storage.store(StorageHelper.portalUserEmailKey, email).subscribe();
          this.storage.store(StorageHelper.isEmailVerifiedKey, false).subscribe();
        }),
      );
  }

  verifyCode(email: string, code: string): Observable<unknown> {
    return this.userContext
      .forPatient((uid) => this.verifyEmail$(uid, email, code))
      .pipe(switchMap(() => this.storage.store(StorageHelper.isEmailVerifiedKey, true)));
  }

  /** The session goes on with a token that names the new address. */
  verifyEmail$(patientUid: string, email: string, code: string): Observable<unknown> {
    return from(this.getDeviceId()).pipe(
      switchMap((id) =>
        this.portalV2.v2PatientsPatientUidEmailVerificationsPost(patientUid, { code, email, deviceId: id }),
      ),
      switchMap(({ token }) => this.tokens.store({ token })),
    );
  }

  getDeviceId(): Promise<string> {
    return deviceId();
  }
}
