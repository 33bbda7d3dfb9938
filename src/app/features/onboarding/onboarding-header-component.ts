/*
 * Turns two numbers into a text and a progress bar. The text also labels the bar for screen
 * readers, and the bar takes a fraction: question 2 of 8 fills it to 0.25. In low windows the
 * header is hidden by style alone, so the component stays in place.
 */
import { Component, computed, input } from '@angular/core';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';

/** Shows the number of the question, and how many the step has. */
@Component({
  selector: 'kpt-onboarding-header',
  imports: [IonHeader, IonProgressBar, IonTitle, IonToolbar, TranslatePipe],
  template: `
    @let text = 'onboarding.QUESTION_OF' | translate: count();
    <ion-header class="ion-no-border">
      <ion-toolbar>
        <ion-title>{{ text }}</ion-title>
      </ion-toolbar>
      <ion-progress-bar [value]="currentQuestion() / totalQuestions()" [attr.aria-label]="text" />
    </ion-header>
  `,
  styles: `
    :host {
      display: contents;
    }
    /* Leaves a low window to the question, as with the keyboard open. */
    @media (max-height: 420px) {
      ion-header {
        display: none;
      }
    }
  `,
})
export class OnboardingHeaderComponent {
  readonly currentQuestion = input.required<number>();
  readonly totalQuestions = input.required<number>();
  /**
   * The parameters for the translated text, which refers to them by the names number and total.
   */
  protected readonly count = computed(() => ({ number: this.currentQuestion(), total: this.totalQuestions() }));
}
