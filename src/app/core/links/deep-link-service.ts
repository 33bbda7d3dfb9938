import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import type { AppPlugin } from '@capacitor/app';
import { NavController } from '@ionic/angular/nav-controller';
import { defer, filter, first, firstValueFrom, map, merge, type Observable, of, skip, switchMap, tap } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { pathOf } from '../../base/helpers/route-url-helpers';
import { EmbeddedBrowserService } from '../../base/native/embedded-browser-service';
import { nativePort } from '../../base/native/native-port';
import { DeviceBiometrics } from '../biometrics/device-biometrics';
import { EnvironmentToken } from '../config/environment';
import { AppLogger } from '../logging/app-logger';
import { appRoutePaths, isVisit } from '../routes/app-route-paths';
import { ExistingConnections } from '../session/existing-connections';
import { ForeignForm } from '../session/foreign-form';
import { InactivityWatch } from '../session/inactivity-watch';
import { SavedVisit } from '../session/saved-visit';
import { SessionLoader } from '../session/session-loader';
import { SessionTokens } from '../session/session-tokens';
import { StorageHelper } from '../storage/storage-helper';
import type { StorageKey } from '../storage/storage-key';

/** One kind of link. `handler` returns whether `mapTo` is still to be opened. */
export interface PathMapper {
  readonly pathRegex: RegExp;
  readonly mapTo?: string;
  readonly handler: (path: string) => Promise<boolean>;
}

/** Links that work only once. */
const oneTimeLink = /\/(authorize\?key=|activate-account\?code=|reset-password\/)/i;

const linkToVisit = /^\/zuna(\/\S+)\/telehealth(\S+)?$/im;

/** How long the phone may take to report the link that has started the app: it waits only for the listener. */
const repeatMs = 5000;

/** The pages on which a sign-in takes place. */
const signInPages: readonly string[] = [
  appRoutePaths.loginForm,
  appRoutePaths.authorize,
  appRoutePaths.selectAccount,
  appRoutePaths.accountSetup,
];

/**
 * Opens the page that a link in a mail or message leads to. Overlays close first; one in which something was typed asks
 * the patient.
 */
@Injectable({ providedIn: 'root' })
export class DeepLinkService {
  private readonly session = inject(SessionLoader);
  private readonly connections = inject(ExistingConnections);
  private readonly foreignForm = inject(ForeignForm);
  private readonly inactivity = inject(InactivityWatch);
  private readonly savedVisit = inject(SavedVisit);
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly overlays = inject(Overlays);
  private readonly logger = inject(AppLogger);
  private readonly storage = inject(StorageHelper);
  private readonly tokens = inject(SessionTokens);
  private readonly environment = inject(EnvironmentToken);
  private readonly browser = inject(EmbeddedBrowserService);
  private readonly biometrics = inject(DeviceBiometrics);
  private readonly app = nativePort<AppPlugin | null>('App', null);

  /** The link that has started the app: the phone reports it a second time, but not if it has only reloaded the page. */
  private launchUrl: string | undefined;
  /** The end of the last one-time link that the phone will name again, if this start of the app has opened it. */
  private openedLink: string | undefined;

  private readonly testingOnlyMappers: readonly PathMapper[] = [
    leadsTo(appRoutePaths.selectAccount, /^\/zuna\/login\/select-account$/im),
    leadsTo(appRoutePaths.expiredLink, /^\/zuna\/login\/expired-link$/im),
  ];

