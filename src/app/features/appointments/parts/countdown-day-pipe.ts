/*
 * Turns the `countdown` of an appointment, in days, into translated words.
 */
import { inject, Pipe, type PipeTransform } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { AppointmentDto } from '../../../api/portal/appointment';

/** "Today", "Tomorrow", "In 5 days". */
@Pipe({ name: 'countdownDay' })
export class CountdownDayPipe implements PipeTransform {
  private readonly translate = inject(TranslateService);

  /**
   * Angular calls this pipe again only for another appointment object, so a `countdown` changed in
   * place isn't noticed.
   */
  transform({ countdown }: AppointmentDto): string {
    // Zero and below count as today; from 2 on, the text contains the number.
    const key = countdown <= 0 ? 'TODAY' : countdown === 1 ? 'TOMORROW' : 'INDAY';
    return this.translate.instant(`appointments.${key}`, { countdown }) as string;
  }
}
