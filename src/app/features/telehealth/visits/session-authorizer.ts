import { inject, Injectable } from '@angular/core';
import { forkJoin, map, type Observable, of, switchMap, take } from 'rxjs';
import type { AppointmentRecord } from '../../../api/portal/appointment';
import type { PracticeConfigurationDto } from '../../../api/portal/practice-configuration';
import { PatientSessionService } from '../../../api/telehealth/patient-session-service';
import { JwtHelper } from '../../../core/session/jwt-helper';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { UserContextService } from '../../../core/session/user-context-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { withLoader } from '../../../shared/feedback/with-loader';
import { AppointmentService } from '../../home/appointments/appointment-service';

/** True, or the appointment that the patient must check in to first. */
export type Authorization = true | AppointmentRecord;

/** Decides whether a patient may enter a visit now. */
@Injectable({ providedIn: 'root' })
export class SessionAuthorizer {
  private readonly sessions = inject(PatientSessionService);
  private readonly appointments = inject(AppointmentService);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly userContext = inject(UserContextService);
  private readonly storage = inject(StorageHelper);

  isTelehealthEnabled(): Observable<boolean> {
    return this.storage.get<string>(StorageHelper.tokenKey).pipe(map((token) => JwtHelper.hasTelehealth(token)));
  }

  isAuthorized(sessionId: string): Observable<Authorization> {
    const patientUid$ = this.userContext.patientUid$ as Observable<string>; // the client refuses null
    return patientUid$.pipe(
      switchMap((patientUid) =>
        forkJoin([
          this.sessions.v1PatientsPatientUidSessionsSessionIdGet(sessionId, patientUid),
          this.practiceConfig.practiceConfigCache$().pipe(take(1)),
        ]),
      ),
      switchMap(([session, configuration]) =>
        this.isCompletePaymentForSelfCheckIn(session.appointmentCheckInInfo, configuration),
      ),
      withLoader(),
    );
  }

  isCompletePaymentForSelfCheckIn(
    appointment: AppointmentRecord | undefined,
    { requirePaymentForSelfCheckIn, enableSelfCheckIn }: PracticeConfigurationDto,
  ): Observable<Authorization> {
    const mustPayFirst = requirePaymentForSelfCheckIn && enableSelfCheckIn && !appointment?.hasPatientCheckedIn;
    if (!mustPayFirst) return of(true);
    if (!appointment) throw new Error('appointment is required');
    return this.appointments
      .getPatientResponsibility(appointment)
      .pipe(map(({ patientResponsbility }) => patientResponsbility === 0 || appointment));
  }
}
