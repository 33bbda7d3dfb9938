/*
 * Lists the people in the visit, read from the store and split into two groups with a line between
 * them. The groups are computed anew when the participants change, so rows and mute icons follow
 * the store. The view changes nothing itself and only tells its parent when the back button is
 * pressed.
 */
import { Component, computed, inject, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowBackOutline, micOffOutline } from 'ionicons/icons';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';

@Component({
  selector: 'kpt-content-participants',
  imports: [IonButton, IonButtons, IonHeader, IonIcon, IonItem, IonLabel, IonToolbar, TranslatePipe],
  template: `
    <ion-header class="ion-no-border">
      <ion-toolbar>
        <ion-buttons slot="start">
          <ion-button color="light" [attr.aria-label]="'app.BACK' | translate" (click)="back.emit()">
            <ion-icon aria-hidden="true" slot="icon-only" [icon]="backIcon" />
          </ion-button>
        </ion-buttons>
        <h2>{{ 'telehealth.PARTICIPANTS' | translate }}</h2>
      </ion-toolbar>
    </ion-header>
    @for (group of groups(); track $index) {
      @if (!$first) {
        <hr />
      }
      @for (person of group; track person.attendeeId) {
        <ion-item lines="none">
          <ion-label class="cut">
            {{ person.isLocal ? ('telehealth.YOU' | translate: { someone: person.name }) : person.name }}
          </ion-label>
          @if (person.isMuted) {
            <ion-icon
              slot="end"
              color="danger"
              role="img"
              [icon]="muted"
              [attr.aria-label]="'telehealth.MUTED' | translate"
            />
          }
        </ion-item>
      }
    }
  `,
})
export class ContentParticipantsComponent {
  /**
   * Carries no value: closing the list is left to the parent.
   */
  readonly back = output();

  private readonly participants = inject(TelehealthStore).selectSignal(TelehealthSelectors.participants);
  /** The patient alone, then all others, providers first. */
  protected readonly groups = computed(() => {
    // For a guest A, the local patient P and a provider D, in this order, the result is [[P], [D,
    // A]]. Within providers and others the order of the store is kept. There are two groups even
    // when one is empty, so the template draws its line regardless.
    const { data } = this.participants();
    const providers = data.filter(({ type }) => type === 'Provider');
    // `includes` compares object identity, which works because both lists hold the very objects of
    // `data`; copying them in between would list providers twice.
    const others = data.filter((one) => !one.isLocal && !providers.includes(one));
    return [data.filter(({ isLocal }) => isLocal), [...providers, ...others]];
  });
  protected readonly backIcon = arrowBackOutline;
  protected readonly muted = micOffOutline;
}
