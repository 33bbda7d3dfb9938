import { inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { BehaviorSubject, defer, EMPTY, firstValueFrom, type Observable, Subject, switchMap, takeUntil } from 'rxjs';
import type { PatientBillingInfoDto } from '../../../api/portal/billing';
import { UpdatedLocationEnum } from '../../../api/portal/demographics-enums';
import type { PatientDemographics } from '../../../api/portal/patient-demographics';
import type { GeographyData, PracticeConfigurationDto } from '../../../api/portal/practice-configuration';
import { ContactPracticeError } from '../../../base/errors/errors';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { whenLeft } from '../../../core/routes/when-left';
import { PatientDetailsService } from '../../../core/session/patient-details-service';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { RecaptchaTokens } from '../../../core/session/recaptcha-tokens';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { type AccessLevel, Persona } from '../../../core/token/persona';
import { withAnswers } from '../../../shared/record/with-answers';
import { PortalCardPaymentService } from '../../billing/cards/portal-card-payment-service';
import { type NextUpStep, NextUpStepTable } from './next-up-step-table';
import { OnboardingStepFilterService, toTranslationPersona } from './onboarding-step-filter-service';
import { ContactInformationSectionEnum, type OnboardingStep, OnboardingStepEnum } from './onboarding-step-table';

interface Position {
  readonly step: number;
  /** 0 is the introduction of the step; the questions follow. */
  readonly question: number;
}

export class NoPatientFoundError extends Error {
  override readonly name = 'NoPatientFoundError';

  constructor() {
    super('No patient data Found.');
  }
}

/** Leads through the questions: holds the answers and the position. */
@Injectable()
export class OnboardingService {
  private readonly storage = inject(StorageHelper);
  private readonly navigation = inject(NavController);
  private readonly filter = inject(OnboardingStepFilterService);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly cards = inject(PortalCardPaymentService);
  private readonly patientDetails = inject(PatientDetailsService);
  private readonly recaptcha = inject(RecaptchaTokens);

  readonly baseRoute = appRoutePaths.onboarding;
  steps: readonly OnboardingStep[] = [];
  currentStep = 0;
  currentQuestion = 0;
  /** Where this patient was before the last move. */
  previousStep: Position | undefined;
  private isUnderWay = false;
  /** Answers that the patient left by "Back", by the question's address. Only in memory, until "Next" sends them. */
  private readonly drafts = new Map<string, PatientDemographics>();
  /** Whether something was answered in the open question. */
  isAnswering: () => boolean = () => false;

  private readonly patient$ = new BehaviorSubject<PatientDemographics | null>(null);
  private readonly geographyData$ = new BehaviorSubject<GeographyData>({});
  private readonly translationPersona$ = new BehaviorSubject<Persona>(Persona.Patient);
  readonly nextUpSteps$ = new BehaviorSubject<readonly NextUpStep[]>([]);
  private readonly step$ = new BehaviorSubject<OnboardingStepEnum>(OnboardingStepEnum.None);
  private readonly currentQuestion$ = new BehaviorSubject(0);
  private readonly currentQuestionDetails$ = new BehaviorSubject('');
  private readonly totalQuestion$ = new BehaviorSubject(0);
  private readonly disabled$ = new BehaviorSubject(true);
  private readonly skipThisStep$ = new BehaviorSubject(false);
  private readonly next$ = new Subject<void>();
  private readonly back$ = new Subject<void>();

  readonly patientChanged = this.patient$.asObservable();
  readonly geographyDataChanged = this.geographyData$.asObservable();
  readonly translationPersonaChanges = this.translationPersona$.asObservable();
  /** @uncalled */
  readonly stepChanges = this.step$.asObservable();
  readonly questionChanges = this.currentQuestion$.asObservable();
  /** @uncalled */
  readonly questionDetailsChanges = this.currentQuestionDetails$.asObservable();
  readonly totalQuestionChanges = this.totalQuestion$.asObservable();
  readonly disabledChanges = this.disabled$.asObservable();
  readonly skipThisStepChanges = this.skipThisStep$.asObservable();
  readonly onNextTapped = this.next$.asObservable();
  readonly onBackTapped = this.back$.asObservable();
  /** Emits once the patient has left the questions. After that a late answer must not lead the next patient on. */
  readonly left$ = whenLeft(inject(Router), appRoutePaths.onboarding);
  /** True while an answer is being sent: nothing else can be tapped. */
  readonly isSaving = signal(false);

  /** Emits only where patients can pay online. */
  readonly billingInfo$: Observable<PatientBillingInfoDto> = defer(() =>
    this.practiceConfig.practiceConfigCache$(),
  ).pipe(
    switchMap(({ showOnlineBillPay }) => (showOnlineBillPay ? this.cards.patientsGetPatientBillingInfo() : EMPTY)),
  );

  get patient(): PatientDemographics | null {
    return this.patient$.value;
  }

  get currentStepName(): OnboardingStepEnum | null {
    return this.steps[this.currentStep]?.name ?? null;
  }

  /** The address of the current question, the only one in onboarding that can be opened. */
  get address(): string {
    const step = this.steps[this.currentStep];
    const question = step?.questions[this.currentQuestion];
    return this.isUnderWay && step && question ? `${this.baseRoute}/${step.link}/${question.link}` : this.baseRoute;
  }

  /** Forgets the last patient. */
  init(): void {
    this.isUnderWay = false;
    this.drafts.clear();
    this.isAnswering = () => false;
    this.steps = [];
    this.currentStep = 0;
    this.currentQuestion = 0;
    this.previousStep = undefined;
    this.patient$.next(null);
    this.geographyData$.next({});
    this.translationPersona$.next(Persona.Patient);
    this.nextUpSteps$.next([]);
    this.step$.next(OnboardingStepEnum.None);
    this.currentQuestion$.next(0);
    this.currentQuestionDetails$.next('');
    this.totalQuestion$.next(0);
    this.disabled$.next(true);
    this.skipThisStep$.next(false);
  }

  loadPatient(): Promise<void> {
    this.geographyData$.next(this.storage.read(StorageHelper.geographyDataKey) ?? {});
    this.patient$.next(this.storage.read(StorageHelper.onboardingDataKey));
    return Promise.resolve();
  }

  loadTranslationPersona(): Promise<void> {
    const persona = this.storage.read(StorageHelper.personaKey) ?? Persona.Patient;
    const accessLevel = this.storage.read(StorageHelper.accessLevelKey);
    this.translationPersona$.next(this.getTranslationPersona(persona, accessLevel));
    return Promise.resolve();
  }

  getTranslationPersona(persona: Persona, accessLevel: AccessLevel | null): Persona {
    return toTranslationPersona(persona, accessLevel);
  }

  async setupOnboardingSteps(persona: Persona, accessLevel: AccessLevel): Promise<void> {
    if (!this.patient) throw new NoPatientFoundError();
    this.steps = await this.filter.getActiveOnboardingSteps(persona, accessLevel);
    if (this.steps.length === 0) throw new ContactPracticeError();
    this.nextUpSteps$.next(
      this.steps.flatMap((step) =>
        NextUpStepTable.filter(({ name }) => name === step.name).map((row) => ({
          ...row,
          questionNumber: this.filter.countStepQuestions(step),
        })),
      ),
    );
    this.notifyChanges();
  }

  /** Opens the introduction of the step that was reached last, or of the next one if that is left out by now. */
  async startAtSavedStep(): Promise<void> {
    const saved = this.storage.read(StorageHelper.onboardingStepKey) ?? 0;
    this.isUnderWay = true;
    this.currentStep = Math.max(
      0,
      this.steps.findIndex(({ order }) => order > saved),
    );
    this.currentQuestion = 0;
    await this.questionChanged();
  }

  next(): void {
    this.next$.next();
  }

  back(): void {
    this.back$.next();
    this.patient$.next(this.patient);
  }

  updateDisabled(isDisabled: boolean): void {
    this.disabled$.next(isDisabled);
  }

  updateSkipThisStep(step: OnboardingStepEnum): void {
    this.practiceConfig.practiceConfigCache$().subscribe((practice) => {
      this.skipThisStep$.next(!this.getRequireField(step, practice));
    });
  }

  getRequireField(step: OnboardingStepEnum, practice: PracticeConfigurationDto): boolean {
    if (step === OnboardingStepEnum.Insurance) return practice.requireInsuranceInformation ?? false;
    if (step === OnboardingStepEnum.CreditCardInfo) return practice.requireCreditCardInformation ?? false;
    return false;
  }

  /** Whether there is an answer that the practice doesn't have yet. */
  hasAnswer(): boolean {
    return this.drafts.size > 0 || this.isAnswering();
  }

  /** Keeps the open question's answer for the patient's return to it. */
  keepDraft(answer: PatientDemographics): void {
    this.drafts.set(this.address, answer);
  }

  /** The record with the answer that was kept for a question. */
  withDraft(patient: PatientDemographics, address: string): PatientDemographics {
    const draft = this.drafts.get(address);
    return draft ? withAnswers(patient, draft) : patient;
  }

  /** Puts answers into the record, and keeps it on the device. */
  update(answers: PatientDemographics): void {
    this.drafts.delete(this.address);
    this.keepRecord(withAnswers(this.patient, answers));
  }

  /** Removes an answer that couldn't be saved from the record. The question still shows it when the patient returns. */
  takeBack(answer: PatientDemographics, before: PatientDemographics): void {
    this.keepDraft(answer);
    this.keepRecord(before);
  }

  /** Resolves when the page is open. */
  async navigate(direction: 'next' | 'back' = 'next', isStepSkipped = false): Promise<void> {
    await this.move(() => {
      if (direction === 'back') {
        this.currentQuestion = Math.max(0, this.currentQuestion - 1);
      } else if (
        !isStepSkipped &&
        this.currentQuestion < this.filter.countStepQuestions(this.steps[this.currentStep])
      ) {
        this.currentQuestion += 1;
      } else {
        this.enterStep(this.currentStep + 1);
      }
    });
  }

  /** Goes on to the card on file, or past it if the patient has one. */
  async navigateToCard(): Promise<void> {
    const cards$ = this.cards.paymentCardsGetPaymentCards().pipe(takeUntil(this.left$));
    const cards = await firstValueFrom(cards$, { defaultValue: null });
    if (cards?.length) await this.navigateToStep(OnboardingStepEnum.ThankYou);
    else if (cards) await this.navigate();
  }

  async navigateToStep(name: OnboardingStepEnum): Promise<void> {
    await this.move(() => {
      this.enterStep(this.steps.findIndex((step) => step.name === name));
    });
  }

  async backToPreviousStep(): Promise<void> {
    if (!this.previousStep) return;
    this.enterStep(this.previousStep.step, this.previousStep.question);
    await this.questionChanged();
  }

  async questionChanged(): Promise<void> {
    await this.navigation.navigateRoot(this.address);
    this.notifyChanges();
  }

  notifyChanges(): void {
    const step = this.steps[this.currentStep];
    this.step$.next(step?.name ?? OnboardingStepEnum.None);
    this.currentQuestion$.next(this.currentQuestion);
    this.currentQuestionDetails$.next(step?.questions[this.currentQuestion]?.details ?? '');
    this.totalQuestion$.next(this.filter.countStepQuestions(step));
  }

  /** Sends the part of the record that belongs to a step. Payment cards aren't in the record. */
  submitPartialPatientDemographics(
    step: Exclude<OnboardingStepEnum, '' | 'CREDIT_CARD_INFO'>,
    section?: ContactInformationSectionEnum,
  ): Observable<null> {
    const { Onboarding } = UpdatedLocationEnum;
    const { personalDetails = {}, emails = [], insurances = [] } = this.patient ?? {};
    switch (step) {
      case OnboardingStepEnum.PersonalDetails:
        return this.patientDetails.updatePersonalDetails(personalDetails, Onboarding);
      case OnboardingStepEnum.EmailAddresses:
        return this.patientDetails.updateEmailAddresses(emails, Onboarding);
      case OnboardingStepEnum.ContactInformation:
        return this.submitContactInformation(section);
      case OnboardingStepEnum.Insurance:
        return this.patientDetails.updateInsurances({ insurances }, Onboarding);
      case OnboardingStepEnum.ThankYou:
        return this.getRecaptchaToken().pipe(switchMap((token) => this.patientDetails.updateOnboardingComplete(token)));
    }
  }

  getRecaptchaToken(): Observable<string> {
    return defer(() => this.recaptcha.execute('CompleteOnboarding'));
  }

  private submitContactInformation(section: ContactInformationSectionEnum | undefined): Observable<null> {
    const { Onboarding } = UpdatedLocationEnum;
    const { addresses = [], telecoms = [], emergencyContact = {}, preferences = {} } = this.patient ?? {};
    switch (section) {
      case ContactInformationSectionEnum.Addresses:
        return this.patientDetails.updateAddresses(addresses, Onboarding);
      case ContactInformationSectionEnum.EmergencyContacts:
        return this.patientDetails.updateEmergencyContacts(emergencyContact, Onboarding);
      case ContactInformationSectionEnum.PhoneNumer:
        return this.patientDetails.updatePhoneNumers(telecoms, Onboarding);
      case ContactInformationSectionEnum.PreferedMethod:
        return this.patientDetails.updatePreferences(preferences, Onboarding);
      case undefined:
        return EMPTY;
    }
  }

  private keepRecord(patient: PatientDemographics): void {
    this.patient$.next(patient);
    this.storage.write(StorageHelper.onboardingDataKey, patient);
  }

  /** If the new page can't be loaded, the position goes back to the open question, or the next tap would skip one. */
  private async move(changePosition: () => void): Promise<void> {
    const { isAnswering } = this;
    const previous = { step: this.currentStep, question: this.currentQuestion };
    this.previousStep = previous;
    this.isAnswering = () => false;
    changePosition();
    try {
      await this.questionChanged();
    } catch (failure) {
      this.enterStep(previous.step, previous.question);
      this.isAnswering = isAnswering;
      throw failure;
    }
  }

  /** Keeps the step's place among all steps, from 0: `steps` may be shorter when the patient comes back. */
  private enterStep(step: number, question = 0): void {
    this.currentStep = step;
    this.currentQuestion = question;
    const { order = 1 } = this.steps[step] ?? {};
    this.storage.write(StorageHelper.onboardingStepKey, order - 1);
  }
}
