import type { NavController } from '@ionic/angular/nav-controller';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { appRoutePaths } from '../../../core/routes/app-route-paths';

/** What the payment page finds in the router's state when it opens for an appointment. */
export interface PaymentPageState {
  /** The amount that it proposes, in US dollars. */
  patientResponsibility: number;
  appointmentAcceptPayment: boolean;
  appointmentCustomId: string;
  /** The patient pays to check in, and is not asked for a review now. */
  isPaywallProcess: boolean;
}

/**
 * Opens the payment page for what the patient owes for an appointment, which goes along as the navigation's `info`:
 * the list may be loaded again before the page is there, and the id finds nothing then.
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
