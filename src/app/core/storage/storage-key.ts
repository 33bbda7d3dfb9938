/** Decides under which name a value is stored, and so whose it is. */
export const StorageGroup = {
  /** One patient's; several patients may use the same phone. */
  User: 'user',
  Practice: 'practice',
  /** The session's, and in a browser the tab's; gone after signing out. */
  CurrentUser: 'current-user',
  /** The installation's. */
  Device: 'device',
} as const;
export type StorageGroup = (typeof StorageGroup)[keyof typeof StorageGroup];

/** One value that the device keeps, and what type it has. */
export interface StorageKey<T = unknown> {
  readonly name: string;
  readonly group: StorageGroup;
  readonly isForgottenAtSignOut?: boolean;
  readonly type?: T;
}
