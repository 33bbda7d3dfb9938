import { passwordPair } from './password-pair';
import { ValidationErrorHandler } from './validation-error-handler';

const strong = 'Passw0rd';
const tooLong = `Aa1${'x'.repeat(38)}`;
const required = 'This field is required';
const length = 'Length must be less than or equal to 40 characters';

it.each([
  [strong, strong, null, null],
  ['', '', required, required],
  [strong, '', null, required],
  [strong, 'passw0rd', null, 'differs'],
  ['passw0rd', 'passw0rd', 'Your password is not strong enough', null],
  [tooLong, tooLong, length, length],
])('judges the new password %s typed again as %s', (first, second, firstText, secondText) => {
  const form = passwordPair('newPassword', 'differs');
  form.setValue({ newPassword: first, confirmPassword: second });
  const { newPassword, confirmPassword } = form.controls;
  const texts = new ValidationErrorHandler();
  expect([newPassword, confirmPassword].map(({ errors }) => errors && texts.getMessage(errors))).toEqual([
    firstText,
    secondText,
  ]);
  expect(form.valid).toBe(firstText === null && secondText === null);
});
