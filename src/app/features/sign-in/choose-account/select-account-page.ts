import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonText } from '@ionic/angular/ion-text';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowBackOutline } from 'ionicons/icons';
import { DefaultLayoutComponent } from '../../../shared/sign-in-frame/default-layout-component';
import { bringDataControls } from '../bring-data-controls';
import { whenTurnedAway } from '../when-turned-away';
import { SelectAccountService } from './select-account-service';

/** Asks whose record to open, where an e-mail address leads to several. */
@Component({
  selector: 'kpt-select-account',
  templateUrl: './select-account-page.html',
  imports: [DefaultLayoutComponent, IonButton, IonCard, IonIcon, IonItem, IonLabel, IonText, TranslatePipe],
})
export class SelectAccountPage {
  protected readonly service = inject(SelectAccountService);
  protected readonly icons = { arrowBackOutline };

  constructor() {
    bringDataControls();
    whenTurnedAway(this.service.isLoading, () => {
      this.service.isLoading.set(false);
    });
  }

  mayBeLeftFor(url: string): Promise<boolean> {
    return this.service.mayBeLeftFor(url);
  }

  ionViewWillEnter(): void {
    void this.service.loadAccounts();
  }

  ionViewDidLeave(): void {
    this.service.accounts.set([]); // other people's names
  }
}
