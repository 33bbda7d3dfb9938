/** Decides under which name a value is stored, and so whose it is. */
export const StorageGroup = {
  /** One patient's; several patients may use the same phone. */
  User: 'user',
  Practice: 'practice',
  /** The session's; gone after signing out. */
  CurrentUser: 'current-user',
  /** The installation's. */
  Device: 'device',
} as const;
export type StorageGroup = (typeof StorageGroup)[keyof typeof StorageGroup];

export interface StorageKey {
  readonly name: string;
  readonly group: StorageGroup;
}
