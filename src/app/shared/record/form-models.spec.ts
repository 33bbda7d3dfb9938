import { type AbstractControl } from '@angular/forms';
import { firstValueFrom } from 'rxjs';
import type { PatientEmail } from '../../api/portal/patient-demographics';
import { fillStorage } from '../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../core/storage/storage-helper';
import { syncEmailsWithStoredPortalEmail } from '../forms/sync-emails-with-stored-portal-email';
import { ValidationErrorHandler } from '../forms/validation-error-handler';
import { AddressesFormModel } from './addresses-form-model';
import { EmailAddressesFormModel } from './email-addresses-form-model';
import { EmergencyContactFormModel } from './emergency-contact-form-model';
import { PhoneNumbersFormModel } from './phone-numbers-form-model';

const textOf = (control: AbstractControl | undefined) =>
  control?.errors && new ValidationErrorHandler().getMessage(control.errors);

describe('addresses', () => {
  const inCities = (...cities: string[]) => cities.map((city) => ({ city }));

  it('keeps the rows that stay', () => {
    const model = new AddressesFormModel(inCities('a', 'b', 'c', 'd', 'e'));
    const rows = [...model.array.controls];
    const countKept = () => model.array.controls.filter((row, index) => row === rows[index]).length;
    model.update([{ city: 'x', address1: '1 Main St', type: 'Work' }, ...inCities('y', 'z')]);
    expect([countKept(), model.array.length]).toEqual([3, 3]);
    expect(model.formGroup.value.addresses?.map(({ city }) => city)).toEqual(['x', 'y', 'z']);
    model.update(inCities('1', '2', '3', '4'));
    expect([countKept(), model.array.length]).toEqual([3, 4]);
    expect(model.array.at(0).value).toMatchObject({ city: '1', address1: '', type: 'Home' });
    model.update(null);
    expect(model.formGroup.value).toEqual({ addresses: [] });
  });

  it.each([
    ['zipCode', 'K1A 0B1', null],
    ['zipCode', '123456789', 'Invalid format'],
    ['zipPlus4', '', null],
    ['zipPlus4', '12345', null],
    ['zipPlus4', '123', 'Invalid format'],
    ['zipPlus4', '12a4', 'Invalid format'],
    ['city', 'x'.repeat(26), 'Length must be less than or equal to 25 characters'],
    ['state', '', 'This field is required'],
  ] as const)('judges the %s "%s": %s', (field, value, text) => {
    const model = new AddressesFormModel([{}]);
    model.array.at(0).controls[field].setValue(value);
    expect(textOf(model.array.at(0).controls[field])).toBe(text);
  });

  it.each(['SW1A 2AA', '94607-1234'])('takes the zip code %s only from the record', (zipCode) => {
    const model = new AddressesFormModel([{ zipCode }]);
    const control = model.array.at(0).controls.zipCode;
    expect(textOf(control)).toBeNull();
    model.update([{ zipCode }], []);
    expect(textOf(control)).toBe('Invalid format');
  });
});

describe('phone numbers', () => {
  it('always asks for a first one with its type', () => {
    const model = new PhoneNumbersFormModel([]);
    const { phone, phoneType } = model.array.at(0).controls;
    expect([phone, phoneType].map(textOf)).toEqual(['This field is required', 'This field is required']);
    expect(model.getModel()).toEqual([]);

    model.update([{ phone: '(212) 555-0100', phoneType: 'Mobile' }]);
    expect(model.array.at(0).controls.phone).toBe(phone);
    expect(model.formGroup.valid).toBe(true);
    model.update([]);
    expect(textOf(phone)).toBe('This field is required');
  });

  it('asks for the type of another one only when it has a number', () => {
    const model = new PhoneNumbersFormModel([{ phone: '+1 212 555 0100', phoneType: 'Home' }]);
    model.add({});
    expect(model.formGroup.valid).toBe(true);
    const second = model.array.at(1).controls;
    second.phone.setValue('2125550101');
    expect([second.phone, second.phoneType].map(textOf)).toEqual([null, 'This field is required']);
    second.phoneType.setValue('Work');
    expect(model.formGroup.valid).toBe(true);
    expect(model.getModel()[1]).toEqual({ phone: '2125550101', phoneExtension: '', phoneType: 'Work' });
  });
});

it('takes an emergency contact of 40 characters', () => {
  const model = new EmergencyContactFormModel({ name: 'x'.repeat(40), phone: null });
  expect(model.formGroup.valid).toBe(true);
  model.update({ name: 'x'.repeat(41) });
  expect(textOf(model.controls.name)).toBe('Length must be less than or equal to 40 characters');
  model.update(null);
  expect(model.formGroup.value).toEqual({ phone: '', name: '' });
});

describe('e-mail addresses', () => {
  const storing = (email: string | null) => fillStorage({}, [StorageHelper.portalUserEmailKey, email]);
  const emails: PatientEmail[] = [
    { type: 'Work', emailAddress: 'work@example.com' },
    { type: 'Portal', emailAddress: 'portal@example.com' },
  ];

  it('needs the portal address until it is verified, and then keeps it from changes', () => {
    const model = new EmailAddressesFormModel(true, storing('portal@example.com'));
    const { portalEmail } = model.controls;
    expect(textOf(portalEmail)).toBe('This field is required');
    model.updateData([], true);
    expect([portalEmail.disabled, textOf(portalEmail)]).toEqual([true, null]);
    model.updateData(emails, true);
    expect(model.getModel().emails).toEqual([emails[1], emails[0]]);
    model.updateData(emails, false);
    expect(portalEmail.enabled).toBe(true);
  });

  it('tells whether the address in the field is the verified one', () => {
    const model = new EmailAddressesFormModel(false, storing('portal@example.com'));
    const seen: boolean[] = [];
    model.isCurrentEmailVerified().subscribe((verified) => seen.push(verified));
    const last = () => seen.at(-1);
    model.updateData(emails, false);
    expect(last()).toBe(false);
    model.updateIsEmailVerified(true);
    expect(last()).toBe(true);
    model.controls.portalEmail.setValue('other@example.com');
    expect(last()).toBe(false);
    model.controls.portalEmail.setValue('portal@example.com');
    expect(last()).toBe(true);
  });

  it('treats no address as verified before its code was entered', () => {
    const storage = storing('portal@example.com');
    const model = new EmailAddressesFormModel(false, storage);
    model.updateData(emails, true);
    storage.write(StorageHelper.portalUserEmailKey, 'new@example.com');
    storage.write(StorageHelper.isEmailVerifiedKey, false);
    model.updateData(emails, true);
    expect(model.isCurrentEmailVerifiedSubject.value).toBe(true);
    model.controls.portalEmail.setValue('new@example.com');
    expect(model.isCurrentEmailVerifiedSubject.value).toBe(false);
  });

  it.each([
    ['sets', 'new@example.com', emails, [emails[0], { type: 'Portal', emailAddress: 'new@example.com' }]],
    ['adds', 'new@example.com', undefined, [{ type: 'Portal', emailAddress: 'new@example.com' }]],
    ['keeps', null, emails, emails],
  ])('%s the portal address that the device knows', async (_, stored, list, expected) => {
    expect(await firstValueFrom(syncEmailsWithStoredPortalEmail(storing(stored), list))).toEqual(expected);
  });
});
