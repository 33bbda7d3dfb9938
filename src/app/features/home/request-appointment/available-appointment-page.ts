import { Component, DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { tap } from 'rxjs';
import type { AvailableSlotDto } from '../../../api/portal/appointment-request';
import { BottomNavComponent } from '../../../shared/widgets/bottom-nav-component';
import { AppointmentService } from '../appointments/appointment-service';
import { AvailableAppointmentListComponent } from './available-appointment-list-component';

/** The free times that a search has found. */
@Component({
  selector: 'kpt-available-appointment',
  imports: [AvailableAppointmentListComponent, BottomNavComponent, IonContent, TranslatePipe],
  template: `
    <ion-content>
      <h1>{{ 'availableAppointment.AVAILABLE_APPOINTMENT' | translate }}</h1>
      @if (availableAppointment()?.length === 0) {
        <div class="blank">
          <img src="/assets/icons/calendar.svg" width="190" alt="" />
          <h2>{{ 'availableAppointment.NOTHING_FREE' | translate }}</h2>
          <p class="muted">{{ 'availableAppointment.NOTHING_FREE_HINT' | translate }}</p>
        </div>
      } @else {
        <kpt-available-appointment-list [data]="availableAppointment()" (closed)="showSlots()" />
      }
    </ion-content>
    <kpt-bottom-nav
      [primaryButtonOptions]="{ text: 'app.NEXT', enabled: false, cssClass: 'ion-hide' }"
      [secondaryButtonOptions]="{ text: 'availableAppointment.MODIFY_SEARCH', enabled: true }"
      (cancel)="modifySearch()"
    />
  `,
})
export class AvailableAppointmentPage {
  private readonly appointments = inject(AppointmentService);
  private readonly navigation = inject(NavController);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly availableAppointment = signal<readonly AvailableSlotDto[] | undefined>(undefined);

  ionViewWillEnter(): void {
    this.showSlots();
  }

  protected modifySearch(): void {
    void this.navigation.navigateBack('/app/pages/appointments/request-appointment');
  }

  /** A refused request takes them away, for somebody else was quicker; so does a browser that loads the page anew. */
  protected showSlots(): void {
    const { availableSlots, appointmentSearchModel: search } = this.appointments;
    this.availableAppointment.set(availableSlots);
    if (availableSlots) return;
    if (!search) {
      this.modifySearch();
      return;
    }
    this.appointments
      .searchAvailableSlots(search, search.facilityUidLookup, search.providerUidLookup)
      .pipe(
        takeUntilDestroyed(this.destroyRef),
        tap({
          error: () => {
            this.modifySearch();
          },
        }),
      )
      .subscribe(() => {
        this.availableAppointment.set(this.appointments.availableSlots);
      });
  }
}
