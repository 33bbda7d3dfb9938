import { Pipe, type PipeTransform } from '@angular/core';

/** How a check-in lies to the start of its appointment; one of them is true. */
export interface CheckInStatus {
  readonly isEarly: boolean;
  readonly isOntime: boolean;
  readonly isLate: boolean;
}

/** The key of what to say to a patient who checks in early or late. */
@Pipe({ name: 'warningTitleMessage' })
export class WarningTitleMessagePipe implements PipeTransform {
  transform({ isEarly, isLate }: CheckInStatus): string {
    if (isEarly) return 'checkin.CHECK_IN_STT_EARLY_MESSAGE';
    return isLate ? 'checkin.CHECK_IN_STT_LATE_MESSAGE' : '';
  }
}
