// The requests of the three steps by which a patient gets an account.

export interface AccessCodeRequest {
  code: string;
  deviceId: string;
}

export interface DobCheckRequest {
  /** ISO 8601 */
  birthDate: string;
  deviceId: string;
}

export interface AccountSetupRequest {
  password: string;
  confirmPassword: string;
  birthDate: string;
}
