/** What the patient's practice offers and asks for. */
export interface PracticeConfigurationDto {
  practiceName: string;
  /** The practice's web portal; what follows the last "/" names the practice there. */
  portalUrl?: string | null;
  showBalances?: boolean;
  /** Whether patients can pay by card. */
  showOnlineBillPay?: boolean;
  autoCopayOn?: boolean;
  /** Whether patients can pay without an appointment or a statement. */
  allowStandalonePayments?: boolean;
  hasAutoCC?: boolean;
  hasBilling?: boolean;
  requireInsuranceInformation?: boolean;
  requireCreditCardInformation?: boolean;
  allowCanadianAddresses?: boolean;
  enableSelfCheckIn?: boolean;
  requirePaymentForSelfCheckIn?: boolean;
  hasRequestAppointments?: boolean;
  includePronounsAndGenderIdentity?: boolean;
  /** Onboarding leaves out what the patient has answered elsewhere. */
  skipPreviouslyCompletedFields?: boolean;
  /** -1: every provider may hold video visits; else only those on the practice's list. */
  allowedTelehealthProviders?: number;
}

/** Names of states and provinces by their codes. */
export type GeographyData = Record<string, string>;
