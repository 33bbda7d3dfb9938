import type { AppEnvironment } from './environment';

/** The settings kept on this device: once saved, they hold every key of the environment. */
export interface AppSettings extends AppEnvironment {
  /** Milliseconds since 1970; absent after a reset. */
  lastUpdated?: number;
}
