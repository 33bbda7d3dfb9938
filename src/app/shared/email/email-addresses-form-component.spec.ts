/*
 * Tests the form for e-mail addresses with a real form model and real templates, while the e-mail
 * service, the overlays and the toasts are mocks shared by all tests. Each test calls show, which
 * builds the model from three addresses, renders the form and returns its portal field and button.
 * The tests then type, click or emit on emailVerified$, and wait for the fixture to be stable
 * before they read the page. What the mocks return is set before each test and reset after it.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of, Subject, throwError } from 'rxjs';
import { BadRequestError } from '../../base/errors/errors';
import { Overlays } from '../../base/feedback/overlays';
import { ToastService } from '../../base/feedback/toast-service';
import { fillStorage } from '../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../core/storage/storage-helper';
import { EmailAddressesFormModel } from '../record/email-addresses-form-model';
import { EmailAddressesFormComponent } from './email-addresses-form-component';
import { PortalEmailService } from './portal-email-service';

const service = { emailVerified$: new Subject<boolean | null>(), sendEmailVerification: vi.fn() };
const overlays = { openModal: vi.fn(), closeToasts: vi.fn() };
const toasts = { warn: vi.fn() };
/**
 * Catches errors that the component passes on instead of explaining them in a toast, such as the
 * "Offline" one below.
 */
const told = vi.spyOn(window, 'reportError');

async function show(inputs: Record<string, unknown> = {}) {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: PortalEmailService, useValue: service },
      { provide: Overlays, useValue: overlays },
      { provide: ToastService, useValue: toasts },
    ],
  });
  // The stored portal address equals the "Portal" entry below, so the form starts with an address
  // that hasn't been changed.
  const storage = fillStorage({}, [StorageHelper.portalUserEmailKey, 'eva@example.com']);
  const model = new EmailAddressesFormModel(false, storage);
  model.updateData(
    [
      { type: 'Home', emailAddress: 'eva.rossi@home.example' },
      { type: 'Work', emailAddress: 'Eva@clinic.example' },
      { type: 'Portal', emailAddress: 'eva@example.com' },
    ],
    false,
  );
  const fixture = TestBed.createComponent(EmailAddressesFormComponent);
  // The model is set first because emailForm is a required input; a test's own inputs follow and
  // could replace it.
  for (const [name, value] of Object.entries({ emailForm: model, ...inputs })) {
    fixture.componentRef.setInput(name, value);
  }
  await fixture.whenStable();
  const page = fixture.nativeElement as HTMLElement;
  // Either one is null when the inputs hide it, despite the casts below; a test that hides them
  // must look in the page instead.
  const [field, button] = ['kpt-field:last-of-type ion-input', 'form > ion-button'].map((part) =>
    page.querySelector(part),
  );
  return { fixture, model, page, field: field as HTMLIonInputElement, button: button as HTMLIonButtonElement };
}

beforeEach(() => {
  told.mockReturnValue();
  service.sendEmailVerification.mockReturnValue(of(undefined));
  overlays.openModal.mockResolvedValue(undefined);
});
afterEach(() => {
  // This also drops the return values, which is why beforeEach sets them again each time.
  vi.resetAllMocks();
});

it('offers the other addresses that fit what is typed', async () => {
  const { fixture, model, page, field } = await show();
  const offers = async (typed: string) => {
    field.dispatchEvent(new CustomEvent('ionInput', { detail: { value: typed } }));
    await fixture.whenStable();
    return [...page.querySelectorAll('ion-item')].map(({ textContent }) => textContent.trim());
  };
  // The typed text is trimmed and lowercased to "eva", which both addresses contain once they are
  // lowercased too. The portal address would fit as well but is never offered.
  expect(await offers(' EVA')).toEqual(['eva.rossi@home.example', 'Eva@clinic.example']);
  expect(await offers('clinic')).toEqual(['Eva@clinic.example']);
  page.querySelector('ion-item')?.click();
  await fixture.whenStable();
  expect([model.controls.portalEmail.value, page.querySelector('ion-item')]).toEqual(['Eva@clinic.example', null]);
  // A blank is trimmed to an empty text, which every address contains, so it must be handled on
  // its own to offer nothing.
  expect(await offers(' ')).toEqual([]);
});

