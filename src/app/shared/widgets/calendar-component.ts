import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { ModalHeaderComponent } from '../../base/feedback/modal-header-component';
import { formatApiDate } from '../../base/helpers/date-formats';
import { type DateValue, readDate } from '../../base/helpers/date-helpers';

/** The calendar or the wheels behind a date field. */
@Component({
  selector: 'kpt-calendar',
  host: { class: 'ion-page' },
  imports: [IonButton, IonCard, IonContent, IonDatetime, IonFooter, ModalHeaderComponent, TranslatePipe],
  template: `
    <kpt-modal-header [heading]="heading()" (closed)="overlay.dismiss()" />
    <ion-content>
      <ion-card>
        <ion-datetime
          mode="md"
          size="cover"
          [locale]="locale"
          [presentation]="presentation()"
          [preferWheel]="preferWheel()"
          [min]="minDay()"
          [max]="maxDay()"
          [value]="day()"
          (ionChange)="day.set($any($event.detail.value))"
          (click)="showAtOnce($event)"
        />
      </ion-card>
    </ion-content>
    <ion-footer>
      <ion-button (click)="done()">{{ 'app.DONE' | translate }}</ion-button>
    </ion-footer>
  `,
  // As high as the days: in a dialog that shrinks, the next tap would miss.
  styles: 'ion-datetime.month-year-picker-open { min-height: 344px; }',
})
export class CalendarComponent {
  readonly heading = input.required<string>();
  readonly start = input<DateValue>();
  readonly min = input<DateValue>();
  readonly max = input<DateValue>();
  readonly presentation = input<'date' | 'month-year'>('date');
  readonly preferWheel = input(false);

  protected readonly locale = document.documentElement.lang || 'en';
  protected readonly minDay = computed(() => formatApiDate(this.min()) || undefined);
  /** Without `max`, a hundred years ahead: Ionic's own wheel would end with this year. */
  protected readonly maxDay = computed(
    () => formatApiDate(this.max()) || `${String(new Date().getFullYear() + 100)}-12-31`,
  );
  protected readonly day = linkedSignal(() => {
    const [start, min, max] = [formatApiDate(this.start() ?? new Date()), this.minDay(), this.maxDay()];
    if (min && start < min) return min;
    return start > max ? max : start;
  });
  protected readonly overlay = inject(IonModalToken);

  /** Jumps to the tapped entry of a wheel. Ionic's own turn may stop too early on a slow phone. */
  protected showAtOnce(tap: Event): void {
    const column = tap.composedPath().find(isPickerColumn);
    void column?.scrollActiveItemIntoView();
  }

  protected done(): void {
    // Cuts off the time of day that Ionic adds. A month becomes its first day.
    const day = this.presentation() === 'date' ? this.day().slice(0, 10) : `${this.day().slice(0, 7)}-01`;
    void this.overlay.dismiss(readDate(day));
  }
}

const isPickerColumn = (target: EventTarget): target is HTMLIonPickerColumnElement =>
  target instanceof Element && target.tagName === 'ION-PICKER-COLUMN';