  /** The first one that fits is used. */
  private readonly pathMappers: readonly PathMapper[] = [
    {
      pathRegex: /^\/zuna\/login\/authorize\?key=.+$/im,
      handler: async (path) => {
        if (!(await this.endSession())) return false;
        const key = queryParam(path, 'key');
        return this.open([appRoutePaths.authorize], { queryParams: { key }, queryParamsHandling: 'merge' });
      },
    },
    leadsTo(appRoutePaths.accessCode, /^\/zuna(\/\S+)?\/account-setup$/im),
    {
      pathRegex: /^\/zuna(\/\S+)?\/account-setup\/activate-account\?code=(\d+)$/im,
      handler: async (path) => {
        if (!(await this.endSession())) return false;
        return this.open(`${appRoutePaths.activateAccount}?code=${queryParam(path, 'code') ?? ''}`);
      },
    },
    leadsTo(appRoutePaths.appointments, /^\/zuna(\/\S+)?\/appointment$/im),
    leadsTo(appRoutePaths.appointments, /^\/zuna(\/\S+)?\/login\?.*returnUrl=(%2F)?appointment.*$/im),
    leadsTo(appRoutePaths.billing, /^\/zuna(\/\S+)?\/billing$/im),
    leadsTo(appRoutePaths.billing, /^\/zuna(\/\S+)?\/login\?.*returnUrl=(%2F)?billing.*$/im),
    leadsTo(appRoutePaths.messages, /^\/zuna(\/\S+)?\/message$/im),
    leadsTo(appRoutePaths.clinicalForms, /^\/zuna(\/\S+)?\/clinical-form$/im),
    leadsTo(appRoutePaths.dashboard, /^\/zuna(\/\S+)?\/home$/im),
    {
      pathRegex: /^\/zuna(\/\S+)\/lobby(\?id=\S+)$/im,
      handler: async (path) => {
        if (!(await this.forgetVisit())) return false;
        const queryParams = { practiceRoute: pathSegment(path, 2), id: queryParam(path, 'id') };
        return this.open(appRoutePaths.guestLobby, { queryParams });
      },
    },
    {
      pathRegex: linkToVisit,
      handler: async () => {
        if (!(await this.endSession())) return false;
        return this.open(appRoutePaths.login, { queryParams: { returnUrl: appRoutePaths.telehealth } });
      },
    },
    {
      pathRegex: /^\/zuna(\/\S+)\/reset-password(\/\S+)$/im,
      handler: async (path) => {
        if (this.isBackInVisit() && !(await this.endSession())) return false; // it was for the visit only
        const canReset = this.environment.featureFlags.enableResetPassword;
        return this.open(
          canReset ? [appRoutePaths.resetPassword, pathSegment(path, 2), pathSegment(path, 4)] : appRoutePaths.login,
        );
      },
    },
    leadsTo(appRoutePaths.login, /^\/zuna(\/\S+)?$/im),
  ];

  private readonly defaultPathMapper: PathMapper = {
    pathRegex: /^/,
    mapTo: appRoutePaths.login,
    handler: () => {
      this.logger.info('No route matches with deeplink URL. Redirecting to /login.');
      return Promise.resolve(true);
    },
  };

  constructor() {
    this.tokens.begun$
      .pipe(filter(() => this.openedLink !== undefined && this.isAtSignIn)) // elsewhere the link itself has begun it
      .subscribe(() => {
        this.storage.write(StorageHelper.spentLinkKey, this.openedLink);
      });
  }

  registerDeepLinkMappers(): void {
    const forget = () => {
      this.launchUrl = undefined;
    };
    void this.app?.addListener('appUrlOpen', ({ url }) => {
      const isKnown = url === this.launchUrl;
      forget();
      if (!isKnown) this.processDeepLink(url).subscribe();
    });
    setTimeout(forget, repeatMs);
  }

  async processColdStart(): Promise<void> {
    if (isReload()) {
      // The phone still names the link, but it was opened already. A sign-in may follow only now.
      this.openedLink = this.storage.read(StorageHelper.openedLinkKey) ?? undefined;
      return;
    }
    try {
      const url = (await this.app?.getLaunchUrl())?.url;
      if (!url) return;
      this.launchUrl = url;
      if (!this.isOld(url)) await firstValueFrom(this.processDeepLink(url));
    } catch (failure) {
      this.logger.error('Error while handling cold-start deeplink', failure);
    }
  }

