import { CardNumberPipe } from './card-number-pipe';
import { ExpirationDatePipe } from './expiration-date-pipe';

const [number, expiry] = [new CardNumberPipe(), new ExpirationDatePipe()];

it('shows the parts of a card', () => {
  expect([number.transform('0042'), number.transform('0042', false)]).toEqual(['****-0042', '**** **** **** 0042']);
  expect([expiry.transform('0427'), expiry.transform('0427', true)]).toEqual(['EXP 04/27', '04/27']);
});

it.each(['12345', '123', '12a4', '1234\n', '', null])('refuses %j', (value) => {
  expect(() => number.transform(value)).toThrow('Card number invalid');
  expect(() => expiry.transform(value)).toThrow('Expiration date invalid');
});
