import { AppointmentItemComponent } from './appointment-item-component';
import { AppointmentListComponent } from './appointment-list-component';
import { CountdownDayPipe } from './countdown-day-pipe';

// Exported for code outside this app. The app's own screens import the components themselves.
export const AppointmentsSharedModule = [AppointmentItemComponent, AppointmentListComponent, CountdownDayPipe] as const;
