/** The access token of the portal service and the token that renews it. */
export interface UserApiToken {
  token: string;
  refreshToken: string;
}

/** How a token is renewed: by the refresh token alone, or after the phone has recognised its owner. */
export const TokenType = { Refresh: 'Refresh', Face: 'Face', Finger: 'Finger', Biometric: 'Biometric' } as const;
export type TokenType = (typeof TokenType)[keyof typeof TokenType];

/** Collected bit by bit while somebody signs in. */
export interface PreLoginDto {
  email?: string;
  password?: string;
  /** The same as `email`. */
  userName?: string;
  /** The practice of this user's earlier sign-in on the device. */
  clientId?: number;
  deviceId?: string;
}

export interface LoginResultDto {
  portalEmail: string;
  userApiToken: UserApiToken;
  patientAccounts: PatientAccountSummary[] | null;
}

/** One patient whose record the signed-in user may open. */
export interface PatientAccountSummary {
  patientUid: string;
  preferredName?: string | null;
  firstName: string;
  lastName: string;
  clientId: number;
  practiceName: string;
  /** Only where the user acts for the patient, as guardian or guarantor. */
  associatedPatientRoleId?: string | null;
  accessExpirationDate?: string | null;
}

export interface RefreshTokenRequest {
  refreshToken: string;
  type: TokenType;
}

export interface SelectAccountRequest {
  patientUid: string;
  /** Only when the device signs in by face or finger. */
  tokenType?: TokenType;
}

export interface EmailLoginTokenRequest {
  email: string;
  deviceId: string;
}

export interface GuestTokenRequest {
  linkId: string;
  routeName: string;
  guestId: string;
}

export interface ResetPasswordTokenRequest {
  key: string;
  routeName: string;
}

/** What is known of a practice before anybody signs in. */
export interface PatientPortalInfoDto {
  /** The practice's name. */
  homeHeader: string;
}
