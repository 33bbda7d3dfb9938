import { AppointmentItemComponent } from './appointment-item-component';
import { AppointmentListComponent } from './appointment-list-component';
import { CountdownDayPipe } from './countdown-day-pipe';

// A name that is known outside the app, whose own screens import the components themselves.
export const AppointmentsSharedModule = [AppointmentItemComponent, AppointmentListComponent, CountdownDayPipe] as const;
