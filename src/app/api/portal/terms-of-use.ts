export interface TermsOfUseDto {
  uid: string;
  /** Where the document is. */
  contentLink: string;
  /** The user has accepted these terms. */
  isConfirmed: boolean;
}

export interface AcceptTermsOfUseRequest {
  termsOfUseUid: string;
}
