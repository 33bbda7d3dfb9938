/*
 * Decides from the practice's settings and the skipped questions whether to ask for race,
 * ethnicity or both. That decision, asked, drives the fields in the template, the heading, and
 * through the parent class the wrong details and the draft. The constructor also requests the
 * practice's settings, so the decision can still change while the page is open.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { EthnicityTypeEnum, RaceTypeEnum } from '../../../api/portal/demographics-enums';
import { AppLogger } from '../../../core/logging/app-logger';
import { PracticeConfigService } from '../../../core/session/practice-config-service';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { enumOptions } from '../../../shared/record/record-options';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { SelectComponent } from '../../../shared/widgets/select-component';
import { OnboardingStepFilterService } from '../engine/onboarding-step-filter-service';
import { QuestionComponent } from '../question-component';
import { type DetailName, PersonalDetailsStepBasePage } from './personal-details-step-base-page';

/** Asks for race and ethnicity, or only for the one that the patient hasn't told elsewhere. */
@Component({
  selector: 'kpt-step-ethnicity',
  imports: [
    FieldComponent,
    FormValidatorDirective,
    QuestionComponent,
    ReactiveFormsModule,
    SelectComponent,
    TranslatePipe,
  ],
  template: `
    <kpt-question
      [heading]="translate('race-ethnicity', title())"
      [relevance]="relevance()"
      [wrongDetails]="wrongDetails()"
    >
      <form kptFormValidator [formGroup]="formGroup">
        @if (asked().includes('races')) {
          <kpt-field label="onboarding.personal-details.RACE">
            <kpt-select
              selectMultiple
              placeholder="app.SELECT_ALL_THAT_APPLY"
              [control]="inforForm.controls.races"
              [dataSource]="races()"
            />
            <p class="muted">{{ 'onboarding.personal-details.PICK_MORE_THAN_ONE' | translate }}</p>
          </kpt-field>
        }
        @if (asked().includes('ethnicity')) {
          <kpt-field label="onboarding.personal-details.ETHNICITY">
            <kpt-select
              placeholder="app.SELECT_ONE"
              [control]="inforForm.controls.ethnicity"
              [dataSource]="ethnicities()"
            />
          </kpt-field>
        }
      </form>
    </kpt-question>
  `,
})
export class StepEthnicityPage extends PersonalDetailsStepBasePage {
  protected readonly races = enumOptions(RaceTypeEnum, 'RaceTypeEnum');
  protected readonly ethnicities = enumOptions(EthnicityTypeEnum, 'EthnicityTypeEnum');
  /**
   * With requireSync the stream must emit on subscription, or creating the page throws.
   */
  private readonly skipped = toSignal(inject(OnboardingStepFilterService).skippedSections$, { requireSync: true });
  /**
   * Never empty, so the page has at least one field. A detail that is left out here but invalid
   * shows up in wrongDetails instead.
   */
  protected readonly asked = computed<readonly DetailName[]>(() => {
    // Skipped questions count only if the practice has switched skipping on; otherwise this is
    // falsy and both details are asked.
    const answered =
      this.practice()?.skipPreviouslyCompletedFields && this.skipped()?.personalDetails?.skippedQuestions;
    // Ethnicity is looked up first: ['Ethnicity'] gives races, ['Races'] gives ethnicity, and a
    // list with both still gives races.
    if (answered && answered.includes('Ethnicity')) return ['races'];
    return answered && answered.includes('Races') ? ['ethnicity'] : ['races', 'ethnicity'];
  });
  /**
   * Follows asked, so the heading names just the fields on the page: two details give the joint
   * text, one gives its own.
   */
  protected readonly title = computed(() => {
    if (this.asked().length > 1) return 'DEFINE_YOUR_RACE_AND_ETHNICITY';
    return this.asked().includes('races') ? 'DEFINE_YOUR_RACE' : 'DEFINE_YOUR_ETHNICITY';
  });
  protected readonly relevance = computed(() => ({
    title: this.translate('race-ethnicity', 'ACKNOWLEDGE_ORIGINS'),
    description: this.translate('race-ethnicity', 'RELAVENT_FOR_US'),
  }));

  constructor() {
    super();
    const logger = inject(AppLogger);
    // The emitted value isn't used here, since asked reads the settings from practice.
    inject(PracticeConfigService)
      .practiceConfigCache$(true)
      .subscribe({
        // Without this handler RxJS would report the failure as an unhandled error. The page stays
        // usable with the value that practice holds.
        error: (failure: unknown) => {
          logger.error('No fresh settings of the practice: the last ones decide', failure);
        },
      });
  }
}
