/** A patient's choice about signing in by face or finger. */
export interface BiometricSetup {
  patientRid?: number | undefined;
  useBiometric: boolean;
  username: string;
}
