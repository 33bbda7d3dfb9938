/*
 * Builds the list of onboarding steps for one person. It copies the step table, marks the pages
 * that the settings, a flag, the birth date or earlier answers make needless, removes them, and
 * then drops the steps that are empty or not meant for this persona. The order matters: everything
 * is marked before anything is removed, and steps are judged last. OnboardingService walks through
 * the result by index and uses the same question count to know when a step ends. The skipped
 * answers are also published for others to read.
 */
import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, firstValueFrom } from 'rxjs';
import type { SkippedOnboardingQuestions } from '../../../api/portal/onboarding-questions';
import { PortalOnboardingQuestionsApi } from '../../../api/portal/portal-onboarding-questions-api';
import type { PracticeConfigurationDto } from '../../../api/portal/practice-configuration';
import { PatientPortalFeatureFlagService } from '../../../core/session/patient-portal-feature-flag-service';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { UserContextService } from '../../../core/session/user-context-service';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { AccessLevel, Persona } from '../../../core/token/persona';
import {
  onboardingLinks,
  OnboardingQuestionTypeEnum,
  type OnboardingStep,
  OnboardingStepEnum,
  OnboardingStepTable,
} from './onboarding-step-table';

type PageName = keyof typeof onboardingLinks;

const { PersonalDetails, ContactInformation, Insurance, CreditCardInfo, ThankYou } = OnboardingStepEnum;
/** The beginning of a birth date that the practice doesn't know; a time may follow. */
const unknownBirthDate = '0001-01-01';
/** The only steps for a guarantor, or a guardian with limited access. */
const stepsForEverybody: readonly OnboardingStepEnum[] = [Insurance, CreditCardInfo, ThankYou];

/** Chooses the questions by the practice's settings, the record and for whom the person acts. */
@Injectable({ providedIn: 'root' })
export class OnboardingStepFilterService {
  private readonly storage = inject(StorageHelper);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly flags = inject(PatientPortalFeatureFlagService);
  private readonly questions = inject(PortalOnboardingQuestionsApi);
  private readonly userContext = inject(UserContextService);

  /** What the patient has answered elsewhere; null until the practice was asked. */
  readonly skippedSections$ = new BehaviorSubject<SkippedOnboardingQuestions | null>(null);

  /** Empty when the record or the practice's settings are missing. */
  async getActiveOnboardingSteps(persona: Persona, accessLevel: AccessLevel): Promise<OnboardingStep[]> {
    const patient = this.storage.read(StorageHelper.onboardingDataKey);
    const practice = (await firstValueFrom(
      this.practiceConfig.practiceConfigCache$(true),
    )) as PracticeConfigurationDto | null;
    const hasNoPreferredMethod = await firstValueFrom(this.flags.isConfidentialCommsPrefRemovalEnabled());
    // OnboardingService turns the empty list into a ContactPracticeError.
    if (!practice || !patient) return [];

    // A deep copy, because marking and removing change the steps and their questions. On the
    // shared table, one person's skipped pages would be missing for the next.
    const steps = structuredClone(OnboardingStepTable) as OnboardingStep[];
    const mark = (name: OnboardingStepEnum, page: PageName) => {
      this.markQuestionSkipped(find(steps, name), page);
    };
    // One explicit false is enough to drop the card step; a setting that is undefined leaves it
    // in. The introduction is marked along with the card page.
    if ([practice.hasAutoCC, practice.showOnlineBillPay, practice.hasBilling].includes(false))
      for (const page of ['NextUp', 'CardDetails'] as const) mark(CreditCardInfo, page);
    if (hasNoPreferredMethod) mark(ContactInformation, 'PreferredMethod');
    // Asks for the birthday only if the date begins with the placeholder. '1990-04-12' marks the
    // page as skipped, and so does a record without a birth date.
    if (!patient.personalDetails?.birthDate?.startsWith(unknownBirthDate)) mark(PersonalDetails, 'Birthday');

    this.skippedSections$.next(null); // drops the answers of the last patient
    // When this is off or undefined, no request is made and the skipped sections stay null.
    if (practice.skipPreviouslyCompletedFields) {
      const skipped = (await firstValueFrom(
        this.userContext.forPatient((uid) => this.questions.v1PatientsPatientUidOnboardingQuestionsSkippedGet(uid)),
      )) as SkippedOnboardingQuestions | null;
      this.skippedSections$.next(skipped);
      // A null answer counts as nothing answered, so no page is marked.
      for (const [name, page] of answeredPages(skipped ?? {}, practice)) mark(name, page);
    }
    // Has to follow all the marking. Removing the pages leaves no gaps, so OnboardingService can
    // reach the next question by adding 1 to the index.
    for (const step of steps) step.questions = step.questions.filter(({ skipped }) => !skipped);
    return steps.filter((step) => !this.isStepHiddenForPersona(step, persona, accessLevel));
  }

