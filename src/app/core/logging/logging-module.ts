import { ErrorHandler, NgModule } from '@angular/core';
import { AppLogger } from './app-logger';
import { GlobalErrorHandler } from './global-error-handler';
import { LoggingService } from './logging-service';

/** Sends log calls to the practice's server, and logs errors that nobody catches. */
@NgModule({
  providers: [
    { provide: AppLogger, useExisting: LoggingService },
    { provide: ErrorHandler, useClass: GlobalErrorHandler },
  ],
})
export class LoggingModule {}
