import { AppointmentItemComponent } from './appointment-item-component';
import { AppointmentListComponent } from './appointment-list-component';
import { CountdownDayPipe } from './countdown-day-pipe';

// Known to others by name; the app's own screens import the parts themselves.
export const AppointmentsSharedModule = [AppointmentItemComponent, AppointmentListComponent, CountdownDayPipe] as const;
