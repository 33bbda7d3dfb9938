/** What a patient can do about the check-in of an appointment now. */
export interface CheckInAvailability {
  visible: boolean;
  disabled: boolean;
  requirePayment: boolean;
  /** Or there is nothing to check in to. */
  checkedIn: boolean;
  allowCheckIn?: boolean;
}

export const defaultCheckInAvailability: CheckInAvailability = {
  visible: false,
  disabled: false,
  requirePayment: false,
  checkedIn: false,
};
