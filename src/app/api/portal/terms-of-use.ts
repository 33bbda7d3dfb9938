export interface TermsOfUseDto {
  uid: string;
  contentLink: string;
  /** The user has accepted these terms. */
  isConfirmed: boolean;
}

export interface AcceptTermsOfUseRequest {
  termsOfUseUid: string;
}
