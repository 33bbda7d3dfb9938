/*
 * Keeps the last configuration fetched for the patient in `config$`, so that later callers get it
 * without a request. `SignOut` empties it, or the next patient could be shown the settings of
 * another practice.
 */
import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, defer, type Observable, of, tap } from 'rxjs';
import { PortalConfigItemsApi } from '../../api/portal/portal-config-items-api';
import type { PracticeConfigurationDto } from '../../api/portal/practice-configuration';
import { UserContextService } from './user-context-service';

/** The settings of the signed-in patient's practice, fetched once per session. */
@Injectable({ providedIn: 'root' })
export class PracticeConfigService {
  private readonly userContext = inject(UserContextService);
  private readonly api = inject(PortalConfigItemsApi);
  readonly config$ = new BehaviorSubject<PracticeConfigurationDto | null>(null);

  practiceConfigCache$(force = false): Observable<PracticeConfigurationDto> {
    // Decides at subscription, not at the call: a stream built before `reset` but subscribed after
    // it fetches again. `force` passes over the kept value, which stays in place until the new one
    // arrives.
    return defer(() => {
      const { value } = this.config$;
      return value && !force ? of(value) : this.setPracticeConfigureCache();
    });
  }

  setPracticeConfigureCache(): Observable<PracticeConfigurationDto> {
    return this.userContext
      .forPatient((patientUid) => this.api.v1PatientsPatientUidPracticeConfigurationsGet(patientUid))
      .pipe(
        tap((configuration) => {
          this.config$.next(configuration);
        }),
      );
  }

  reset(): void {
    this.config$.next(null);
  }
}
