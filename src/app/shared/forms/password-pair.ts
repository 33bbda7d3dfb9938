import { type FormControl, FormGroup, Validators } from '@angular/forms';
import { requiredValidator } from './control-validators';
import { MatchValueValidator } from './match-value-validator';
import { PasswordStrengthValidator } from './password-strength-validator';
import { textControl } from './text-control';

const longest = Validators.maxLength(40);

/** A new password, typed twice. Services differ in the name of the first field; the second one shows `mismatch`. */
export function passwordPair<Name extends string>(
  firstName: Name,
  mismatch: string,
): FormGroup<Record<Name | 'confirmPassword', FormControl<string>>> {
  const password = textControl('', requiredValidator, longest, PasswordStrengthValidator.create());
  const confirmPassword = textControl('', requiredValidator, longest);
  const controls = { [firstName]: password, confirmPassword } as Record<Name | 'confirmPassword', typeof password>;
  return new FormGroup(controls, MatchValueValidator.create(password, confirmPassword, mismatch));
}
