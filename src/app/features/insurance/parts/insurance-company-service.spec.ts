import { TestBed } from '@angular/core/testing';
import { type Observable, of, throwError } from 'rxjs';
import type { InsuranceCompany } from '../../../api/portal/insurance';
import { PortalInsuranceCompaniesApi } from '../../../api/portal/portal-insurance-companies-api';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { InsuranceCompanyService } from './insurance-company-service';

const company = (name?: string, inactive = false): InsuranceCompany => ({
  uid: String(name),
  ...(name && { name }),
  inactive,
  isDisplayInPortal: true,
});
const ask = vi.fn<(patientUid: string) => Observable<{ items: InsuranceCompany[] | null }>>();

function setUp() {
  fillStorage({ sub: 'p1' });
  TestBed.configureTestingModule({
    providers: [{ provide: PortalInsuranceCompaniesApi, useValue: { v1PatientsPatientUidInsuranceCompaniesGet: ask } }],
  });
  const service = TestBed.inject(InsuranceCompanyService);
  return () => {
    const seen: unknown[] = [];
    service.insuranceCompanies$.subscribe((companies) => seen.push(...companies.map(({ name }) => name)));
    return seen;
  };
}

it('asks once for each patient, and again after a failure', () => {
  vi.useFakeTimers();
  const read = setUp();
  ask.mockReturnValueOnce(throwError(() => new Error('offline')));
  const seen = read();
  expect(seen).toEqual([]);
  ask.mockReturnValue(of({ items: ['beta', 'Álpha', 'alpha', 'alpha care', undefined].map((name) => company(name)) }));
  vi.advanceTimersByTime(2000);
  expect(seen).toEqual([undefined, 'Álpha', 'alpha', 'alpha care', 'beta']);
  read();
  fillStorage({ sub: 'p2' });
  ask.mockReturnValue(of({ items: null }));
  read();
  vi.advanceTimersByTime(60_000); // no list is an answer, too
  expect(ask.mock.calls).toEqual([['p1'], ['p1'], ['p2']]);
  vi.useRealTimers();
});

it('finds a company by name, unless it is out of use', () => {
  const { getInsuranceByName } = InsuranceCompanyService;
  const companies = [company(), company('Old Oak', true), company('Alpha')];
  expect(getInsuranceByName(companies, 'ALPHA')).toBe(companies[2]);
  expect(getInsuranceByName(companies, 'Old Oak')).toBeUndefined();
  expect(getInsuranceByName(companies, null)).toBeUndefined();
  expect(getInsuranceByName(null, 'Alpha')).toBeUndefined();
});