  /**
   * Whether the phone names a link that nobody has tapped now. After it has closed the app, or only its page, it names
   * the same link again at the next start. A link that works once is over as soon as somebody has signed in, and must
   * not end a visit.
   */
  private isOld(url: string): boolean {
    if (!oneTimeLink.test(url)) return false;
    const isStored = (key: StorageKey<string>) => {
      const end = this.storage.read(key);
      return end !== null && url.endsWith(end);
    };
    return isStored(StorageHelper.spentLinkKey) || (isStored(StorageHelper.openedLinkKey) && this.isBackInVisit());
  }

  /** Remembers a one-time link for `isOld`. Android names only the one that has started the app: others would replace it. */
  private async remember(url: string): Promise<void> {
    if (!oneTimeLink.test(url) || (await this.app?.getLaunchUrl())?.url !== url) return;
    this.openedLink = url.slice(-16); // enough to recognise the link, but no secret
    this.storage.write(StorageHelper.openedLinkKey, this.openedLink);
  }

  /**
   * Opens a link's page. Completes without waiting for the page, since at the app's start the router runs only later.
   */
  processDeepLink(url: string): Observable<void> {
    const domain = this.environment.DEEP_LINKS.find((entry) => url.includes(entry));
    if (!domain) return of(undefined);
    void this.remember(url);
    const path = url.replace(/\?$/, '').split(domain).at(-1) ?? '';
    const { handler, mapTo } = this.getPathMapper(path);
    const comesAfterSignIn = mapTo !== undefined && mapTo !== appRoutePaths.accessCode;
    return defer(() => (comesAfterSignIn ? this.endOfSignIn() : of(undefined))).pipe(
      switchMap(() => this.endOverdueSession()),
      switchMap(() => this.foreignForm.isOpen$),
      first(() => !this.foreignForm.coversPage()),
      switchMap(async () => !(await this.isInUse(path)) && this.makeWay()),
      switchMap(async (isFree) => isFree && this.mayOpen(path) && handler(path)),
      map((shouldOpen) => {
        if (!shouldOpen || !mapTo) return;
        this.logger.info(`Deeplink URL matched: ${path}. Routing to ${mapTo}`);
        void this.navigation.navigateRoot(mapTo);
      }),
      tap({ error: () => void this.open(appRoutePaths.login) }), // the page on screen may be closed already
    );
  }

  getPathMapper(path: string): PathMapper {
    const { useAdditionalDeepLinksForTesting } = this.environment.featureFlags;
    const mappers = [...(useAdditionalDeepLinksForTesting ? this.testingOnlyMappers : []), ...this.pathMappers];
    return mappers.find(({ pathRegex }) => pathRegex.test(path)) ?? this.defaultPathMapper;
  }

  private open(...target: Parameters<NavController['navigateRoot']>): Promise<false> {
    void this.navigation.navigateRoot(...target);
    return Promise.resolve(false);
  }

  /** On the way back into a visit only links that work once are followed: with those the next person signs in. */
  private mayOpen(path: string): boolean {
    return oneTimeLink.test(path) || !this.isBackInVisit();
  }

  /** Whether the app has just started and returns to a video visit. Its session is for that visit only. */
  private isBackInVisit(): boolean {
    return !this.router.navigated && this.savedVisit.read() !== null;
  }

  /**
   * Ends a session that has timed out. Waits for the sign-in page, which would otherwise replace the link's page. If one
   * is there, it stays: it may be using a mailed key.
   */
  private async endOverdueSession(): Promise<void> {
    if (!(await this.inactivity.endOverdue()) || this.isAtSignIn) return;
    await this.navigation.navigateRoot(appRoutePaths.loginForm);
  }

  private get isAtSignIn(): boolean {
    return signInPages.includes(pathOf(this.router.url));
  }

  private isSigningIn(): boolean {
    return this.isAtSignIn && (this.biometrics.isAsking$.value || this.tokens.areStored());
  }

  /** Whether a mailed key is signing somebody in. It works once: leaving before its answer is there would waste it. */
  private async isUsingKey(): Promise<boolean> {
    const isAtKey = () => pathOf(this.router.url) === appRoutePaths.authorize;
    return isAtKey() && !(await this.session.load()).isKeyWaiting && isAtKey();
  }

