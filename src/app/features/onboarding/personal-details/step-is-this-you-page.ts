/*
 * Lets the patient complete the name with a middle initial, suffix and preferred name, and asks
 * for pronouns if the practice wants them. The practice's setting feeds hasPronouns, and that
 * decides what asked returns.
 */
import { Component, computed } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe } from '@ngx-translate/core';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { PronounOptions } from '../../../shared/record/record-options';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { SelectableTextEditorComponent } from '../../../shared/widgets/selectable-text-editor-component';
import { QuestionComponent } from '../question-component';
import { type DetailName, PersonalDetailsStepBasePage } from './personal-details-step-base-page';

/** Shows the patient's name, and asks for details such as the preferred name. */
@Component({
  selector: 'kpt-step-is-this-you',
  templateUrl: './step-is-this-you-page.html',
  imports: [
    FieldComponent,
    FormValidatorDirective,
    IonInput,
    QuestionComponent,
    ReactiveFormsModule,
    SelectableTextEditorComponent,
    TranslatePipe,
  ],
})
export class StepIsThisYouPage extends PersonalDetailsStepBasePage {
  protected readonly pronouns = PronounOptions;
  /**
   * Settings that are absent count as "no", because only an explicit true passes.
   */
  protected readonly hasPronouns = computed(() => this.practice()?.includePronounsAndGenderIdentity === true);
  /**
   * A function, not a fixed list, so that wrongDetails follows the setting. While pronouns are
   * off, an invalid value in them is reported there as a wrong detail.
   */
  protected readonly asked = (): readonly DetailName[] => [
    'middleInitial',
    'suffix',
    'preferredName',
    ...(this.hasPronouns() ? (['pronouns'] as const) : []),
  ];
}
