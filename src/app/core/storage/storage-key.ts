/** What a stored value belongs to, which decides the name under which it is stored. */
export const StorageGroup = {
  /** One patient: several may use this phone. */
  User: 'user',
  Practice: 'practice',
  /** One session. In a browser each tab has its own. */
  CurrentUser: 'current-user',
  /** This installation of the app, whoever uses it. */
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
