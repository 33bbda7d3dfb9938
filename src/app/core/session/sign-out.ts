import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import {
  AsyncSubject,
  defer,
  from,
  map,
  NEVER,
  type Observable,
  of,
  Subject,
  Subscription,
  switchMap,
  tap,
} from 'rxjs';
import { withLoader } from '../../base/feedback/with-loader';
import { DeviceBiometrics } from '../biometrics/device-biometrics';
import { appRoutePaths } from '../routes/app-route-paths';
import { ForeignForm } from './foreign-form';
import { FreshStart } from './fresh-start';
import { PracticeConfigService } from './practice-config-service';
import { SessionTokens } from './session-tokens';
import { TokenRefresh } from './token-refresh';

/** Ends the session, and deletes what `StorageHelper` marks `untilSignOut`. */
@Injectable({ providedIn: 'root' })
export class SignOut {
  private readonly biometrics = inject(DeviceBiometrics);
  private readonly foreignForm = inject(ForeignForm);
  private readonly freshStart = inject(FreshStart);
  private readonly navigation = inject(NavController);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly router = inject(Router);
  private readonly tokenRefresh = inject(TokenRefresh);
  private readonly tokens = inject(SessionTokens);

  /** Emits when a sign-out begins. A sign-in that is under way then stops. */
  readonly begun$ = new Subject<void>();
  private running = Subscription.EMPTY;
  private result$: AsyncSubject<null> | undefined;

  get isAtLogin(): boolean {
    const { url } = this.router;
    return url === appRoutePaths.login || url.includes(`${appRoutePaths.login}?code=`);
  }

  get isUnderWay(): boolean {
    return this.result$ !== undefined;
  }

  /** Starts a sign-out in place of a running one, whose subscribers get this one's end. */
  start(shouldNavigate: boolean): Observable<null> {
    const result$ = (this.result$ ??= new AsyncSubject());
    const forget = () => {
      this.result$ = undefined;
    };
    this.begun$.next();
    this.running.unsubscribe();
    this.running = this.process(shouldNavigate)
      .pipe(tap({ complete: forget, error: forget }))
      .subscribe(result$);
    return result$.asObservable();
  }

  process(shouldNavigate: boolean): Observable<null> {
    const cleanUp = this.tokenRefresh.beforeSignOut(this.cleanUp());
    const steps = shouldNavigate
      ? cleanUp.pipe(
          withLoader(),
          switchMap(() => this.showLogin()),
        )
      : cleanUp;
    return steps.pipe(map(() => null));
  }

  private cleanUp(): Observable<unknown> {
    return defer(() => {
      this.practiceConfig.reset();
      this.biometrics.forgetSecret();
      if (this.tokens.areStored()) this.tokens.forget();
      else this.tokens.forgotten$.next(); // for a page that was kept while another one of this tab ended the session
      this.tokens.loggedInStatus$.next(false);
      // Never completes if the app restarts: a page opened now would be lost.
      return this.foreignForm.isOpen$.value
        ? from(this.freshStart.at(appRoutePaths.login)).pipe(switchMap(() => NEVER))
        : of(null);
    });
  }

  private showLogin(): Promise<boolean> {
    // Changes the query, or nothing would happen if the sign-in page is open already.
    return this.navigation.navigateRoot(
      this.isAtLogin ? `${appRoutePaths.login}?timestamp=${String(Date.now())}` : appRoutePaths.login,
    );
  }
}
