import { ChangeDetectorRef, Component, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { Overlays } from '../../../base/feedback/overlays';
import { tellFailure } from '../../../base/feedback/tell-failure';
import { exclusive } from '../../../base/helpers/exclusive';
import { pathOf } from '../../../base/helpers/route-url-helpers';
import { appEnvironment } from '../../../core/config/environment';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { LoadAhead } from '../../../core/routes/load-ahead';
import { ExistingConnections } from '../../../core/session/existing-connections';
import type { LoginInformation } from '../../../core/storage/login-information';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { LaterDirective } from '../../../shared/pages/later-directive';
import { currentQueryParams } from '../../../shared/sign-in-frame/current-query-params';
import { DefaultLayoutComponent } from '../../../shared/sign-in-frame/default-layout-component';
import { LoginFooterComponent } from '../../../shared/sign-in-frame/login-footer-component';
import { ProblemComponent } from '../../../shared/widgets/problem-component';
import { LoginQueryErrorEnum, raiseQueryError, withReturnUrl } from '../login-query';
import { whenSameAddressAsked } from '../when-same-address-asked';
import type { TestMenuComponent } from './test-menu-component';

const recentDays = 90;

/** The first screen. Leads people who have signed in here lately straight on to the sign-in page. */
@Component({
  selector: 'kpt-login-landing',
  host: { '[class.late]': 'isLoading()' },
  templateUrl: './login-landing-page.html',
  imports: [DefaultLayoutComponent, IonButton, LaterDirective, LoginFooterComponent, ProblemComponent, TranslatePipe],
})
export class LoginLandingPage {
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly overlays = inject(Overlays);
  private readonly storage = inject(StorageHelper);
  private readonly connections = inject(ExistingConnections);
  private readonly loadAhead = inject(LoadAhead);
  private readonly view = inject(ChangeDetectorRef);

  protected readonly LINKS = [
    { text: 'landing.LOGIN', route: appRoutePaths.loginForm },
    { text: 'landing.ACTIVATE_ACCOUNT', route: appRoutePaths.accountSetupInstructions },
    { text: 'landing.TELEHEALTH_GUEST_ACCESS', route: appRoutePaths.guestInstructions },
  ];
  /** Whether the sign-in page comes in place of this one, which is seen only if that takes a while. */
  protected readonly isLoading = signal(this.isKnown());
  /** A key of the dictionary. */
  protected readonly errorMessage = signal('');
  protected readonly showTestMenu = appEnvironment.featureFlags.useAdditionalDeepLinksForTesting;
  protected readonly showTestLinks = signal(false);
  protected readonly testMenu = () => import('./test-menu-component').then((m) => m.TestMenuComponent);

  constructor() {
    whenSameAddressAsked(appRoutePaths.login, () => {
      this.ionViewWillEnter();
    });
  }

  ionViewWillEnter(): void {
    this.showTestLinks.set(false);
    this.errorMessage.set('');
    void this.connections.clear();
    if (this.isKnown()) void this.goOn();
    else this.initializeView();
  }

  /** Draws the page without its wait: Ionic no longer does, and a swipe back shows it. */
  ionViewDidLeave(): void {
    this.view.detectChanges();
  }

  protected listenTo(testMenu: TestMenuComponent): void {
    testMenu.mainMenu.subscribe(() => {
      this.showTestLinks.set(false);
    });
  }

  /** The next page may still be loading: until it opens, this one asks to wait. */
  protected readonly navigate = exclusive((route: string) => this.navigation.navigateForward(route, withReturnUrl()));

  /** Whether somebody has signed in here lately. */
  private isKnown(): boolean {
    return this.storage.read(StorageHelper.loginInformationsKey)?.some(isRecent) ?? false;
  }

  /** Opens the sign-in page in place of this one: "back" would lead here, and straight on again. */
  private async goOn(): Promise<void> {
    const { finalUrl, extractedUrl } = this.router.currentNavigation() ?? {};
    const next = finalUrl ?? extractedUrl ?? this.router.parseUrl(this.router.url);
    if (pathOf(String(next)) !== appRoutePaths.login) {
      this.isLoading.set(false); // a link has opened another page meanwhile
      return;
    }
    const options = { queryParams: next.queryParams, replaceUrl: true };
    try {
      const hasOpened = await this.navigation.navigateRoot(appRoutePaths.loginForm, options);
      if (!hasOpened) this.isLoading.set(false); // the browser's Back was pressed meanwhile
    } catch (failure) {
      this.initializeView(); // offline the sign-in page may not load: here is a button for it
      tellFailure(failure);
    }
  }

  private initializeView(): void {
    this.isLoading.set(false);
    void this.loadAhead.next(() => import('../login/login-page')); // nearly everybody signs in next
    this.overlays.closeAllOverlays();
    const { error } = currentQueryParams();
    if (error === LoginQueryErrorEnum.BadPassword) this.errorMessage.set('login.LOGIN_ERROR');
    if (error === LoginQueryErrorEnum.Forbidden) this.errorMessage.set('login.NO_ACCESS');
    raiseQueryError(error);
  }
}

/** Counts whole days without the date helpers, which would have to load first. */
function isRecent({ lastLogin }: LoginInformation): boolean {
  const firstDay = new Date();
  firstDay.setDate(firstDay.getDate() - recentDays + 1);
  return new Date(lastLogin) >= new Date(firstDay.setHours(0, 0, 0, 0));
}
