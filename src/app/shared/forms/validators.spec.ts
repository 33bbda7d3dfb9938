/*
 * Checks the form rules by the texts they lead to: a rule leaves errors on a control, and one
 * shared `ValidationErrorHandler` turns these into a message. Rules for a single value run from a
 * table, each value in a control of its own. Rules that compare fields or depend on a condition
 * sit on a `FormGroup` but write their errors on its controls, so those tests read the controls as
 * well as the validity of the form. The last table hands error objects straight to the handler.
 */
import { type AbstractControl, FormControl, FormGroup, type ValidatorFn, Validators } from '@angular/forms';
import { digitMinValidator, minLengthValidator, predicateValidator, requiredValidator } from './control-validators';
import { DateRangeValidator } from './date-range-validator';
import { maxDateValidator, minDateValidator } from './date-validators';
import { EmailValidator } from './email-validator';
import { MatchValueValidator } from './match-value-validator';
import { PasswordStrengthValidator } from './password-strength-validator';
import { RequiredWhenValidator } from './required-when-validator';
import { ValidationErrorHandler } from './validation-error-handler';
import { validationPatterns } from './validation-patterns';

const texts = new ValidationErrorHandler();
/**
 * Gives null for a control without errors, so null in the expectations below means "valid".
 */
const textOf = (control: AbstractControl) => control.errors && texts.getMessage(control.errors);

const { pattern } = Validators;
const { usPhonePattern, zipOrPostalCodePattern } = validationPatterns;

// Apart from the required rules and `minLengthValidator`, the rules here let an empty text pass.
// The long password has 8 + 33 = 41 characters, one more than allowed. An untouched mask,
// `___-__-____`, counts as empty for the digits rule, while `123-45-678_` holds eight digits and
// fails. `predicateValidator` reports a value for which its function returns true, so 1 fails. The
// last date is a moment, local midnight: one second later is too late already. `new Date(2026, 11,
// 22)` is in December, as months count from 0.
it.each<[rule: string, ValidatorFn, passing: unknown[], failing: unknown[], text: string]>([
  [
    'phone number',
    pattern(usPhonePattern),
    ['', '(123) 456-7890', '123-456-7890', '123.456.7890', '(123)456-7890', '1234567890'],
    ['(123) 456-789', '123-4567-890', '(12_) ___-____'],
    'Invalid format',
  ],
  [
    'postal code',
    pattern(zipOrPostalCodePattern),
    ['12345', 'K1A 0B1', 'k1a0b1'],
    ['1234', '123456', 'K1A-0B1'],
    'Invalid format',
  ],
  [
    'password',
    PasswordStrengthValidator.create(),
    ['', 'Passw0rd', 'Password!'],
    ['password1', 'PASSWORD1', 'Password', 'Pass1', `Passw0rd${'x'.repeat(33)}`],
    'Your password is not strong enough',
  ],
  [
    'e-mail address',
    EmailValidator.create(),
    ['', 'anna@example.com', 'anna.o+x@mail.example.co.uk'],
    ['anna', 'anna@example', 'anna @example.com', 'anna@example,com', 'anna@.com', 'a@b@example.com'],
    'Invalid email format',
  ],
  ['required', requiredValidator, ['a', 0, false, [1]], [null, '', '  ', []], 'This field is required'],
  ['length', minLengthValidator(2), ['ab', [1, 2]], ['', null, 'a', [1]], 'Length must be at least 2'],
  [
    'digits',
    digitMinValidator(9),
    ['', null, '___-__-____', '123-45-6789'],
    ['123-45-678_'],
    'Length must be at least 9 digits',
  ],
  ['required digits', digitMinValidator(9, true), ['123456789'], ['', null], 'This field is required'],
  ['predicate', predicateValidator((value) => value === 1, 'Not one'), [0, null], [1], 'Not one'],
  ['first date', minDateValidator(), ['', 'soon', '1753-01-01'], ['1752-12-31'], 'The minimum date is January 1 1753'],
  [
    'last date',
    maxDateValidator('2026-12-22'),
    ['', null, '2026-12-22', new Date(2026, 11, 22)],
    ['2026-12-22T00:00:01', '2026-12-23'],
    'The maximum date is December 22 2026',
  ],
])('checks the %s', (_, validator, passing, failing, text) => {
  // A control runs its validator when it is constructed, so the errors can be read at once.
  const check = (value: unknown) => textOf(new FormControl(value, validator));
  expect(passing.map(check)).toEqual(passing.map(() => null));
  expect(failing.map(check)).toEqual(failing.map(() => text));
});

