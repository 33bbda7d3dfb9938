import {
  afterRenderEffect,
  Component,
  DestroyRef,
  ElementRef,
  inject,
  signal,
  viewChild,
  viewChildren,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, NavigationEnd, Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonCard } from '@ionic/angular/ion-card';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { calendarOutline, closeOutline, menuOutline } from 'ionicons/icons';
import { filter, from, map, of, pairwise, switchMap, takeUntil, timeout } from 'rxjs';
import { Overlays } from '../base/feedback/overlays';
import { exclusive } from '../base/helpers/exclusive';
import { isAtDesk } from '../base/helpers/is-at-desk';
import { pathOf } from '../base/helpers/route-url-helpers';
import { onBackKey } from '../base/native/back-key';
import { compatibilityNoticeState } from '../core/device/compatibility-notices';
import { appRoutePaths } from '../core/routes/app-route-paths';
import { AuthService } from '../core/session/auth-service';
import { PracticeConfigService } from '../core/session/practice-config-service';
import { SignOut } from '../core/session/sign-out';
import { UserContextService } from '../core/session/user-context-service';
import { JoinTimingService } from '../features/appointments/list/join-timing-service';
import type { TelehealthNotifierComponent } from '../features/telehealth/parts/visit-notifier/telehealth-notifier-component';
import { LaterDirective } from '../shared/pages/later-directive';
import { RefreshManagerService } from '../shared/pages/refresh-manager-service';
import { RouterOutlet } from '../shared/pages/router-outlet';
import { LogoComponent } from '../shared/widgets/logo-component';
import {
  applyAccessLevelFiltering,
  type MainMenuCards,
  type MainMenuItem,
  mainMenuIcons,
  mainMenuItems,
  updateMenuItemAccessibility,
} from './main-menu-items';

/** In milliseconds: how long "Log out" waits for a save, which can hang or ask the patient something. */
const timeoutMs = 5000;

/** The frame of the signed-in app: the practice's header, the menu, and the page between them. */
@Component({
  selector: 'kpt-main-menu',
  host: { '(keydown.escape)': 'close()', '(window:resize)': 'closeAtDesk()' },
  templateUrl: './main-menu-component.html',
  styleUrl: './main-menu-component.css',
  imports: [
    IonButton,
    IonButtons,
    IonCard,
    IonHeader,
    IonIcon,
    IonItem,
    IonLabel,
    IonRouterOutlet,
    IonToolbar,
    LaterDirective,
    LogoComponent,
    TranslatePipe,
  ],
})
export class MainMenuComponent {
  private readonly userContext = inject(UserContextService);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly telehealthTimerManager = inject(JoinTimingService);
  private readonly refreshManager = inject(RefreshManagerService);
  private readonly auth = inject(AuthService);
  private readonly signOut = inject(SignOut);
  private readonly navigation = inject(NavController);
  private readonly overlays = inject(Overlays);
  private readonly router = inject(Router);
  private readonly destroyRef = inject(DestroyRef);
  private readonly translate = inject(TranslateService);

  protected readonly paths = appRoutePaths;
  protected readonly practiceName = signal(
    this.practiceConfig.config$.value?.practiceName ?? (this.translate.instant('Loading...') as string),
  );
  protected readonly items = signal<MainMenuCards>([]);
  protected readonly isOpen = signal(false);
  protected readonly showTelehealth = signal(false);
  private readonly enableTelehealthNoficationByRoute =
    inject(ActivatedRoute).snapshot.data['enableTelehealthNotification'] === true;
  protected readonly telehealthHandler = signal<TelehealthNotifierComponent | undefined>(undefined);
  protected readonly loadNotifier = () =>
    import('../features/telehealth/parts/visit-notifier/telehealth-notifier-component').then(
      (m) => m.TelehealthNotifierComponent,
    );
  protected readonly loadFeedback = () =>
    import('../features/feedback/parts/feedback-popup-component').then((m) => m.FeedbackPopupComponent);
  private readonly menuButton = viewChild.required<string, ElementRef<HTMLElement>>('menuButton', { read: ElementRef });
  private readonly entries = viewChildren<IonItem, ElementRef<HTMLElement>>(IonItem, { read: ElementRef });
  /** The address of the page on screen. */
  protected readonly url = signal('');
  protected readonly icons = { calendarOutline, closeOutline, menuOutline };
  protected readonly itemIcons = mainMenuIcons;

