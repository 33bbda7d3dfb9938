import { inject, Injectable } from '@angular/core';
import { type Observable, switchMap } from 'rxjs';
import type { PatientBalancesDto } from '../../api/portal/billing';
import { PortalBillingApi } from '../../api/portal/portal-billing-api';
import { UserContextService } from '../../core/session/user-context-service';

/** What the patient owes. */
@Injectable({ providedIn: 'root' })
export class BillingService {
  private readonly api = inject(PortalBillingApi);
  private readonly patientUid$ = inject(UserContextService).patientUid$ as Observable<string>; // the client refuses null

  getBalances(): Observable<PatientBalancesDto> {
    return this.patientUid$.pipe(switchMap((patientUid) => this.api.v1PatientsPatientUidBalancesGet(patientUid)));
  }
}
