/** From lowest to highest. Events below the configured level aren't logged. */
export const LogLevel = { TRACE: 0, DEBUG: 1, INFO: 2, LOG: 3, WARN: 4, ERROR: 5, FATAL: 6, OFF: 7 } as const;
export type LogLevel = (typeof LogLevel)[keyof typeof LogLevel];
