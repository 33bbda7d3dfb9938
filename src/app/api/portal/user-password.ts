/** Asks for a link by which a forgotten password can be replaced. */
export interface PasswordResetRequest {
  userName: string;
  email: string;
  recaptchaToken: string;
}

/** The new password of somebody who came by such a link. */
export interface NewPasswordRequest {
  password: string;
}

/** The new password of somebody who is signed in. */
export interface ChangePasswordRequest {
  newPassword: string;
  confirmPassword: string;
}
