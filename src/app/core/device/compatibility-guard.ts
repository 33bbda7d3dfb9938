import { inject, Injectable } from '@angular/core';
import type { CanActivate, CanMatch } from '@angular/router';
import { catchError, map, type Observable, of, switchMap, timeout } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { AppService } from '../updates/app-service';
import { CompatibilityChecker } from './compatibility-checker';
import { openUnsupportedVersionWarning, resetCompatibilityNoticeState } from './compatibility-notices';

/** How long a patient on the way into a visit waits for the versions. */
const timeoutMs = 5000;

/** Keeps phones with too old a system out of video visits. */
@Injectable({ providedIn: 'root' })
export class CompatibilityGuard implements CanActivate, CanMatch {
  private readonly app = inject(AppService);
  private readonly checker = inject(CompatibilityChecker);
  private readonly overlays = inject(Overlays);

  canActivate(): Observable<boolean> {
    resetCompatibilityNoticeState();
    return this.app.getCompatibilityValue$().pipe(
      timeout(timeoutMs),
      catchError(() => of(null)), // without an answer the visit opens
      switchMap((versions) => this.checker.shouldUpdateVersion(versions?.minimumBrowserOSVersion)),
      map((isTooOld) => {
        if (isTooOld) openUnsupportedVersionWarning(this.overlays);
        return !isTooOld;
      }),
      catchError(() => of(false)),
    );
  }

  canMatch(): boolean {
    return true;
  }
}