  /** Waits for a sign-in under way: it would lead away from the link's page when it ends. */
  private async endOfSignIn(): Promise<void> {
    if (!(await this.isUsingKey()) && !this.isSigningIn()) return;
    const isOnItsWay$ = this.router.events.pipe(filter((event) => event instanceof NavigationEnd && !this.isAtSignIn));
    // The phone hasn't recognised its owner.
    const isDeclined$ = this.biometrics.isAsking$.pipe(
      skip(1),
      filter(() => !this.isSigningIn()),
    );
    await firstValueFrom(merge(isOnItsWay$, this.tokens.signedOut$, isDeclined$));
  }

  /**
   * Whether the app stays as it is, because the link leads into the visit on the screen, or has done its work: an
   * account was made with its code, or its key has opened this session or is just doing so. Both work once.
   */
  private async isInUse(path: string): Promise<boolean> {
    if (this.leadsToVisit(path)) return true;
    const code = queryParam(path, 'code');
    if (code !== null) return this.storage.read(StorageHelper.usedAccessCodesKey)?.includes(code) ?? false;
    const key = queryParam(path, 'key');
    if (key === null) return false;
    const isSigningIn = queryParam(this.router.url, 'key') === key && (await this.isUsingKey());
    return isSigningIn || (await this.session.load()).isOpenedBy(key);
  }

  /** Whether a link leads to the visit on the screen. A guest's own link does so only until the visit has ended. */
  private leadsToVisit(path: string): boolean {
    const { url } = this.router;
    if (!isVisit(url)) return false;
    const invitation = queryParam(url, 'linkId');
    if (invitation === null) return linkToVisit.test(path);
    return queryParam(path, 'id') === invitation && !this.inactivity.forceIdle;
  }

  /**
   * Closes web pages and overlays above the page. False if the patient chooses to stay in one. During a sign-in they
   * stay open until the link ends it.
   */
  private async makeWay(): Promise<boolean> {
    if (this.isSigningIn()) return true;
    // Asks again at the end, because a web page that was still opening is there only after "please wait" has closed.
    return (await this.leaveWebPage()) && (await this.overlays.leaveAll()) && this.leaveWebPage();
  }

  /** False if the patient stays in a form that the phone shows in a window above the app. */
  private async leaveWebPage(): Promise<boolean> {
    if (!this.browser.phoneWindow()) return true;
    if (!(await this.browser.leavePhoneWindow())) return false;
    await this.endOverdueSession(); // the sign-out after an hour without a touch had to wait for the form
    return true;
  }

  /** Signs out; false if the patient chooses to stay on the page. */
  private async endSession(): Promise<boolean> {
    if (!(await this.forgetVisit())) return false;
    await firstValueFrom(this.session.use((auth) => auth.logOut$(false)));
    return true;
  }

  private async forgetVisit(): Promise<boolean> {
    if (!(await this.leavePage())) return false;
    await this.connections.clear();
    this.savedVisit.remove();
    return true;
  }

  /** Leaves the page on screen, whose guard may ask the patient first. */
  private async leavePage(): Promise<boolean> {
    if (!this.router.navigated) return true;
    return this.navigation.navigateRoot(appRoutePaths.leaving, { skipLocationChange: true });
  }
}

function leadsTo(mapTo: string, pathRegex: RegExp): PathMapper {
  return { pathRegex, mapTo, handler: () => Promise.resolve(true) };
}

/** Whether the page was only reloaded, not the app started. */
function isReload(): boolean {
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return start?.type === 'reload';
}

/** Null when the path has none of this name. */
function queryParam(path: string, name: string): string | null {
  return new URLSearchParams(path.split('?')[1]).get(name);
}

/** A piece of the path, counted from 0. Decoded, because the router encodes it again. */
function pathSegment(path: string, at: number): string {
  return decodeURIComponent(path.split('/')[at] ?? '');
}
