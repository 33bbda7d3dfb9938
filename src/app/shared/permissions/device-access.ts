/** Something that the phone's owner may refuse the app. */
export interface DeviceAccess {
  /** Never asks. */
  isGranted(): Promise<boolean>;
  /** The system asks its owner, unless it knows the answer. */
  request(): Promise<unknown>;
}
