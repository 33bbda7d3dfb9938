/*
 * Draws free times in portions so that a long result doesn't block the phone, with grey
 * placeholder rows while `data` is undefined. An effect raises the number of rows step by step
 * until it covers the list, and new data sets it back to the first portion. A row's button opens
 * the confirmation as a modal, and `closed` tells the parent when that is over.
 */
import { Component, DestroyRef, effect, inject, input, linkedSignal, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { TranslatePipe } from '@ngx-translate/core';
import type { AvailableSlotDto } from '../../../api/portal/appointment-request';
import { Overlays } from '../../../base/feedback/overlays';
import { exclusive } from '../../../base/helpers/exclusive';
import { LocalDatePipe } from '../../../base/helpers/local-date-pipe';
import { ConfirmRequestComponent } from './confirm-request-component';

/**
 * The size of the first portion and of each later one.
 */
const rowsAtOnce = 5;

/** Free times, each with a button to ask for it. */
@Component({
  selector: 'kpt-available-appointment-list',
  imports: [IonButton, IonCard, IonItem, IonLabel, IonSkeletonText, LocalDatePipe, TranslatePipe],
  template: `
    <ion-card [attr.aria-busy]="!data()">
      @for (slot of data()?.slice(0, rows()); track $index) {
        <ion-item>
          <ion-label>
            <div class="split">
              <div>
                <p>{{ slot.startDateTime | localDate: ('availableAppointment.DAY_FORMAT' | translate) }}</p>
                <h2>{{ slot.startDateTime | localDate: 'p' }} - {{ slot.endDateTime | localDate: 'p' }}</h2>
              </div>
              <ion-button size="small" fill="outline" (click)="confirmRequest(slot)">{{
                'Request' | translate
              }}</ion-button>
            </div>
            <p>{{ 'Provider:' | translate }} {{ slot.providerName }}</p>
            <p>{{ 'Facility:' | translate }} {{ slot.facilityName }}</p>
          </ion-label>
        </ion-item>
      } @empty {
        @for (row of [1, 2, 3, 4]; track row) {
          <ion-item>
            <ion-label>
              <ion-skeleton-text animated style="width: 45%; height: 22px" />
              <ion-skeleton-text animated style="width: 60%" />
              <ion-skeleton-text animated style="width: 75%" />
            </ion-label>
          </ion-item>
        }
      }
    </ion-card>
  `,
})
export class AvailableAppointmentListComponent {
  /** Undefined while the search runs. */
  readonly data = input.required<readonly AvailableSlotDto[] | undefined>();
  /** Emits when the patient closes the confirmation of a free time, requested or not. */
  readonly closed = output();

  /** How many rows are drawn: all at once would keep a slow phone busy for a second. */
  protected readonly rows = linkedSignal({ source: this.data, computation: (): number => rowsAtOnce });
  private readonly overlays = inject(Overlays);
  private readonly destroyRef = inject(DestroyRef);

  constructor() {
    // Each run plans one more portion, and setting `rows` triggers the next run. For 12 free times
    // the number goes 5, 10, 15 and stops there, since 15 covers them all.
    effect(() => {
      const rows = this.rows();
      // While the search runs the length counts as 0, so no timer is set. New data makes the
      // effect run again, because `data` is read here.
      if (rows >= (this.data()?.length ?? 0)) return;
      // The pause lets the browser paint and answer taps between portions. Setting `rows` directly
      // would draw one portion right after the other, with the same long freeze as drawing all at
      // once.
      setTimeout(() => {
        this.rows.set(rows + rowsAtOnce);
      }, 50);
    });
  }

  protected readonly confirmRequest = exclusive(async (slot: AvailableSlotDto) => {
    // Waits until the patient has closed the confirmation, whatever they chose, so the parent
    // hears of it only then.
    await this.overlays.openModal(
      () => Promise.resolve(ConfirmRequestComponent),
      { data: slot },
      { cssClass: 'modal-fullscreen' },
    );
    // After a request the page can change while the modal still covers it, and this list may be
    // gone by now. Angular objects to an output that emits after its component is destroyed.
    if (!this.destroyRef.destroyed) this.closed.emit();
  });
}
