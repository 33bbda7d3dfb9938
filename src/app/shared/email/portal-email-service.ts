import { inject, Injectable } from '@angular/core';
import { forkJoin, from, type Observable, Subject, switchMap, tap } from 'rxjs';
import { PortalV2PatientDetailsApi } from '../../api/portal-v2/portal-v2-patient-details-api';
import { PortalPatientDetailsApi } from '../../api/portal/portal-patient-details-api';
import { JwtHelper } from '../../core/session/jwt-helper';
import { StorageHelper } from '../../core/storage/storage-helper';
import { deviceId } from '../native/device-id';

/** Proves that the address a patient signs in with is theirs: sends a code there, and takes it back. */
@Injectable({ providedIn: 'root' })
export class PortalEmailService {
  /** What the device remembers, once; then true for each accepted code and false for each one given up. */
  readonly emailVerified$ = new Subject<boolean | null>();

  private readonly storage = inject(StorageHelper);
  private readonly patientUid$ = this.storage.get(StorageHelper.patientUidKey) as Observable<string>; // the clients refuse null
  private readonly portal = inject(PortalPatientDetailsApi);
  private readonly portalV2 = inject(PortalV2PatientDetailsApi);

  constructor() {
    this.storage.get<boolean>(StorageHelper.isEmailVerifiedKey).subscribe((verified) => {
      this.emailVerified$.next(verified);
    });
  }

  sendEmailVerification(email: string): Observable<unknown> {
    return this.patientUid$.pipe(
      switchMap((uid) => this.portal.v1PatientsPatientUidPortalVerificationsEmailPost(uid, { email })),
      tap(() => {
        this.storage.store(StorageHelper.portalUserEmailKey, email).subscribe();
        this.storage.store(StorageHelper.isEmailVerifiedKey, false).subscribe();
      }),
    );
  }

  verifyCode(email: string, code: string): Observable<unknown> {
    return this.patientUid$.pipe(
      switchMap((uid) => this.verifyEmail$(uid, email, code)),
      switchMap(() => this.storage.store(StorageHelper.isEmailVerifiedKey, true)),
    );
  }

  /** The session goes on with a token that names the new address. */
  verifyEmail$(patientUid: string, email: string, code: string): Observable<unknown> {
    return from(this.getDeviceId()).pipe(
      switchMap((id) =>
        this.portalV2.v2PatientsPatientUidEmailVerificationsPost(patientUid, { code, email, deviceId: id }),
      ),
      switchMap(({ token }) =>
        forkJoin([
          this.storage.store(StorageHelper.tokenKey, token),
          this.storage.store(StorageHelper.personaKey, JwtHelper.getUserPersonaFromType(token)),
        ]),
      ),
    );
  }

  getDeviceId(): Promise<string> {
    return deviceId();
  }
}