// The order of steps matters: each one starts from the errors that the step before has left on the
// control.
it('asks for a field only while its condition holds, and leaves the errors of other rules alone', () => {
  let isNeeded = false;
  // Three spaces are too short for `minLength(5)` and also blank for the required rule, so both
  // errors can occur together.
  const name = new FormControl('   ', Validators.minLength(5));
  const form = new FormGroup(
    { name },
    RequiredWhenValidator.requiredWhen(() => isNeeded, name),
  );
  expect(Object.keys(name.errors ?? {})).toEqual(['minlength']);

  isNeeded = true;
  // Nothing notices a change of the plain variable, so the group has to be validated again. That
  // doesn't rerun the control's own `minLength`; its error must survive beside the new one.
  form.updateValueAndValidity();
  expect(Object.keys(name.errors ?? {})).toHaveLength(2);
  // Setting a value runs the control's own rules first and then those of the group.
  name.setValue('Anna Nguyen');
  expect([name.errors, form.valid]).toEqual([null, true]);
  // `minLength` ignores an empty text, which leaves the required error alone.
  name.setValue('');
  expect([textOf(name), form.valid]).toEqual(['This field is required', false]);
  isNeeded = false;
  // The update starts at the group, so the error on the child goes only if the group's rule takes
  // it off.
  form.updateValueAndValidity();
  expect([name.errors, form.valid]).toEqual([null, true]);
});

it('puts a mismatch on the confirmation', () => {
  const password = new FormControl('one');
  const confirmation = new FormControl('');
  const form = new FormGroup({ password, confirmation }, MatchValueValidator.create(password, confirmation));
  // An empty confirmation isn't a mismatch yet, although the password is filled in.
  expect(form.valid).toBe(true);
  confirmation.setValue('two');
  expect([password, confirmation].map(textOf)).toEqual([null, 'Value should be matched']);
  // The change is in the other field this time; the group's rule must still clear the error on the
  // confirmation.
  password.setValue('two');
  expect(form.valid).toBe(true);
});

describe('date ranges', () => {
  // Called below without the class in front, so these functions can't rely on a `this` from the
  // call.
  const { range, rangeOrEquals, endDateMustBeSameDateWithStartDate: sameDate } = DateRangeValidator;
  // `evening` and `nextDay` are only one hour apart but on two calendar days, which is what the
  // same-day rule has to tell apart.
  const [morning, evening, nextDay] = ['2026-03-08T01:00:00', '2026-03-08T23:00:00', '2026-03-09'];
  // Pairs hold the text on the start, then the text on the end; null stands for no error.
  const onStart = ['Start date should be on or before end date', null];
  const onEnd = [null, 'End date should be on or after start date'];

  // With `required`, one missing date puts the order message on the empty field alone; if both are
  // missing, neither gets an error. An unreadable date isn't compared. Equal dates pass
  // `rangeOrEquals` but fail `range`, which then marks both fields.
  it.each([
    ['equal', rangeOrEquals, true, morning, morning, [null, null]],
    ['the wrong way round', rangeOrEquals, true, nextDay, morning, [onStart[0], onEnd[1]]],
    ['without a start', rangeOrEquals, true, '', morning, onStart],
    ['without an end', rangeOrEquals, true, morning, '', onEnd],
    ['without an end that nobody needs', rangeOrEquals, false, morning, '', [null, null]],
    ['empty', rangeOrEquals, true, '', '', [null, null]],
    ['unreadable', rangeOrEquals, true, 'soon', morning, [null, null]],
    [
      'equal',
      range,
      false,
      morning,
      morning,
      ['Start date should be before end date', 'End date should be after start date'],
    ],
    ['of one day', sameDate, true, morning, evening, [null, null]],
    [
      'of two days',
      sameDate,
      false,
      evening,
      nextDay,
      ['Start date should be same date with end date', 'End date should be same date with start date'],
    ],
  ])('judges dates %s by %o (required: %s)', (_, create, required, from, to, expected) => {
    const start = new FormControl(from);
    const end = new FormControl(to);
    // Constructing the group validates it, so the errors are on both controls by the next line.
    const form = new FormGroup({ start, end }, create(start, end, required));
    expect([start, end].map(textOf)).toEqual(expected);
    expect(form.valid).toBe(expected.every((text) => text === null));
  });

  // March 9 breaks two rules, its own minimum of April 1 and the order with March 8. The start
  // keeps its own message, and the end still gets the one about the order.
  it('lets a start that is too early say only that', () => {
    const start = new FormControl('2026-03-09', minDateValidator('2026-04-01', 'Too early'));
    const end = new FormControl('2026-03-08');
    new FormGroup({ start, end }, rangeOrEquals(start, end, true));
    expect([start, end].map(textOf)).toEqual(['Too early', onEnd[1]]);
  });
});

// A known rule such as `required` wins over custom messages. Several custom messages are joined by
// a space, and an entry that is a plain string is passed over. Without anything to say, even for
// null, the text is "Invalid".
it.each([
  [{ custom: { message: 'A' }, required: true }, 'This field is required'],
  [{ a: { message: 'A' }, errorMessage: 'old', b: { message: 'B' } }, 'A B'],
  [{ maxlength: { requiredLength: 40 } }, 'Length must be less than or equal to 40 characters'],
  [{ unknown: true }, 'Invalid'],
  [null, 'Invalid'],
])('makes one text of %o', (errors, text) => {
  expect(texts.getMessage(errors)).toBe(text);
});
