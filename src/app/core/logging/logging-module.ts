import { ErrorHandler, NgModule } from '@angular/core';
import { AppLogger } from './app-logger';
import { GlobalErrorHandler } from './global-error-handler';
import { LoggingService } from './logging-service';

/** Every log call reaches the practice's server, and every error that nobody catches is logged. */
@NgModule({
  providers: [
    { provide: AppLogger, useExisting: LoggingService },
    { provide: ErrorHandler, useClass: GlobalErrorHandler },
  ],
})
export class LoggingModule {}
