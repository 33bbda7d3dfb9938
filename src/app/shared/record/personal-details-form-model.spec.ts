import type { AbstractControl } from '@angular/forms';
import type { PatientRace, PersonalDetails } from '../../api/portal/patient-demographics';
import { formatApiDate } from '../../base/helpers/date-formats';
import { ValidationErrorHandler } from '../forms/validation-error-handler';
import { PersonalDetailsFormModel } from './personal-details-form-model';

const textOf = ({ errors }: AbstractControl) => errors && new ValidationErrorHandler().getMessage(errors);
const required = 'This field is required';
const atMost = (length: number) => `Length must be less than or equal to ${String(length)} characters`;
const inDays = (days: number) => {
  const today = new Date();
  return formatApiDate(new Date(today.getFullYear(), today.getMonth(), today.getDate() + days));
};
const races: NonNullable<PersonalDetails['races']> = [
  { raceType: 'Asian', isChecked: true },
  { raceType: 'White', isChecked: false },
  { raceType: 'Declined to specify', isChecked: false },
];
const details: PersonalDetails = { firstName: 'Tom', lastName: 'Baker', birthDate: '1990-04-12', races };

it.each<[name: keyof PersonalDetailsFormModel['controls'], value: unknown, text: string | RegExp | null]>([
  ['firstName', ' ', required],
  ['lastName', 'x'.repeat(31), atMost(30)],
  ['middleInitial', 'AB', atMost(1)],
  ['ssn', '', null],
  ['ssn', '123-45-6789', null],
  ['ssn', '123-45-678_', 'Length must be at least 9 digits'],
  ['birthDate', '1900-01-01', null],
  ['birthDate', '1899-12-31', 'The minimum date is January 1 1900'],
  ['birthDate', inDays(-1), null],
  ['birthDate', inDays(0), /^The maximum date is [A-Z][a-z]+ \d+ \d{4}$/],
  ['races', ['Declined to specify'], null],
  [
    'races',
    ['Asian', 'Declined to specify'],
    'The option Declined to specify is not valid to be selected with other choices',
  ],
  ['pronouns', 'Not Selected', null],
  ['pronouns', 'x'.repeat(13), atMost(12)],
])('judges the %s %j: %s', (name, value, text) => {
  const { controls, formGroup } = new PersonalDetailsFormModel(details);
  (controls[name] as AbstractControl<unknown>).setValue(value);
  if (text instanceof RegExp) expect(textOf(controls[name])).toMatch(text);
  else expect(textOf(controls[name])).toBe(text);
  expect(formGroup.valid).toBe(text === null);
});

it('takes long words that came with the record, and no others', () => {
  const [pronouns, genderIdentity] = ['They/Them/Theirs', 'x'.repeat(51)];
  const model = new PersonalDetailsFormModel();
  model.update({ ...details, pronouns, genderIdentity });
  expect(model.formGroup.valid).toBe(true);
  model.controls.pronouns.setValue('They/Them/Their');
  expect(textOf(model.controls.pronouns)).toBe(atMost(12));
  model.controls.pronouns.setValue(pronouns);
  expect(model.formGroup.valid).toBe(true);
});

it.each(['0001-01-01', '1900-01-01T00:00:00', null])('treats the birth date %s as unknown', (birthDate) => {
  const model = new PersonalDetailsFormModel();
  model.update({ ...details, birthDate });
  expect(textOf(model.controls.birthDate)).toBe(required);
});

it('gives back the record that it was given, with what was changed', () => {
  const model = new PersonalDetailsFormModel();
  expect(model.getModel()).not.toHaveProperty('races');
  model.update({ ...details, birthDate: '1990-04-12T00:00:00' });
  model.update(null);
  model.controls.races.setValue(['White']);
  model.controls.preferredName.setValue('  ');
  const { races: saved, ...rest } = model.getModel();
  expect(saved?.map(({ isChecked }) => isChecked)).toEqual([false, true, false]);
  expect(rest).toMatchObject({ firstName: 'Tom', lastName: 'Baker', preferredName: '', birthDate: '1990-04-12' });
});

it.each<[string, PatientRace[] | null]>([
  ['no list', null],
  ['an empty list', []],
  ['a list without it', [{ raceType: 'White', isChecked: true }]],
])('saves a chosen race where the record has %s', (_, races) => {
  const model = new PersonalDetailsFormModel();
  model.update({ ...details, races });
  model.controls.races.setValue(['Asian']);
  const others = (races ?? []).map((race) => ({ ...race, isChecked: false }));
  expect(model.getModel().races).toEqual([...others, { raceType: 'Asian', isChecked: true }]);
});

it('lets a gender stay that is on record, however long, but not one that is being typed', () => {
  const model = new PersonalDetailsFormModel();
  const long = { ...details, genderIdentity: 'x'.repeat(51) };
  model.update(long, details);
  expect(model.controls.genderIdentity.valid).toBe(false);
  model.update(long);
  expect(model.controls.genderIdentity.valid).toBe(true);
});

it('asks for the sex where it must be known', () => {
  const model = new PersonalDetailsFormModel(details);
  expect(model.formGroup.valid).toBe(true);
  model.makeSexRequired();
  expect([textOf(model.controls.sex), model.formGroup.valid]).toEqual([required, false]);
});
