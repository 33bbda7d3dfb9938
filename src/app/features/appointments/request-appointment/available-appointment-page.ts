/*
 * Shows the free times that a search has found and lets the patient pick one. The times live in
 * AppointmentService, which the search page and the confirm notice share with this page. If they
 * are still there, they are shown without another request; if submitting a request has cleared
 * them, the search stored beside them runs again. With neither times nor a search, the page goes
 * back to the search form.
 */
import { Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { map, NEVER, type Observable, of } from 'rxjs';
import type { AvailableSlotDto } from '../../../api/portal/appointment-request';
import { LoadFailedComponent } from '../../../base/feedback/load-failed-component';
import { LeaveRef } from '../../../base/helpers/leave-ref';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { pageData } from '../../../shared/pages/page-data';
import { RefreshablePage } from '../../../shared/pages/refreshable-page';
import { BottomNavComponent } from '../../../shared/widgets/bottom-nav-component';
import { AppointmentService } from '../list/appointment-service';
import { AvailableAppointmentListComponent } from './available-appointment-list-component';

@Component({
  selector: 'kpt-available-appointment',
  imports: [AvailableAppointmentListComponent, BottomNavComponent, IonContent, LoadFailedComponent, TranslatePipe],
  template: `
    <ion-content>
      <h1>{{ 'availableAppointment.AVAILABLE_APPOINTMENT' | translate }}</h1>
      @if (slots.error()) {
        <kpt-load-failed [text]="'availableAppointment.LOAD_FAILED' | translate" (again)="refreshData()" />
      } @else if (availableAppointment()?.length === 0) {
        <div class="blank">
          <img src="/assets/icons/calendar.svg" width="190" alt="" />
          <h2>{{ 'availableAppointment.NOTHING_FREE' | translate }}</h2>
          <p class="muted">{{ 'availableAppointment.NOTHING_FREE_HINT' | translate }}</p>
        </div>
      } @else {
        <kpt-available-appointment-list [data]="availableAppointment()" (closed)="replaceTakenSlots()" />
      }
    </ion-content>
    <kpt-bottom-nav
      [primaryButtonOptions]="{ text: 'app.NEXT', enabled: false, cssClass: 'ion-hide' }"
      [secondaryButtonOptions]="{ text: 'availableAppointment.MODIFY_SEARCH', enabled: true }"
      (cancel)="modifySearch()"
    />
  `,
  providers: [LeaveRef],
})
export class AvailableAppointmentPage extends RefreshablePage {
  private readonly appointments = inject(AppointmentService);
  private readonly navigation = inject(NavController);

  /**
   * Runs findSlots for each load, so a refresh asks the service again only if its availableSlots
   * are gone; otherwise it yields the same list.
   */
  protected readonly slots = pageData(this.isOnScreen, () => this.findSlots());
  readonly isLoading = this.slots.isLoading;
  /** Undefined while loading: the free times from before may be taken. */
  protected readonly availableAppointment = computed(() => (this.isLoading() ? undefined : this.slots.value()));

  override refreshData(): void {
    this.slots.refresh();
  }

  /** Searches again after a refused request: the time may be taken. */
  protected replaceTakenSlots(): void {
    // ConfirmRequestComponent clears availableSlots as soon as a request is submitted. If they are
    // still set, nothing was sent, and the list on screen can stay.
    if (!this.appointments.availableSlots) this.refreshData();
  }

  protected modifySearch(): void {
    void this.navigation.navigateBack(appRoutePaths.requestAppointment);
  }

  /** What the search page has found, or a new search if a refused request has deleted that. */
  private findSlots(): Observable<readonly AvailableSlotDto[]> {
    // An empty array is truthy, so a search that found nothing counts as found: it isn't repeated,
    // and the template shows the blank notice for length 0.
    const { availableSlots, appointmentSearchModel: search } = this.appointments;
    if (availableSlots) return of(availableSlots);
    if (!search) {
      // Without a stored search there is nothing to repeat. NEVER neither emits nor fails, so no
      // empty list or error shows up while the navigation runs, and replaceUrl keeps this page out
      // of the history.
      void this.navigation.navigateBack(appRoutePaths.requestAppointment, { replaceUrl: true });
      return NEVER;
    }
    // The emitted result is ignored: the times are read from the service after the search has
    // answered. If it has stored none, the empty list leads to the blank notice instead of an
    // endless undefined.
    return this.appointments
      .searchAvailableSlots(search, search.facilityUidLookup, search.providerUidLookup)
      .pipe(map(() => this.appointments.availableSlots ?? []));
  }
}
