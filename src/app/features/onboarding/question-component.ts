import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { alertCircleOutline, informationCircleOutline } from 'ionicons/icons';
import { Overlays } from '../../base/feedback/overlays';
import { exclusive } from '../../base/helpers/exclusive';
import { AuthService } from '../../core/session/auth-service';

/** Why a question is asked. */
export interface Relevance {
  readonly title: string;
  readonly description: string;
}

/** Something in the record that keeps every answer from being saved; both are keys of the dictionary. */
export interface WrongDetail {
  readonly name: string;
  readonly problem: string;
}

/** The layout of a question. Its form stands between the tags. */
@Component({
  selector: 'kpt-question',
  templateUrl: './question-component.html',
  styles: ':host { display: contents; }',
  imports: [IonButton, IonContent, IonIcon, TranslatePipe],
})
export class QuestionComponent {
  readonly heading = input.required<string>();
  readonly hint = input('');
  readonly relevance = input<Relevance | undefined>();
  /** Wrong details that the patient can't change on this page. */
  readonly wrongDetails = input<readonly WrongDetail[]>([]);

  protected readonly auth = inject(AuthService);
  private readonly overlays = inject(Overlays);
  private readonly dictionary = inject(TranslateService);
  protected readonly icons = { alertCircleOutline, informationCircleOutline };

  protected readonly showTooltip = exclusive((relevance: Relevance) =>
    this.overlays.openModal(
      () => import('../../shared/widgets/relevance-modal-component').then((file) => file.RelevanceModalComponent),
      { topTitle: this.dictionary.instant('onboarding.WHY_IS_THIS_RELEVANT') as string, ...relevance },
      { cssClass: 'relevant-modal' },
    ),
  );
}
