import { inject, Injectable, Injector } from '@angular/core';
import { Router } from '@angular/router';
import { defer, finalize, firstValueFrom, from, map, type Observable, of, Subject, switchMap, takeUntil } from 'rxjs';
import { PortalAuthenticationApi } from '../../api/portal/portal-authentication-api';
import type { TokenType } from '../../api/portal/sign-in';
import { BadRequestError, ForbiddenError, LockedError, SessionTimedOutError } from '../../base/errors/errors';
import { EmbeddedBrowserService } from '../../base/native/embedded-browser-service';
import { DeviceBiometrics } from '../biometrics/device-biometrics';
import { AppLogger } from '../logging/app-logger';
import { appRoutePaths, isVisit } from '../routes/app-route-paths';
import { StorageHelper } from '../storage/storage-helper';
import { FreshStart } from './fresh-start';
import { GuestPass } from './guest-pass';
import { SavedVisit } from './saved-visit';
import { SessionTokens } from './session-tokens';
import { UserContextService } from './user-context-service';

const refusals = [BadRequestError, ForbiddenError, LockedError, SessionTimedOutError];
const longestWaitMs = 3000;

/**
 * Exchanges the refresh token for new tokens. Each refresh token works once, so an exchange that is cut off costs the
 * session and the biometric sign-in.
 */
@Injectable({ providedIn: 'root' })
export class TokenRefresh {
  private readonly authentication = inject(PortalAuthenticationApi);
  private readonly biometrics = inject(DeviceBiometrics);
  private readonly storage = inject(StorageHelper);
  private readonly tokens = inject(SessionTokens);
  private readonly freshStart = inject(FreshStart);
  private readonly userContext = inject(UserContextService);
  private readonly savedVisit = inject(SavedVisit);
  private readonly browser = inject(EmbeddedBrowserService);
  private readonly router = inject(Router);
  private readonly injector = inject(Injector);
  private readonly logger = inject(AppLogger);

  private running: Promise<boolean> | undefined;
  private exchanging: Promise<boolean> | undefined;
  private readonly tooLate$ = new Subject<void>();
  private isSigningOut = false;
  /**
   * The address of a visit that goes on without a session. Kept after the visit, whose page says why the session has
   * ended.
   */
  private visitWithoutSession: string | undefined;

  /**
   * Renews the tokens once for all callers, even if they unsubscribe. False if the session is over or just ending.
   * Fails if the service couldn't be reached; the next call tries again.
   */
  run(type: TokenType): Observable<boolean> {
    return defer(() => {
      if (this.isSigningOut) return of(false);
      this.running ??= this.start(type).finally(() => {
        this.running = undefined;
      });
      return this.running;
    });
  }

  /** Does the same before the tokens run out: a refusal then ends nothing, because the old ones may still work. */
  runAhead(type: TokenType): Observable<boolean> {
    return defer(() => {
      if (this.isSigningOut) return of(false);
      this.exchanging ??= firstValueFrom(this.renew(type), { defaultValue: false }).finally(() => {
        this.exchanging = undefined;
      });
      return this.exchanging;
    });
  }

  exchange(type: TokenType): Observable<true> {
    return defer(() => {
      const refreshToken = this.storage.read(StorageHelper.refreshTokenKey);
      if (!refreshToken) throw new SessionTimedOutError(); // the service would refuse with the same error
      return this.authentication.v1OauthPut({ refreshToken, type }).pipe(takeUntil(this.tooLate$));
    }).pipe(
      switchMap((pair) => {
        this.tokens.store(pair);
        return this.biometrics.storeTokens();
      }),
      map(() => {
        this.tokens.loggedInStatus$.next(true);
        return true;
      }),
    );
  }

  /**
   * Lets a running exchange finish before the sign-out, within limits, and starts no other until the sign-out has
   * ended.
   */
  beforeSignOut<T>(signOut: Observable<T>): Observable<T> {
    return defer(() => {
      this.isSigningOut = true;
      return this.exchanging ? from(this.endOf(this.exchanging)) : of(null);
    }).pipe(
      switchMap(() => signOut),
      finalize(() => {
        this.isSigningOut = false;
      }),
    );
  }

  private async endOf(exchanging: Promise<unknown>): Promise<void> {
    const timer = setTimeout(() => {
      this.tooLate$.next();
    }, longestWaitMs);
    await exchanging.catch(() => undefined);
    clearTimeout(timer);
  }

  private renew(type: TokenType): Observable<boolean> {
    if (!this.userContext.isGuest) return this.exchange(type);
    return this.injector.get(GuestPass).renew().pipe(takeUntil(this.tooLate$));
  }

  private async start(type: TokenType): Promise<boolean> {
    try {
      return await firstValueFrom(this.runAhead(type));
    } catch (failure) {
      if (this.isSigningOut || !this.tokens.areStored()) return false;
      if (!refusals.some((refusal) => failure instanceof refusal) || this.maySessionStay()) throw failure;
      await this.endRefusedSession();
      return false;
    }
  }

  /** Whether a refused session stays for now: a form of the practice has a session of its own and can still be sent. */
  private maySessionStay(): boolean {
    return this.browser.isPageInUse || this.isInVisit();
  }

  /**
   * Whether a video visit is running, which needs no session. Until the provider starts the visit, the patient does
   * need one, to be told of the start.
   */
  private isInVisit(): boolean {
    const { url } = this.router;
    if (!isVisit(url)) return false;
    if (this.savedVisit.read()?.waitRoom?.providerStarted) this.visitWithoutSession = url;
    return url === this.visitWithoutSession;
  }

  /** Ends the session. Never fails: all requests that need a token wait for this. */
  private async endRefusedSession(): Promise<void> {
    const { isGuest } = this.userContext;
    const page = isGuest ? this.lobby() : `${appRoutePaths.login}?error=1`;
    this.tokens.forget();
    if (isGuest) this.savedVisit.remove();
    else {
      await firstValueFrom(this.biometrics.clearBiometricSetup()).catch((failure: unknown) => {
        this.logger.error('Error ending a refused session', failure);
      });
    }
    await this.freshStart.at(page);
  }

  /** The address of the guest's lobby, which says what is wrong with the link. */
  private lobby(): string {
    const link = this.storage.read(StorageHelper.guestLinkKey);
    const query = new URLSearchParams({ practiceRoute: link?.routeName ?? '', id: link?.linkId ?? '' });
    return `${appRoutePaths.guestLobby}?${query.toString()}`;
  }
}
