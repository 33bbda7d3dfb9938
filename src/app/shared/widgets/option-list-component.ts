import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { checkmarkOutline } from 'ionicons/icons';
import type { ListOption } from '../helpers/list-option';
import type { OptionChoice, OptionRequest } from './option-picker';
import { ModalHeaderComponent } from '../feedback/modal-header-component';

/** Without accents and capitals, so that "dang" finds "Đặng". */
const toPlain = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase().replaceAll('đ', 'd');

/** A list to choose from. One choice closes it, several are taken with the button at its foot. */
@Component({
  selector: 'kpt-option-list',
  host: { class: 'ion-page' },
  templateUrl: './option-list-component.html',
  imports: [
    ModalHeaderComponent,
    IonButton,
    IonCard,
    IonCheckbox,
    IonContent,
    IonFooter,
    IonIcon,
    IonItem,
    IonLabel,
    IonSearchbar,
    IonToolbar,
    TranslatePipe,
  ],
})
export class OptionListComponent {
  readonly request = input.required<OptionRequest>();

  protected readonly chosen = linkedSignal<readonly unknown[]>(() => this.request().selected);
  protected readonly search = signal('');
  protected readonly found = computed(() =>
    this.request().options.filter((option) => toPlain(option.text).includes(toPlain(this.search().trim()))),
  );
  private readonly overlay = inject(IonModalToken);

  constructor() {
    addIcons({ checkmarkOutline });
  }

  protected take({ value }: ListOption): void {
    this.chosen.set([value]);
    this.close('set');
  }

  protected toggle({ value }: ListOption): void {
    this.chosen.update((values) =>
      values.includes(value) ? values.filter((other) => other !== value) : [...values, value],
    );
  }

  protected close(role: string): void {
    const values = role === 'cancel' ? this.request().selected : this.chosen();
    void this.overlay.dismiss({ role, values } satisfies OptionChoice, role);
  }
}
