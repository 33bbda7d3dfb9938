import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { TranslatePipe } from '@ngx-translate/core';
import { AuthService } from '../core/session/auth-service';

/** Stands in for every page that doesn't exist yet: its address, and the way out. */
@Component({
  selector: 'kpt-plain-page',
  imports: [IonButton, IonContent, IonFooter, TranslatePipe],
  template: `
    <ion-content>
      <h1>{{ address }}</h1>
    </ion-content>
    <ion-footer class="ion-no-border">
      <ion-button expand="block" fill="outline" (click)="auth.logOut()">{{ 'app.LOG_OUT' | translate }}</ion-button>
    </ion-footer>
  `,
})
export class PlainPage {
  protected readonly auth = inject(AuthService);
  protected readonly address = inject(Router).url.split('?')[0];
}