it.each([
  [new BadRequestError(), 1, 0],
  [new Error('Offline'), 0, 1],
])('says why no code could be sent, and is usable again: %s', async (error, warnings, failures) => {
  const { model, button } = await show({ hideNonPortalEmails: true });
  service.sendEmailVerification.mockReturnValue(throwError(() => error));
  button.click();
  // throwError fails during the click itself, so the counts can be read without waiting.
  expect([toasts.warn, told].map(({ mock }) => mock.calls.length)).toEqual([warnings, failures]);
  expect(overlays.openModal).not.toHaveBeenCalled();
  const { portalEmail, homeEmail } = model.controls;
  expect([portalEmail.enabled, homeEmail.enabled]).toEqual([true, false]); // the hidden address stays disabled
});

it('sends one code at a time, to an address only', async () => {
  const { fixture, model, button } = await show();
  // A Subject keeps the first request open, so that the second call finds it still running.
  const answer = new Subject();
  service.sendEmailVerification.mockReturnValue(answer);
  void fixture.componentInstance.verifyPortalEmail();
  void fixture.componentInstance.verifyPortalEmail();
  answer.next(undefined);
  answer.complete();
  void fixture.componentInstance.verifyPortalEmail(); // the page for the code hasn't opened yet
  expect(service.sendEmailVerification.mock.calls).toEqual([['eva@example.com']]);
  // A disabled group doesn't count as valid, so it is enabled first. The address is then valid
  // because it may be empty, yet there is nothing to send a code to, and the button must stay
  // disabled.
  model.formGroup.enable();
  model.portalEmailRequired = false;
  model.controls.portalEmail.setValue('');
  await fixture.whenStable();
  expect([model.formGroup.valid, button.disabled]).toEqual([true, true]);
});

it('keeps an address that was verified here until the changes are discarded', async () => {
  const { fixture, model, page, field, button } = await show({ delayDismissInputCodeModalMs: 500 });
  // Gives two facts: whether the field is locked, and whether the button for verifying is shown.
  const state = async () => {
    await fixture.whenStable();
    return [field.readonly, page.querySelector('form > ion-button') !== null];
  };
  const open = [false, true];
  button.click();
  expect(overlays.openModal.mock.calls[0]?.[1]).toEqual({ portalEmail: 'eva@example.com', delayDismissMs: 500 });
  // A code given up ends the wait of the first click. The second click below has to start a wait
  // of its own.
  service.emailVerified$.next(false);
  expect(await state()).toEqual(open);

  button.click();
  service.emailVerified$.next(true);
  expect(await state()).toEqual([true, false]);
  expect(page.textContent).toContain('EMAIL_VERIFIED');

  // Together these two lines stand for discarding the changes: the mark of a fresh verification
  // goes, while the address itself still counts as verified. So the field is unlocked at once, and
  // the button comes back only with another address.
  model.isChangedEmailVerified = false;
  model.updatePortalEmail('eva@example.com', true);
  expect((await state())[0]).toBe(false);
  model.controls.portalEmail.setValue('other@example.com');
  expect(await state()).toEqual(open);
});

it('waits for no code when it is gone', async () => {
  const { fixture, model, button } = await show();
  button.click();
  // Destroying the form must end its wait for the code; otherwise the next line would still change
  // the model.
  fixture.destroy();
  service.emailVerified$.next(true);
  expect(model.isChangedEmailVerified).toBe(false);
});

it('leaves out of the form what it hides', async () => {
  const { fixture, model, page } = await show({ hideNonPortalEmails: true, hidePortalEmail: true });
  expect([model.formGroup.disabled, page.querySelectorAll('ion-input').length]).toEqual([true, 0]);
  fixture.componentRef.setInput('hideNonPortalEmails', false);
  await fixture.whenStable();
  const { homeEmail, workEmail, portalEmail } = model.controls;
  // Only the changed input is applied, so the portal address keeps its disabled state from the
  // start.
  expect([homeEmail.enabled, workEmail.enabled, portalEmail.enabled]).toEqual([true, true, false]);
  expect(page.querySelectorAll('ion-input').length).toBe(2);
});
