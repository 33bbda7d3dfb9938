import { Component, input } from '@angular/core';
import type { FormControl } from '@angular/forms';
import type { ListOption } from '../../base/helpers/list-option';
import { FieldComponent } from '../../shared/widgets/field-component';
import { SelectComponent } from '../../shared/widgets/select-component';
import { QuestionComponent, type Relevance, type WrongDetail } from './question-component';

export interface ChoiceQuestion {
  readonly heading: string;
  /** The field's label: a key of the dictionary. */
  readonly label: string;
  readonly options: readonly ListOption[];
  readonly control: FormControl;
  readonly relevance?: Relevance;
}

/** A question that is answered with one choice from a list, or with none. */
@Component({
  selector: 'kpt-choice-question',
  imports: [FieldComponent, QuestionComponent, SelectComponent],
  template: `
    @let choice = question();
    <kpt-question [heading]="choice.heading" [relevance]="choice.relevance" [wrongDetails]="wrongDetails()">
      <kpt-field class="named-above" [label]="choice.label">
        <kpt-select placeholder="app.SELECT_ONE" [control]="choice.control" [dataSource]="choice.options" />
      </kpt-field>
    </kpt-question>
  `,
  styles: ':host { display: contents; }',
})
export class ChoiceQuestionComponent {
  readonly question = input.required<ChoiceQuestion>();
  readonly wrongDetails = input<readonly WrongDetail[]>([]);
}
