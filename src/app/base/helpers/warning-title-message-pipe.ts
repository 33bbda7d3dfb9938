import { Pipe, type PipeTransform } from '@angular/core';

/** Whether a check-in comes early or late. One field is true. */
export interface CheckInStatus {
  readonly isEarly: boolean;
  readonly isOntime: boolean;
  readonly isLate: boolean;
}

/** The dictionary key of the message for an early or late check-in. */
@Pipe({ name: 'warningTitleMessage' })
export class WarningTitleMessagePipe implements PipeTransform {
  transform({ isEarly, isLate }: CheckInStatus): string {
    if (isEarly) return 'checkin.CHECK_IN_STT_EARLY_MESSAGE';
    return isLate ? 'checkin.CHECK_IN_STT_LATE_MESSAGE' : '';
  }
}
