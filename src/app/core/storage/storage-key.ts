/** Whose a value is. Decides the name under which it is stored. */
export const StorageGroup = {
  /** One patient's: several may use this phone. */
  User: 'user',
  Practice: 'practice',
  /** The session's, in a browser that of one tab; deleted when signing out. */
  CurrentUser: 'current-user',
  /** The installation's, whoever uses it. */
  Device: 'device',
} as const;
export type StorageGroup = (typeof StorageGroup)[keyof typeof StorageGroup];

/** The name and type of a stored value. */
export interface StorageKey<T = unknown> {
  readonly name: string;
  readonly group: StorageGroup;
  readonly isForgottenAtSignOut?: boolean;
  readonly type?: T;
}
