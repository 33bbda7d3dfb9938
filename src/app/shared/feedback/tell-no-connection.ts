import { HttpErrorResponse } from '@angular/common/http';
import type { TranslateService } from '@ngx-translate/core';
import { catchError, type MonoTypeOperatorFunction, TimeoutError } from 'rxjs';
import { TitledError } from '../../core/errors/errors';

/** The app's error handler has no words for a request without an answer. Whoever tapped a button and waits needs some. */
export function tellNoConnection<T>(translate: TranslateService): MonoTypeOperatorFunction<T> {
  return catchError((failure: unknown) => {
    const isUnanswered =
      failure instanceof TimeoutError || (failure instanceof HttpErrorResponse && failure.status === 0);
    throw isUnanswered ? new TitledError('', translate.instant('login.NO_CONNECTION') as string) : failure;
  });
}
