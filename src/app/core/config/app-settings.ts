import type { AppEnvironment } from './environment';

/** The settings of this device. Only those that differ from the built-in ones are stored. */
export interface AppSettings extends AppEnvironment {
  /** Milliseconds since 1970; absent after a reset. */
  lastUpdated?: number;
}
