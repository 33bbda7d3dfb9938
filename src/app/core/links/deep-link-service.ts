import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { defer, filter, firstValueFrom, merge, type Observable, of, skip, tap } from 'rxjs';
import { Overlays } from '../../base/feedback/overlays';
import { pathOf } from '../../base/helpers/route-url-helpers';
import { EmbeddedBrowserService } from '../../base/native/embedded-browser-service';
import { DeviceBiometrics } from '../biometrics/device-biometrics';
import { EnvironmentToken } from '../config/environment';
import { AppLogger } from '../logging/app-logger';
import { appRoutePaths, isVisit } from '../routes/app-route-paths';
import { ForeignForm } from '../session/foreign-form';
import { InactivityWatch } from '../session/inactivity-watch';
import { SessionLoader } from '../session/session-loader';
import { SessionTokens } from '../session/session-tokens';
import { StorageHelper } from '../storage/storage-helper';
import { LinkTable, linkToVisit, type PathMapper, queryParam } from './link-table';
import { oneTimeLink, TappedLinks } from './tapped-links';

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
  private readonly foreignForm = inject(ForeignForm);
  private readonly inactivity = inject(InactivityWatch);
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly overlays = inject(Overlays);
  private readonly logger = inject(AppLogger);
  private readonly storage = inject(StorageHelper);
  private readonly tokens = inject(SessionTokens);
  private readonly environment = inject(EnvironmentToken);
  private readonly browser = inject(EmbeddedBrowserService);
  private readonly biometrics = inject(DeviceBiometrics);
  private readonly table = inject(LinkTable);
  private readonly tappedLinks = inject(TappedLinks);

  constructor() {
    this.tokens.sessionBegun$
      .pipe(filter(() => this.isAtSignIn)) // elsewhere the link itself has begun it
      .subscribe(() => {
        this.tappedLinks.spend();
      });
  }

  registerDeepLinkMappers(): void {
    this.tappedLinks.listen((url) => this.processDeepLink(url).subscribe());
  }

  async processColdStart(): Promise<void> {
    try {
      const url = await this.tappedLinks.atStart();
      if (url) await firstValueFrom(this.processDeepLink(url));
    } catch (failure) {
      this.logger.error('Error while handling cold-start deeplink', failure);
    }
  }

  /**
   * Opens a link's page. Completes without waiting for the page, since at the app's start the router runs only later.
   */
  processDeepLink(url: string): Observable<void> {
    const domain = this.environment.DEEP_LINKS.find((entry) => url.includes(entry));
    if (!domain) return of(undefined);
    void this.tappedLinks.remember(url);
    const path = url.replace(/\?$/, '').split(domain).at(-1) ?? '';
    return defer(() => this.openPage(path)).pipe(
      // The page on screen may be closed already.
      tap({ error: () => void this.navigation.navigateRoot(appRoutePaths.login) }),
    );
  }

  getPathMapper(path: string): PathMapper {
    const { testingOnlyMappers, pathMappers, defaultPathMapper } = this.table;
    const { useAdditionalDeepLinksForTesting } = this.environment.featureFlags;
    const mappers = [...(useAdditionalDeepLinksForTesting ? testingOnlyMappers : []), ...pathMappers];
    return mappers.find(({ pathRegex }) => pathRegex.test(path)) ?? defaultPathMapper;
  }

  private async openPage(path: string): Promise<void> {
    const { handler, mapTo } = this.getPathMapper(path);
    if (mapTo && mapTo !== appRoutePaths.accessCode) await this.endOfSignIn();
    await this.endOverdueSession();
    await firstValueFrom(this.foreignForm.isOpen$.pipe(filter(() => !this.foreignForm.coversPage())));
    if (await this.isInUse(path)) return;
    if (!(await this.makeWay()) || !this.mayOpen(path)) return;
    const shouldOpen = await handler(path);
    if (!shouldOpen || !mapTo) return;
    this.logger.info(`Deeplink URL matched: ${path}. Routing to ${mapTo}`);
    void this.navigation.navigateRoot(mapTo);
  }

  /** On the way back into a visit only links that work once are followed: with those the next person signs in. */
  private mayOpen(path: string): boolean {
    return oneTimeLink.test(path) || !this.tappedLinks.isBackInVisit();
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
}
