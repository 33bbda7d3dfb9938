import type { BillingDetailsDto } from './billing';

/** A payment card. Its number stays with the card processor; the token stands for it. */
export interface PaymentCardDto {
  /** Absent, or the empty GUID, until the card is on file. */
  id?: string;
  patientRid?: number | undefined;
  /** The name that the patient gives the card. */
  label: string;
  token: string;
  /** "MMYY" */
  expirationDate: string;
  last4Digits: string;
  /** Some cards on file have none. */
  billingDetails?: BillingDetailsDto | null;
  includeInPortal: boolean;
  /** Whether copays are taken from this card automatically; null means no. */
  selectedForAutoCopayPlan: boolean | null;
}

export interface CardOnFile extends PaymentCardDto {
  id: string;
}

export interface AutoCopayPlanDto {
  lastPaymentFailed?: boolean;
}
