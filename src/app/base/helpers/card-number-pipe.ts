import { Pipe, type PipeTransform } from '@angular/core';

/** A card by its last four digits: "****-4242", or "**** **** **** 4242" in the long form. */
@Pipe({ name: 'cardNumber' })
export class CardNumberPipe implements PipeTransform {
  transform(last4Digits: string | null | undefined, isShort = true): string {
    if (!last4Digits || !/^\d{4}$/.test(last4Digits)) throw new Error('Card number invalid');
    return (isShort ? '****-' : '**** **** **** ') + last4Digits;
  }
}
