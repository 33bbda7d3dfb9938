import { Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';

/** One message that needs the whole screen: what happened, and what to do now. Its buttons stand at the foot. */
@Component({
  selector: 'kpt-notice',
  host: { class: 'ion-page' },
  imports: [IonContent, IonFooter],
  template: `
    <ion-content>
      <div class="blank full">
        @if (picture(); as source) {
          <img [src]="source" width="210" [alt]="pictureText()" />
        }
        @if (header(); as header) {
          <p class="mark">
            @if (icon(); as source) {
              <img [src]="source" alt="" />
            }
            {{ header }}
          </p>
        }
        <h1>{{ heading() }}</h1>
        <ng-content />
      </div>
    </ion-content>
    <ion-footer class="ion-no-border"><ng-content select="ion-button" /></ion-footer>
  `,
})
export class NoticeComponent {
  readonly picture = input('');
  /** What the picture shows, where it says more than the words. */
  readonly pictureText = input('');
  /** A few words above the heading, with their icon. */
  readonly header = input('');
  readonly icon = input('/assets/icons/exclamation.svg');
  readonly heading = input.required<string>();
}
