import { AppointmentItemComponent } from './appointment-item-component';
import { AppointmentListComponent } from './appointment-list-component';
import { CountdownDayPipe } from './countdown-day-pipe';

/** For screens that show appointments. */
export const AppointmentsSharedModule = [AppointmentItemComponent, AppointmentListComponent, CountdownDayPipe] as const;
