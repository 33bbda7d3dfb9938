export interface CheckInAvailability {
  visible: boolean;
  disabled: boolean;
  requirePayment: boolean;
  /** Also true if the practice has no self check-in. */
  checkedIn: boolean;
  allowCheckIn?: boolean;
}

export const defaultCheckInAvailability: CheckInAvailability = {
  visible: false,
  disabled: false,
  requirePayment: false,
  checkedIn: false,
};
