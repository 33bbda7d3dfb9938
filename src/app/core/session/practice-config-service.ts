import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, defer, type Observable, of, switchMap, tap } from 'rxjs';
import { PortalConfigItemsApi } from '../../api/portal/portal-config-items-api';
import type { PracticeConfigurationDto } from '../../api/portal/practice-configuration';
import { StorageHelper } from '../storage/storage-helper';

/** What the signed-in patient's practice offers; fetched when somebody signs in, then kept. */
@Injectable({ providedIn: 'root' })
export class PracticeConfigService {
  private readonly storage = inject(StorageHelper);
  private readonly api = inject(PortalConfigItemsApi);
  readonly config$ = new BehaviorSubject<PracticeConfigurationDto | null>(null);

  practiceConfigCache$(force = false): Observable<PracticeConfigurationDto> {
    return defer(() => {
      const { value } = this.config$;
      return value && !force ? of(value) : this.setPracticeConfigureCache();
    });
  }

  setPracticeConfigureCache(): Observable<PracticeConfigurationDto> {
    const patientUid$ = this.storage.get(StorageHelper.patientUidKey) as Observable<string>; // the client refuses null
    return patientUid$.pipe(
      switchMap((patientUid) => this.api.v1PatientsPatientUidPracticeConfigurationsGet(patientUid)),
      tap((configuration) => {
        this.config$.next(configuration);
      }),
    );
  }

  reset(): void {
    this.config$.next(null);
  }
}
