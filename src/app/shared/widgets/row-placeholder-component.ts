import { Component } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';

/** Stands in place of a row that is still loading. */
@Component({
  selector: 'kpt-row-placeholder',
  imports: [IonItem, IonLabel, IonSkeletonText],
  template: `
    <ion-item lines="none">
      <ion-label>
        <ion-skeleton-text animated style="width: 60%" />
        <ion-skeleton-text animated style="width: 40%" />
      </ion-label>
    </ion-item>
  `,
})
export class RowPlaceholderComponent {}
