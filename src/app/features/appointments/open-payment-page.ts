import type { NavController } from '@ionic/angular/nav-controller';
import type { AppointmentDto } from '../../api/portal/appointment';
import { appRoutePaths } from '../../core/routes/app-route-paths';

/** What the payment page finds in the router's state when it opens for an appointment. */
export interface PaymentPageState {
  /** The proposed amount, in US dollars. */
  patientResponsibility: number;
  appointmentAcceptPayment: boolean;
  appointmentCustomId: string;
  /** Whether the patient pays in order to check in. */
  isPaywallProcess: boolean;
}

/**
 * Opens the payment page for an appointment, handed over as the navigation's `info`: its id is only valid until the
 * list is loaded again.
 */
export function openPaymentPage(navigation: NavController, appointment: AppointmentDto): Promise<boolean> {
  const { patientResponsibility = 0, appointmentCustomId } = appointment;
  const state: PaymentPageState = {
    patientResponsibility,
    appointmentAcceptPayment: true,
    appointmentCustomId,
    isPaywallProcess: true,
  };
  return navigation.navigateForward(appRoutePaths.payment, { state, info: appointment });
}
