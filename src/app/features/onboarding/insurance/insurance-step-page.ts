/*
 * Shows the insurance form, keeps it supplied with the patient's record, the company list and the
 * practice's settings, and sends the result. The form model is the shared state: the record fills
 * it, the subscriptions made on entering adjust it, and both saving and the choice of the next
 * page read it. The names of Medicaid companies are collected from the company list, so that after
 * a save the page can decide between the card step and the thank you.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { defer, EMPTY, map, type Observable, Subscription, switchMap } from 'rxjs';
import { InsuranceCompanyTypeEnum, type InsuranceInformation } from '../../../api/portal/insurance';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { InsuranceChecks } from '../../insurance/parts/insurance-checks';
import { InsuranceCompanyService } from '../../insurance/parts/insurance-company-service';
import { InsuranceFormComponent } from '../../insurance/parts/insurance-form-component';
import { insuranceStateOptions } from '../../insurance/parts/insurance-state-options';
import { InsurancesFormModel } from '../../insurance/parts/insurances-form-model';
import { InsurancePhotoService } from '../../insurance/photo/insurance-photo-service';
import { OnboardingStepEnum } from '../engine/onboarding-step-table';
import { SavingStepPage } from '../saving-step-page';

/** Asks for the patient's insurances. A patient with Medicaid needs no payment card on file. */
@Component({
  selector: 'kpt-insurance',
  imports: [InsuranceFormComponent, IonContent],
  template: `
    <ion-content>
      <h1>{{ title() }}</h1>
      <kpt-insurance-form [insurancesForm]="insurancesForm" [stateData]="stateData()" [isGuarantor]="isGuarantor()" />
    </ion-content>
  `,
})
export class InsuranceStepPage extends SavingStepPage {
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly companies = inject(InsuranceCompanyService);
  private readonly photos = inject(InsurancePhotoService);
  private readonly checks = inject(InsuranceChecks);

  protected readonly insurancesForm = new InsurancesFormModel();
  /**
   * Must stand after insurancesForm, because field initializers run from top to bottom.
   */
  protected readonly formGroup = this.insurancesForm.formGroup;
  protected readonly title = computed(() => this.translateForPersona('insurance', 'WHAT_IS_YOUR_INSURANCE_INFO'));
  /**
   * With requireSync, creating the page throws unless the geography data emits a value at the
   * moment of subscribing.
   */
  protected readonly stateData = toSignal(this.onboarding.geographyDataChanged.pipe(map(insuranceStateOptions)), {
    requireSync: true,
  });
  /** Names in lower case. */
  private medicaidInsurances: ReadonlySet<string> = new Set(['medicaid']);
  /**
   * An already closed subscription, so the first unsubscribe on entering does nothing.
   * Subscriptions added to it would be ended at once, which is why entering creates a new one.
   */
  private practice = Subscription.EMPTY;

  constructor() {
    super();
    this.onboarding.updateSkipThisStep(OnboardingStepEnum.Insurance);
  }

  /**
   * Ionic can show the same page instance again, so the old subscriptions are ended before new
   * ones start. Otherwise each return would add another set.
   */
  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.practice.unsubscribe();
    this.practice = new Subscription();
    // Separate subscriptions: if one request fails, the form still gets the other answers.
    this.practice.add(
      this.companies.insuranceCompanies$.subscribe((companies) => {
        const medicaid = companies.filter(({ type }) => type === InsuranceCompanyTypeEnum.MedicaidMC);
        // The plain word stays in the set whatever the list contains, so it is recognised before
        // the companies arrive and also when their request fails.
        this.medicaidInsurances = new Set(['medicaid', ...medicaid.map(({ name }) => toPlain(name))]);
        this.insurancesForm.setInsuranceCompanies(companies);
      }),
    );
    // A configuration without this setting counts as not requiring the insurance.
    this.practice.add(
      this.practiceConfig.practiceConfigCache$().subscribe(({ requireInsuranceInformation = false }) => {
        this.insurancesForm.setRequiredInsuranceInformation(requireInsuranceInformation);
      }),
    );
    this.practice.add(this.photos.loadFeatureFlag().subscribe());
  }

  override ionViewWillLeave(): void {
    super.ionViewWillLeave();
    this.practice.unsubscribe();
  }

  /**
   * A record without insurances is handled as an empty list, both for the form and for the draft
   * photos.
   */
  protected onPatientChanged({ insurances = [] }: PatientDemographics): void {
    this.insurancesForm.update(insurances);
    this.photos.cleanUpDraftPhotos(insurances);
  }

  /**
   * The checks start on subscription, not when save() is called. If they refuse, EMPTY completes
   * without a value and nothing is sent. The model is read after the checks, so it includes what
   * changed while they ran.
   */
  protected save(): Observable<unknown> {
    return defer(() => this.checks.canProceedWithSave(this.insurancesForm)).pipe(
      switchMap((canProceed) =>
        canProceed ? this.send({ insurances: this.insurancesForm.getModel() }, OnboardingStepEnum.Insurance) : EMPTY,
      ),
    );
  }

  /**
   * One Medicaid insurance among several is enough to pass over the card. With an empty list,
   * some() returns false and the card step follows.
   */
  protected override async onSuccess(): Promise<void> {
    const needsNoCard = this.insurancesForm.getModel().some((insurance) => this.isMedicaid(insurance));
    if (needsNoCard) await this.onboarding.navigateToStep(OnboardingStepEnum.ThankYou);
    else await this.onboarding.navigateToCard();
  }

  private isMedicaid({ insuranceName }: InsuranceInformation): boolean {
    return this.medicaidInsurances.has(toPlain(insuranceName));
  }
}

/**
 * Makes names comparable: ' Medicaid ' becomes 'medicaid'. A missing name is accepted without
 * throwing.
 */
const toPlain = (name: string | null | undefined) => (name ?? '').trim().toLowerCase();
