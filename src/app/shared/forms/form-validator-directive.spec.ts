import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormArray, FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { Subject } from 'rxjs';
import { FormValidatorDirective } from './form-validator-directive';
import { MatchValueValidator } from './match-value-validator';

const errorMessage = 'errorMessage';

@Component({
  selector: 'kpt-test-form',
  imports: [FormValidatorDirective, ReactiveFormsModule],
  template: `<form kptFormValidator [formGroup]="form"></form>`,
})
class TestFormComponent {
  readonly answer = new Subject<{ taken: { message: string } } | null>();
  readonly password = new FormControl('one');
  readonly confirmation = new FormControl('two');
  readonly row = new FormControl('', Validators.required);
  readonly silent = new FormControl('', () => ({ unknown: true }));
  readonly email = new FormControl('a', { asyncValidators: () => this.answer });
  readonly passwords = new FormGroup(
    { password: this.password, confirmation: this.confirmation },
    MatchValueValidator.create(this.password, this.confirmation),
  );
  readonly form = new FormGroup({
    passwords: this.passwords,
    rows: new FormArray([this.row]),
    silent: this.silent,
    email: this.email,
  });
}

it('keeps the text of each invalid field up to date', async () => {
  const fixture = TestBed.createComponent(TestFormComponent);
  await fixture.whenStable();
  const { confirmation, email, answer, form, passwords, password, row, silent } = fixture.componentInstance;
  expect(confirmation.getError(errorMessage)).toBe('Value should be matched');
  expect(row.getError(errorMessage)).toBe('This field is required');
  expect(silent.errors).toEqual({ unknown: true });

  password.setValue('two');
  expect([confirmation.errors, passwords.valid]).toEqual([null, true]);
  row.setValue('filled in');
  expect(row.errors).toBeNull();

  email.setValue('b');
  expect(email.errors).toBeNull();
  answer.next({ taken: { message: 'Taken' } });
  answer.complete();
  expect(email.getError(errorMessage)).toBe('Taken');
  expect(form.valid).toBe(false);
});
