/** A permission that the patient can refuse the app. */
export interface DeviceAccess {
  /** Doesn't ask the patient. */
  isGranted(): Promise<boolean>;
  /** Makes the phone ask the patient, unless they have answered before. */
  request(): Promise<unknown>;
}
