import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, NEVER, of } from 'rxjs';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { InsuranceChecks } from '../../insurance/parts/insurance-checks';
import { InsuranceCompanyService } from '../../insurance/parts/insurance-company-service';
import { InsurancePhotoService } from '../../insurance/photo/insurance-photo-service';
import { MyAccountService } from '../my-account-service';
import { MyAccountInsuranceComponent } from './my-account-insurance-component';

it('shows what the record says and what the practice requires, without waiting for the companies', async () => {
  const harbor = { insuranceName: 'Harbor Mutual', insuranceMemberId: 'HM 1' };
  const record$ = new BehaviorSubject<PatientDemographics>({ patientUid: 'p', insurances: [harbor] });
  const account = {
    dataChanges: () => record$,
    geographyDataChanged: () => NEVER,
    onSaveTapped: () => NEVER,
    onCheckDirty: () => NEVER,
    setReference: vi.fn(),
    setMyAccountFormStatus: vi.fn(),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: MyAccountService, useValue: account },
      { provide: InsuranceChecks, useValue: {} },
      { provide: InsuranceCompanyService, useValue: { insuranceCompanies$: NEVER } },
      { provide: InsurancePhotoService, useValue: { loadFeatureFlag: () => of(true), cleanUpDraftPhotos: vi.fn() } },
      {
        provide: PracticeConfigService,
        useValue: { practiceConfigCache$: () => of({ requireInsuranceInformation: true }) },
      },
    ],
  });
  TestBed.overrideComponent(MyAccountInsuranceComponent, { set: { template: '', imports: [] } });
  await TestBed.createComponent(MyAccountInsuranceComponent).whenStable();
  expect(account.setReference).toHaveBeenLastCalledWith({ insurances: [expect.objectContaining(harbor)] });

  // The practice has replaced the insurance by one of which it knows only the name.
  record$.next({ patientUid: 'p', insurances: [{ insuranceName: 'Lakeside Fund' }] });
  const lakeside = { insuranceName: 'Lakeside Fund', insuranceMemberId: '' };
  expect(account.setReference).toHaveBeenLastCalledWith({ insurances: [expect.objectContaining(lakeside)] });

  record$.next({ patientUid: 'p' });
  expect(account.setMyAccountFormStatus).toHaveBeenLastCalledWith({ isInsurancesFormValid: false });
});
