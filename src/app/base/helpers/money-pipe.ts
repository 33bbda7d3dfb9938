import { Pipe, type PipeTransform } from '@angular/core';

const dollars = new Intl.NumberFormat('en-US', { style: 'currency', currency: 'USD' });

/** Formats US dollars: "$145.00". */
export const formatMoney = (amount: number) => dollars.format(amount);

@Pipe({ name: 'money' })
export class MoneyPipe implements PipeTransform {
  transform(amount: number | null): string {
    return amount === null ? '' : formatMoney(amount);
  }
}
