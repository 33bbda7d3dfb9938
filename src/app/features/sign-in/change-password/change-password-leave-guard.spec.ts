import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Overlays } from '../../../base/feedback/overlays';
import { passwordPair } from '../../../shared/forms/password-pair';
import { ChangePasswordLeaveGuard } from './change-password-leave-guard';

const account = '/app/pages/my-account';
const pageWith = (formGroup: ReturnType<typeof passwordPair>, isSaving = false) => ({
  form: { formGroup },
  submit: { isRunning: signal(isSaving) },
});

it.each([
  ['nothing typed', '', account, undefined, { mayLeave: true, asked: 0 }],
  ['a typed password', 'Passw0rd', account, { deleteChanges: false }, { mayLeave: false, asked: 1 }],
  ['a typed password that may go', 'Passw0rd', account, { deleteChanges: true }, { mayLeave: true, asked: 1 }],
  ['a typed password at the end of the session', 'Passw0rd', '/login?error=1', undefined, { mayLeave: true, asked: 0 }],
  ['a password that is being saved', 'Passw0rd', account, undefined, { mayLeave: false, asked: 0 }, true],
])('leaving with %s', async (_name, typed, url, answer, expected, isSaving = false) => {
  const openModal = vi.fn(() => Promise.resolve(answer));
  TestBed.configureTestingModule({ providers: [{ provide: Overlays, useValue: { presentNotice: openModal } }] });
  const formGroup = passwordPair('newPassword', 'differs');
  formGroup.controls.newPassword.setValue(typed);
  formGroup.markAsDirty(); // the form stays dirty when all is deleted again
  const leave = () =>
    TestBed.inject(ChangePasswordLeaveGuard).canDeactivate(pageWith(formGroup, isSaving), null, null, { url });
  const [mayLeave] = await Promise.all([leave(), leave()]); // two quick taps
  expect({ mayLeave, asked: openModal.mock.calls.length }).toEqual(expected);
});

it('asks again when the question could not be shown', async () => {
  const openModal = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue({ deleteChanges: true });
  TestBed.configureTestingModule({ providers: [{ provide: Overlays, useValue: { presentNotice: openModal } }] });
  const formGroup = passwordPair('newPassword', 'differs');
  formGroup.controls.newPassword.setValue('Passw0rd');
  formGroup.markAsDirty();
  const leave = () =>
    TestBed.inject(ChangePasswordLeaveGuard).canDeactivate(pageWith(formGroup), null, null, { url: account });
  await expect(leave()).rejects.toThrow('offline');
  await expect(leave()).resolves.toBe(true);
});
