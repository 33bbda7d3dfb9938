export const ClientLogLevel = { INFO: 'INFO', WARN: 'WARN', ERROR: 'ERROR', OFF: 'OFF' } as const;
export type ClientLogLevel = (typeof ClientLogLevel)[keyof typeof ClientLogLevel];

/** An error that a phone reports to the practice's service. */
export interface ClientLogRecord {
  level: ClientLogLevel;
  message: string;
  stackTrace: string;
  fileName: string;
  lineNumber: string;
  timestamp: string;
  // Only for a failed request, each as text:
  requestHeaders?: string;
  responseHeaders?: string;
  error?: string;
  status?: string;
  statusText?: string;
  url?: string;
}
