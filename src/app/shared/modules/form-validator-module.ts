import { FormValidatorDirective } from '../forms/form-validator-directive';

/** For forms that say what is wrong with a field. */
export const FormValidatorModule = [FormValidatorDirective] as const;
