import { Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';

/** A message that fills the screen. */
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
  /** Describes the picture to screen readers. */
  readonly pictureText = input('');
  /** A short text with an icon above the heading. */
  readonly header = input('');
  readonly icon = input('/assets/icons/exclamation.svg');
  readonly heading = input.required<string>();
}
