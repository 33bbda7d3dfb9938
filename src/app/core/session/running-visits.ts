/*
 * Asks the service whether a visit is going on, by different requests for guests and for patients.
 * Both ways give a list of visits, empty if there is none, which `has` reduces to a yes or no.
 * Nothing is kept between calls, and a failed request reaches the subscriber as an error, not as
 * false.
 */
import { inject, Injectable } from '@angular/core';
import { defer, map, type Observable } from 'rxjs';
import { GuestAccessService } from '../../api/telehealth/guest-access-service';
import { PatientSessionService } from '../../api/telehealth/patient-session-service';
import { SessionStatusEnum } from '../../api/telehealth/session';
import { StorageHelper } from '../storage/storage-helper';
import { UserContextService } from './user-context-service';

@Injectable({ providedIn: 'root' })
export class RunningVisits {
  private readonly patientSessions = inject(PatientSessionService);
  private readonly guestAccess = inject(GuestAccessService);
  private readonly storage = inject(StorageHelper);
  private readonly userContext = inject(UserContextService);

  /** Whether this visit is running; without an id, any visit. */
  has(sessionId: string | undefined): Observable<boolean> {
    // Compares the id here as well, because the guest's request doesn't take it: if the link leads
    // to visit 'a', `has('a')` and `has(undefined)` give true, but `has('b')` gives false.
    return defer(() => (this.userContext.isGuest ? this.ofGuest() : this.ofPatient(sessionId))).pipe(
      map((visits) => (sessionId ? visits.some(({ id }) => id === sessionId) : visits.length > 0)),
    );
  }

  /** Reads the one visit, if it is known: where nobody ends the visits, a list of them may be too long to hold it. */
  private ofPatient(sessionId: string | undefined): Observable<readonly { id: string }[]> {
    // The request by id can also return a visit that has ended, so its status is checked and an
    // ended one becomes an empty list.
    return this.userContext.forPatient<readonly { id: string }[]>((patientUid) =>
      sessionId
        ? this.patientSessions
            .v1PatientsPatientUidSessionsSessionIdGet(sessionId, patientUid)
            .pipe(map((visit) => (visit.status === SessionStatusEnum.Ended ? [] : [visit])))
        : this.patientSessions.v1PatientsPatientUidSessionsGet(patientUid, true).pipe(map(({ items }) => items ?? [])),
    );
  }

  private ofGuest(): Observable<readonly { id: string }[]> {
    const link = this.storage.read(StorageHelper.guestLinkKey);
    return this.guestAccess
      .v1GuestAccessLinkIdGet(link?.linkId ?? '')
      .pipe(map(({ telehealthSession }) => (telehealthSession ? [telehealthSession] : [])));
  }
}
