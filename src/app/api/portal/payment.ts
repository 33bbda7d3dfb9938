import type { AppointmentDto } from './appointment';
import type { PaymentCardDto } from './card';

export interface PaymentRequestDto {
  /** In US dollars. */
  amount: number;
  paymentCardDetails: PaymentCardDto;
  /** Absent when the patient pays the balance. */
  appointment?: AppointmentDto;
}

export interface PaymentResultDto {
  /** Of the new receipt. */
  rid: number;
  appointmentRid?: number | null;
}
