import type { IRetryPolicy } from '@microsoft/signalr';
import { secondsToMs } from '../../../shared/helpers/time-helpers';

const maxRetryAttempts = 6;
const maxDelayMs = 120_000;

/** When a lost line is tried again: after 1, 2, 4 … 32 seconds, then no more. */
export const reconnectPolicy: IRetryPolicy = {
  nextRetryDelayInMilliseconds: ({ previousRetryCount }) =>
    previousRetryCount < maxRetryAttempts ? Math.min(secondsToMs(2 ** previousRetryCount), maxDelayMs) : null,
};
