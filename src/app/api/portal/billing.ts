// Amounts are in US dollars.

/** What the patient owes, and for how long. */
export interface PatientBalancesDto {
  /** The balance due. */
  patientBalance: number;
  // Its parts; one that comes to nothing may be missing:
  unbilledBalance?: number | null;
  under31DaysBalance?: number | null;
  under61DaysBalance?: number | null;
  under91DaysBalance?: number | null;
  under121DaysBalance?: number | null;
  over120DaysBalance?: number | null;
}

export interface BillingSummaryDto {
  statements?: StatementDto[] | null;
  // What the practice writes to its patients about their bills:
  standardMessage?: string | null;
  dunningNote?: string | null;
  footerMessage?: string | null;
  lastReceipt?: PaymentReceiptDto | null;
}

export interface StatementDto {
  rid: number;
  name: string;
  date: string;
}

export interface StatementBundleDto {
  fileName: string;
}

export interface PaymentReceiptDto {
  rid: number;
  /** When it was paid. */
  timeRecordAdded: string;
  amount: number;
  /** Whether the payment counts towards the balance; until then it is pending. */
  wasApplied: boolean;
  autoPayAuthorizationCode?: string | null;
  autoPayLast4CCNumber?: string | null;
}

/** Who pays, and where their bills go. */
export interface BillingDetailsDto {
  preferredName?: string | null;
  firstName?: string | null;
  lastName?: string | null;
  address?: string | null;
  address2?: string | null;
  city?: string | null;
  /** Two letters. */
  state?: string | null;
  zipCode?: string | null;
  email?: string | null;
}

export interface PatientBillingInfoDto {
  patientBillingInformation?: BillingDetailsDto | null;
  guarantorBillingInformation?: BillingDetailsDto | null;
}
