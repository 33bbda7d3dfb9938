import { PasswordComponent } from '../widgets/password-component';

/** For passwords. */
export const PasswordModule = [PasswordComponent] as const;
