/** One entry of the log that tells afterwards how a visit went. */
export interface TelehealthEventRecord {
  name: string;
  attributes: Record<string, unknown>;
  additional: unknown[];
}