  constructor() {
    inject(RouterOutlet).swipeGesture = false; // a swipe back would lead to the sign-in page
    inject(Platform)
      .resume.pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (this.showTelehealth()) this.telehealthHandler()?.getAvailableTelehealthSessions();
      });
    // Reloads the page on screen when the patient asks for it again, in the menu or by a link.
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        map(({ urlAfterRedirects }) => pathOf(urlAfterRedirects)),
        pairwise(),
        filter(([before, now]) => before === now),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.refreshManager.triggerRefresh();
      });
    // Marks the button inside an entry, which screen readers announce: Ionic passes only labels on.
    afterRenderEffect(() => {
      this.url();
      const entries = this.entries();
      requestAnimationFrame(() => {
        for (const { nativeElement: entry } of entries) {
          const button = entry.shadowRoot?.querySelector('button');
          if (button) button.ariaCurrent = entry.matches('.here') ? 'page' : null;
        }
      });
    });
    onBackKey('menu', (next) => {
      if (this.isOpen()) this.close();
      else next();
    });
  }

  ionViewWillEnter(): void {
    this.practiceConfig
      .practiceConfigCache$(true)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(({ practiceName }) => {
        this.practiceName.set(practiceName);
      });
    this.telehealthTimerManager.initialize().pipe(takeUntilDestroyed(this.destroyRef)).subscribe();
    const { isLimited } = this.userContext;
    const roles = {
      Billing: this.userContext.hasRole('Billing'),
      Messaging: this.userContext.hasRole('Messaging'),
      Telehealth: this.userContext.hasRole('Telehealth'),
    };
    const cards = updateMenuItemAccessibility(applyAccessLevelFiltering(mainMenuItems, isLimited), roles);
    this.items.set(cards.filter((card) => card.length > 0));
    this.showTelehealth.set(
      this.enableTelehealthNoficationByRoute && !isLimited && roles.Telehealth && !compatibilityNoticeState.value,
    );
  }

  /** Keeps the menu open until the new page is there. For the page on screen, closes it at once. */
  protected async navigateTo(url: string): Promise<void> {
    if (pathOf(this.router.url) === url) this.close();
    try {
      await this.navigation.navigateRoot(url);
    } finally {
      this.close();
    }
  }

  /** Whether an entry's page is on screen, or one below it. The payment page, too, belongs to billing. */
  protected isHere({ url }: MainMenuItem): boolean {
    return this.url().replace(appRoutePaths.payment, appRoutePaths.billing).startsWith(url);
  }

  /** Frees the page below the menu when a window becomes so wide that the menu stands beside it. */
  protected closeAtDesk(): void {
    if (isAtDesk()) this.close();
  }

  /** Lets the mouse wheel scroll the page from above the menu, too, unless the menu itself scrolls. */
  protected scrollPage({ currentTarget, ctrlKey, deltaY }: WheelEvent): void {
    const menu = currentTarget as HTMLElement;
    if (this.isOpen() || ctrlKey || menu.scrollHeight > menu.clientHeight) return;
    const page = menu.parentElement?.querySelector('.ion-page:not(.ion-page-hidden) ion-content');
    void (page as HTMLIonContentElement | null)?.scrollByPoint(0, deltaY, 0);
  }

  protected open(): void {
    void this.overlays.closeToasts(); // they would cover the first entries
    this.isOpen.set(true);
  }

  protected close(): void {
    if (!this.isOpen()) return;
    this.isOpen.set(false);
    this.menuButton().nativeElement.shadowRoot?.querySelector('button')?.focus(); // the focused entry is hidden now
  }

  /** Lets the page on screen finish its save first. Ends without signing out if the session has ended by then. */
  protected readonly logout = exclusive(() =>
    from(this.refreshManager.saveEnded()).pipe(
      timeout({ first: timeoutMs, with: () => of(null) }),
      takeUntil(this.signOut.begun$),
      switchMap(() => this.auth.logOut()),
    ),
  );
}
