/*
 * Checks when a field shows its error and when it holds it back, with real focus and keys in a
 * form of four fields. `open` builds the form and returns helpers to move the focus and to read
 * the errors. Each test is one long session, so a step depends on the text and the focus left by
 * those before it.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateService } from '@ngx-translate/core';
import { page, userEvent } from 'vitest/browser';
import { minLengthValidator, requiredValidator } from '../forms/control-validators';
import { EmailValidator } from '../forms/email-validator';
import { FormValidatorDirective } from '../forms/form-validator-directive';
import { passwordPair } from '../forms/password-pair';
import { FieldComponent } from './field-component';
import { PasswordComponent } from './password-component';
import { SelectComponent } from './select-component';

@Component({
  imports: [FieldComponent, FormValidatorDirective, IonInput, PasswordComponent, ReactiveFormsModule, SelectComponent],
  template: `
    <form kptFormValidator [formGroup]="form">
      <kpt-field label="E-mail"><ion-input formControlName="email" /></kpt-field>
      <kpt-field label="Providers"><kpt-select selectMultiple [control]="form.controls.providers" /></kpt-field>
      <kpt-field label="Password"><kpt-password [control]="passwords.password" /></kpt-field>
      <kpt-field label="Again"><kpt-password [control]="passwords.confirmPassword" /></kpt-field>
    </form>
  `,
})
class HostComponent {
  /**
   * Every control here is invalid or incomplete at first except the pair's comparison, so a silent
   * form shows that errors are held back, not that there are none.
   */
  readonly form = new FormGroup({
    email: new FormControl('', [requiredValidator, EmailValidator.create()]),
    providers: new FormControl<number[]>([], minLengthValidator(1, 'Choose one')),
    passwords: passwordPair('password', 'They differ'),
  });
  readonly passwords = this.form.controls.passwords.controls;
}

async function open() {
  TestBed.configureTestingModule({
    providers: [provideIonicAngular({ mode: 'ios', animated: false, useSetInputAPI: true }), provideTranslateService()],
  });
  const fixture = TestBed.createComponent(HostComponent);
  await fixture.whenStable();
  const fields = [...(fixture.nativeElement as HTMLElement).querySelectorAll('kpt-field')];
  /** The errors below the fields, from the first to the last. */
  const texts = async () => {
    // Errors are drawn by change detection, so reading them without this wait could give the state
    // before the last key.
    await fixture.whenStable();
    return fields.map((field) => field.querySelector('.error')?.textContent);
  };
  // Going to one field also leaves the one that had the focus, which is what the tests are after.
  const goTo = (name: string) => page.getByRole('textbox', { name }).click();
  return { form: fixture.componentInstance.form, texts, goTo };
}

it('blames nobody who types, nor for a field that waits', async () => {
  const { form, texts, goTo } = await open();
  // The e-mail is required, but an empty field that nobody has left stays silent.
  expect(await texts()).toEqual(['', '', '', '']);
  await goTo('E-mail');
  await userEvent.keyboard('eva');
  expect(await texts()).toEqual(['', '', '', '']);
  await goTo('Password');
  // Leaving "eva" shows its error. Providers lies between the two fields but was never visited, so
  // it isn't blamed.
  expect(await texts()).toEqual(['Invalid email format', '', '', '']);

  await goTo('E-mail');
  await userEvent.keyboard('{End}@example');
  // "eva@example" is still invalid, so the error already shown stays while the user corrects it.
  expect((await texts())[0]).toBe('Invalid email format');
  await userEvent.keyboard('.com');
  expect((await texts())[0]).toBe('');
  // The comma makes the address invalid again, but a new error has to wait until the field is
  // left.
  await userEvent.keyboard(',');
  expect((await texts())[0]).toBe('');
  await goTo('Password');
  // Password was left empty on the way back to E-mail, so it now says that it is required.
  expect(await texts()).toEqual(['Invalid email format', '', 'This field is required', '']);

  form.reset();
  expect((await texts())[0]).toBe('');
  // Values set by code are judged at once, since nobody is typing. The reset before each makes the
  // control untouched again.
  for (const email of ['from a record', 'none']) {
    form.reset();
    form.patchValue({ email });
    expect((await texts())[0]).toBe('Invalid email format');
  }
});

it('tells that two passwords differ when one of them was left, or Enter pressed', async () => {
  const { texts, goTo } = await open();
  await goTo('Password');
  await userEvent.keyboard('Passw');
  // The button belongs to the same field, so pressing it doesn't count as leaving the password
  // half typed.
  await page.getByRole('button', { name: 'app.SHOW_PASSWORD' }).first().click();
  expect((await texts())[2]).toBe('');
  // Goes on in the password field without a new click, so the focus must have come back from the
  // button. The password is now "Passw0rd".
  await userEvent.keyboard('0rd');
  await goTo('Again');
  await userEvent.keyboard('Passw');
  expect((await texts())[3]).toBe('');
  // Enter asks for the errors although the focus stays in the field.
  await userEvent.keyboard('{Enter}');
  expect((await texts())[3]).toBe('They differ');
  // Completes the second password to "Passw0rd"; the two agree and the error goes.
  await userEvent.keyboard('0rd');
  expect((await texts())[3]).toBe('');

  await goTo('Password');
  // The first password becomes "Passw0rds". The error belongs below the second one, and waits
  // there until this field is left.
  await userEvent.keyboard('{End}s');
  expect((await texts())[3]).toBe('');
  await userEvent.tab();
  await expect.poll(texts).toEqual(['', '', '', 'They differ']); // without a press, the form looks a moment later
});
