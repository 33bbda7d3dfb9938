import { AppointmentItemComponent } from '../features/appointments/parts/appointment-item-component';
import { AppointmentListComponent } from '../features/appointments/parts/appointment-list-component';
import { CountdownDayPipe } from '../features/appointments/parts/countdown-day-pipe';

/** Kept for what comes next: the app's own screens import the components themselves. */
export const AppointmentsSharedModule = [AppointmentItemComponent, AppointmentListComponent, CountdownDayPipe] as const;