  /**
   * Introductions don't count, and a missing step gives 0. With one introduction in front, the
   * count equals the index of the last question: insurance has its details at index 1 and counts
   * 1, so "Next" there enters the next step.
   */
  countStepQuestions(step: OnboardingStep | undefined): number {
    const asked = step?.questions.filter(
      ({ type, skipped }) => type === OnboardingQuestionTypeEnum.Question && !skipped,
    );
    return asked?.length ?? 0;
  }

  isStepHiddenForPersona(step: OnboardingStep, persona: Persona, accessLevel: AccessLevel): boolean {
    // A guarantor is limited whatever the access level. The translation persona covers both a
    // guardian with limited access and one who is already stored as limited.
    const isLimited =
      persona === Persona.Guarantor || toTranslationPersona(persona, accessLevel) === Persona.GuardianLimited;
    if (isLimited && !stepsForEverybody.includes(step.name)) return true;
    // The thank-you step has no questions to count and would vanish without this exception. Any
    // other step goes once its last question is skipped, even if its introduction is left.
    return step.name !== ThankYou && this.countStepQuestions(step) === 0;
  }

  /**
   * Finds the page by its link, and does nothing if the step or the page is missing. It never
   * takes a mark back, so a page can be marked twice, as the preferred method is when both the
   * flag and an earlier answer skip it.
   */
  markQuestionSkipped(step: OnboardingStep | undefined, page: PageName): void {
    for (const question of step?.questions ?? []) if (question.link === onboardingLinks[page]) question.skipped = true;
  }
}

/** Whose texts are shown: a guardian with limited access has texts of their own. */
export function toTranslationPersona(persona: Persona, accessLevel: AccessLevel | null): Persona {
  // A null access level doesn't limit a guardian. Every other persona passes through unchanged,
  // including one that is limited already.
  const isLimited = persona === Persona.Guardian && accessLevel === AccessLevel.LimitedAccess;
  return isLimited ? Persona.GuardianLimited : persona;
}

function find(steps: readonly OnboardingStep[], name: OnboardingStepEnum): OnboardingStep | undefined {
  return steps.find((step) => step.name === name);
}

/** The pages of which the patient has answered all questions elsewhere. */
function answeredPages(
  { personalDetails, emergencyContact, ...sections }: SkippedOnboardingQuestions,
  { includePronounsAndGenderIdentity }: PracticeConfigurationDto,
): [OnboardingStepEnum, PageName][] {
  // A missing section or list means not answered, so the question is asked.
  const has = (name: NonNullable<NonNullable<typeof personalDetails>['skippedQuestions']>[number]): boolean =>
    personalDetails?.skippedQuestions?.includes(name) ?? false;
  // Pages with two questions need both answers: races without ethnicity keeps the page. For the
  // identity page, sex alone is enough unless the practice includes pronouns and gender identity.
  // Email addresses have no row, so earlier answers never remove that step.
  const pages: [OnboardingStepEnum, PageName, boolean | undefined][] = [
    [PersonalDetails, 'SSN', has('SSN')],
    [PersonalDetails, 'GenderIdentity', has('Sex') && (has('GenderIdentity') || !includePronounsAndGenderIdentity)],
    [PersonalDetails, 'MaritalStatus', has('MaritalStatus')],
    [PersonalDetails, 'Ethnicity', has('Races') && has('Ethnicity')],
    [PersonalDetails, 'PreferredLanguage', has('PreferredLanguage')],
    [PersonalDetails, 'EducationLevel', has('EducationLevel')],
    [ContactInformation, 'Address', sections.addresses?.isSkipped],
    [ContactInformation, 'PhoneNumber', sections.telecoms?.isSkipped],
    [ContactInformation, 'PreferredMethod', sections.preferences?.isSkipped],
    [ContactInformation, 'EmergencyContact', emergencyContact?.skippedQuestions?.includes('EmergencyContact')],
    [Insurance, 'Details', sections.insurances?.isSkipped],
    [CreditCardInfo, 'CardDetails', sections.paymentCards?.isSkipped],
  ];
  // Sections that the answer leaves out are undefined here and fall away just like false.
  return pages.filter(([, , isAnswered]) => isAnswered).map(([name, page]) => [name, page]);
}
