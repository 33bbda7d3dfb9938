import { AppointmentItemComponent } from './appointment-item-component';
import { AppointmentListComponent } from './appointment-list-component';
import { CountdownDayPipe } from './countdown-day-pipe';

/** For code outside: the app's own screens import the components themselves. @uncalled */
export const AppointmentsSharedModule = [AppointmentItemComponent, AppointmentListComponent, CountdownDayPipe] as const;
