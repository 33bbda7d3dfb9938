import { Pipe, type PipeTransform } from '@angular/core';

/** Formats a card's "MMYY" as "EXP 04/27", or as "04/27" in the short form. */
@Pipe({ name: 'expirationDate' })
export class ExpirationDatePipe implements PipeTransform {
  transform(expirationDate: string | null | undefined, isShort = false): string {
    if (!expirationDate || !/^\d{4}$/.test(expirationDate)) throw new Error('Expiration date invalid');
    const date = `${expirationDate.slice(0, 2)}/${expirationDate.slice(2)}`;
    return isShort ? date : `EXP ${date}`;
  }
}
