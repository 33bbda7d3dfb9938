import { Component, computed, ElementRef, inject, input, linkedSignal, signal, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonCard } from '@ionic/angular/ion-card';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowBackOutline, checkmarkOutline, createOutline } from 'ionicons/icons';
import { LoadFailedComponent } from '../../base/feedback/load-failed-component';
import { ModalHeaderComponent } from '../../base/feedback/modal-header-component';
import type { ListOption } from '../../base/helpers/list-option';
import { toPlain } from '../../base/helpers/string-helpers';
import type { OptionChoice, OptionRequest } from './option-picker';

/** How many rows are drawn at once: a thousand insurance companies would take a phone seconds. */
const rowsAtOnce = 100;

/** One choice closes it; for several there is a button at its foot. */
@Component({
  selector: 'kpt-option-list',
  host: { class: 'ion-page' },
  templateUrl: './option-list-component.html',
  imports: [
    IonButton,
    IonButtons,
    IonCard,
    IonCheckbox,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonItem,
    IonLabel,
    IonSearchbar,
    IonSkeletonText,
    IonToolbar,
    LoadFailedComponent,
    ModalHeaderComponent,
    TranslatePipe,
  ],
})
export class OptionListComponent {
  readonly request = input.required<OptionRequest>();

  protected readonly chosen = linkedSignal<readonly unknown[]>(() => this.request().selected);
  protected readonly search = signal('');
  protected readonly typed = computed(() => this.search().trim());
  private readonly options = computed(() =>
    (this.request().later?.value() ?? this.request().options).map((option) => ({
      option,
      words: toPlain(`${option.text}\n${option.detail ?? ''}`),
    })),
  );
  protected readonly found = computed(() => {
    const wanted = toPlain(this.typed());
    return this.options().flatMap(({ option, words }) => (words.includes(wanted) ? option : []));
  });
  protected readonly rowsAtOnce = rowsAtOnce;
  protected readonly rows = linkedSignal({ source: this.found, computation: () => rowsAtOnce });
  private readonly typedText = viewChild<unknown, ElementRef<HTMLIonSearchbarElement>>('typedText', {
    read: ElementRef,
  });
  private readonly overlay = inject(IonModalToken);
  protected readonly icons = { arrowBackOutline, checkmarkOutline, createOutline };

  constructor() {
    this.overlay.addEventListener('ionModalDidPresent', () => void this.typedText()?.nativeElement.setFocus());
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

  /**
   * Takes the typed text, unless the keyboard uses Enter itself, to accept a proposed word: its code is 229 then.
   * `isComposing` is also true for "Done" on Android. Without text, hides the keyboard.
   */
  protected takeTyped(enter: Event): void {
    // eslint-disable-next-line @typescript-eslint/no-deprecated -- nothing newer tells the two apart
    if ((enter as KeyboardEvent).keyCode === 229) return;
    if (this.typed()) this.close('typed');
    else (enter.target as HTMLElement).blur();
  }

  protected close(role: string): void {
    const valuesOf: Record<string, readonly unknown[]> = { cancel: this.request().selected, typed: [this.typed()] };
    const values = valuesOf[role] ?? this.chosen();
    void this.overlay.dismiss({ role, values } satisfies OptionChoice, role);
  }
}
