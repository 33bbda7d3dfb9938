/*
 * Draws the title bar shared by pages that pass in a translation key: a fixed translated heading,
 * a colon, then the translated key in lower case.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, input } from '@angular/core';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'kpt-insurance-photo-header',
  imports: [IonHeader, IonTitle, IonToolbar, LowerCasePipe, TranslatePipe],
  template: `
    <ion-header class="ion-no-border">
      <ion-toolbar>
        <ion-title>
          <span>
            {{ 'insurancePhoto.INSURANCE_CARD_DETAILS' | translate }}:
            {{ photoAction() | translate | lowercase }}
          </span>
        </ion-title>
      </ion-toolbar>
    </ion-header>
  `,
  styles: ':host { display: contents; }',
})
export class InsurancePhotoHeaderComponent {
  /**
   * A translation key, not finished text. The template translates it before lowercasing, because a
   * key lowercased first would no longer match its entry.
   */
  readonly photoAction = input.required<string>();
}
