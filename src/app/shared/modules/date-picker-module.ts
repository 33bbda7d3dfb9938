import { DatePickerComponent } from '../widgets/date-picker-component';

/** For days. */
export const DatePickerModule = [DatePickerComponent] as const;
