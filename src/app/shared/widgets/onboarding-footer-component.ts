import { booleanAttribute, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';

/** The foot of a page that is one step of several. */
@Component({
  selector: 'kpt-onboarding-footer',
  imports: [IonButton, IonFooter, IonSpinner, TranslatePipe],
  template: `
    <ion-footer>
      @if (!isBackHidden()) {
        <ion-button fill="outline" (click)="back.emit()">{{ 'app.BACK' | translate }}</ion-button>
      }
      <ion-button [disabled]="isNextDisabled()" (click)="next.emit()">
        {{ 'app.NEXT' | translate }}
        @if (isBusy()) {
          <ion-spinner name="crescent" aria-hidden="true" />
        }
      </ion-button>
      @if (isShowSkipThisStep()) {
        <ion-button expand="block" fill="clear" (click)="skip.emit()">
          {{ 'onboarding.SKIP_THIS_STEP' | translate }}
        </ion-button>
      }
    </ion-footer>
  `,
  styles: ':host { display: contents; }',
})
export class OnboardingFooterComponent {
  readonly isBackHidden = input(false, { transform: booleanAttribute });
  readonly isNextDisabled = input(false, { transform: booleanAttribute });
  /** Shows a spinner while the patient's answer is being saved. */
  readonly isBusy = input(false);
  readonly isShowSkipThisStep = input(false, { transform: booleanAttribute });
  readonly next = output();
  readonly back = output();
  readonly skip = output();
}
