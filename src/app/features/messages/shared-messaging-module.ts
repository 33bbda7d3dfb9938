import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe } from '@ngx-translate/core';

/** What the templates of all screens with messages use. */
export const SharedMessagingModule = [IonButton, IonCard, IonIcon, IonItem, IonLabel, TranslatePipe] as const;
