import { Pipe, type PipeTransform } from '@angular/core';

/** Names a number of minutes or seconds in the page's language: "1 minute". Not pure, because that may change. */
@Pipe({ name: 'duration', pure: false })
export class DurationPipe implements PipeTransform {
  transform(count: number, unit: 'minute' | 'second'): string {
    const language = document.documentElement.lang || 'en';
    return count.toLocaleString(language, { style: 'unit', unit, unitDisplay: 'long' });
  }
}
