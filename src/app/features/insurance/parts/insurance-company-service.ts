import { inject, Injectable } from '@angular/core';
import { map, type Observable, retry, take } from 'rxjs';
import type { InsuranceCompany } from '../../../api/portal/insurance';
import type { ItemList } from '../../../api/portal/paged-result';
import { PortalInsuranceCompaniesApi } from '../../../api/portal/portal-insurance-companies-api';
import { growingPause } from '../../../base/helpers/growing-pause';
import { cacheDurations } from '../../../core/requests/cache-durations';
import { ThrottledRequestCache } from '../../../core/requests/throttled-request-cache';
import { UserContextService } from '../../../core/session/user-context-service';

/** The insurance companies that a practice knows. Patients can't choose all of them. */
@Injectable({ providedIn: 'root' })
export class InsuranceCompanyService {
  private readonly api = inject(PortalInsuranceCompaniesApi);
  private readonly userContext = inject(UserContextService);
  private readonly lists = new Map<string, ThrottledRequestCache<readonly InsuranceCompany[]>>();

  /** Retries until the companies arrive: without them, a form shows no fields for an address. */
  readonly insuranceCompanies$ = this.get().pipe(retry({ delay: growingPause }), take(1));

  /** Finds only companies that are still in use. */
  static getInsuranceByName(
    companies: readonly InsuranceCompany[] | null | undefined,
    name: string | null,
  ): InsuranceCompany | undefined {
    const wanted = name?.toUpperCase() ?? '';
    return companies?.find((company) => !company.inactive && company.name?.toUpperCase() === wanted);
  }

  /** Sorted by name. */
  get(): Observable<readonly InsuranceCompany[]> {
    return this.userContext.forPatient((patientUid) => this.listOf(patientUid).get());
  }

  getInsuranceByUid(uid: string): Observable<InsuranceCompany> {
    return this.userContext.forPatient((patientUid) =>
      this.api.v1PatientsPatientUidInsuranceCompaniesIdGet(uid, patientUid),
    );
  }

  private listOf(patientUid: string): ThrottledRequestCache<readonly InsuranceCompany[]> {
    const known = this.lists.get(patientUid);
    if (known) return known;
    const request = () => this.api.v1PatientsPatientUidInsuranceCompaniesGet(patientUid).pipe(map(sortByName));
    const list = new ThrottledRequestCache(request, cacheDurations.insuranceCompanies.get);
    this.lists.set(patientUid, list);
    return list;
  }
}

/** Ignores capitals and accents. */
function sortByName({ items }: ItemList<InsuranceCompany>): readonly InsuranceCompany[] {
  const { compare } = new Intl.Collator('en', { sensitivity: 'base' });
  return [...(items ?? [])].sort((one, other) => compare(one.name ?? '', other.name ?? ''));
}
