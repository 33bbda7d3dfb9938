/** Asks for a link by which a forgotten password can be replaced. */
export interface PasswordResetRequest {
  userName: string;
  email: string;
  recaptchaToken: string;
}

/** The new password of somebody who has opened the link for a forgotten password. */
export interface NewPasswordRequest {
  password: string;
}

/** The new password of somebody who is signed in. */
export interface ChangePasswordRequest {
  newPassword: string;
  confirmPassword: string;
}
