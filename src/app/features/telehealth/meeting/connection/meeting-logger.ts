/*
 * Makes the logger for the meeting library, with a level taken from the environment.
 */
import { inject, InjectionToken } from '@angular/core';
import { ConsoleLogger, type Logger, LogLevel } from 'amazon-chime-sdk-js';
import { EnvironmentToken } from '../../../../core/config/environment';

/**
 * The setting is an index: 1 gives INFO, and a number outside the list gives ERROR.
 */
const levels = [LogLevel.DEBUG, LogLevel.INFO, LogLevel.WARN, LogLevel.ERROR, LogLevel.OFF];

export const MeetingLogger = new InjectionToken<Logger>('MeetingLogger', {
  providedIn: 'root',
  factory: () =>
    new ConsoleLogger('Chime Logs', levels[inject(EnvironmentToken).TELEHEALTH_LOG_LEVEL] ?? LogLevel.ERROR),
});
