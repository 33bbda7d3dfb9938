import { Component, NgModule } from '@angular/core';
import { RouterModule } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';

@Component({
  selector: 'kpt-guest',
  imports: [IonContent],
  template: `<ion-content><h1>Guest access</h1></ion-content>`,
})
export class GuestPage {}

@NgModule({ imports: [RouterModule.forChild([{ path: '**', component: GuestPage }])] })
export class TelehealthGuestModule {}
