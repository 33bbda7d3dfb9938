/**
 * Describes an error between the monitor that fills in the record and the sender that uploads it.
 * Line number and status are texts, and the optional fields are filled only for a failed request.
 */
export const LevelEnum = { Info: 'Info', Warning: 'Warning', Error: 'Error' } as const;
export type LevelEnum = (typeof LevelEnum)[keyof typeof LevelEnum];

/** An error that waits on the phone to be uploaded. */
export interface ServerLogRecord {
  readonly level: LevelEnum;
  readonly message: string;
  readonly stackTrace: string;
  readonly fileName: string;
  readonly lineNumber: string;
  readonly timestamp: Date;
  readonly requestHeaders?: string;
  readonly responseHeaders?: string;
  readonly error?: string;
  readonly status?: string;
  readonly statusText?: string;
  readonly url?: string;
}
