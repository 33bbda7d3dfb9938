import { inject, Injectable } from '@angular/core';
import { defer, forkJoin, map, type Observable, of, switchMap, take } from 'rxjs';
import type { AppointmentRecord } from '../../../api/portal/appointment';
import type { PracticeConfigurationDto } from '../../../api/portal/practice-configuration';
import { PatientSessionService } from '../../../api/telehealth/patient-session-service';
import { withLoader } from '../../../base/feedback/with-loader';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { UserContextService } from '../../../core/session/user-context-service';
import { AppointmentService } from '../../appointments/list/appointment-service';

/** True, or the appointment that the patient must check in to first. The check-in may let them in unpaid, on purpose. */
export type Authorization = true | AppointmentRecord;

/** Decides whether a patient may enter a visit now. */
@Injectable({ providedIn: 'root' })
export class SessionAuthorizer {
  private readonly sessions = inject(PatientSessionService);
  private readonly appointments = inject(AppointmentService);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly userContext = inject(UserContextService);

  /** False for somebody who only pays for a patient or accompanies them. */
  isTelehealthEnabled(): Observable<boolean> {
    return defer(() => of(!this.userContext.isLimited && this.userContext.hasRole('Telehealth')));
  }

  isAuthorized(sessionId: string): Observable<Authorization> {
    return forkJoin([
      this.userContext.forPatient((patientUid) =>
        this.sessions.v1PatientsPatientUidSessionsSessionIdGet(sessionId, patientUid),
      ),
      this.practiceConfig.practiceConfigCache$().pipe(take(1)),
    ]).pipe(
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
    if (!mustPayFirst || !appointment) return of(true); // a visit without an appointment costs no copay
    return this.appointments
      .getPatientResponsibility(appointment)
      .pipe(map(({ patientResponsbility }) => patientResponsbility === 0 || appointment));
  }
}
