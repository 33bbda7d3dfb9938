import { Component, DestroyRef, ElementRef, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import {
  calendarOutline,
  cardOutline,
  closeOutline,
  documentTextOutline,
  folderOutline,
  mailOutline,
  menuOutline,
  personOutline,
} from 'ionicons/icons';
import { forkJoin, map, type Observable } from 'rxjs';
import { compatibilityNoticeState } from '../core/device/compatibility-notices';
import { RefreshManagerService } from '../core/refresh/refresh-manager-service';
import { appRoutePaths } from '../core/routes/app-route-paths';
import { AuthService } from '../core/session/auth-service';
import { type Claims, JwtHelper } from '../core/session/jwt-helper';
import { AccessLevel } from '../core/session/persona';
import { PracticeConfigService } from '../core/session/practice-config-service';
import { StorageHelper } from '../core/storage/storage-helper';
import { JoinTimingService } from '../features/home/appointments/join-timing-service';
import type { TelehealthNotifierComponent } from '../features/telehealth/parts/visit-notifier/telehealth-notifier-component';
import { LaterDirective } from '../shared/navigation/later-directive';
import { RouterOutlet } from '../shared/navigation/router-outlet';
import { LogoComponent } from '../shared/widgets/logo-component';
import {
  applyAccessLevelFiltering,
  hasRole,
  type MainMenuCards,
  mainMenuItems,
  updateMenuItemAccessibility,
} from './main-menu-items';

const backKeyPriority = 40; // after what lies over the menu, before the pages

/** The frame of the signed-in app: the practice's header, the menu, and the page between them. */
@Component({
  selector: 'kpt-main-menu',
  host: { '(keydown.escape)': 'close()' },
  templateUrl: './main-menu-component.html',
  imports: [
    IonButton,
    IonButtons,
    IonCard,
    IonContent,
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
  private readonly storage = inject(StorageHelper);
  private readonly practiceConfig = inject(PracticeConfigService);
  private readonly telehealthTimerManager = inject(JoinTimingService);
  private readonly refreshManager = inject(RefreshManagerService);
  private readonly auth = inject(AuthService);
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);
  private readonly destroyRef = inject(DestroyRef);

  protected readonly paths = appRoutePaths;
  protected readonly practiceName = signal(this.practiceConfig.config$.value?.practiceName ?? 'Loading...');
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
  private readonly menuButton = viewChild.required<string, ElementRef<HTMLElement>>('menuButton', { read: ElementRef });

  constructor() {
    addIcons({
      calendarOutline,
      cardOutline,
      closeOutline,
      documentTextOutline,
      folderOutline,
      mailOutline,
      menuOutline,
      personOutline,
    });
    inject(RouterOutlet).swipeGesture = false; // it would lead back to the sign-in page
    const platform = inject(Platform);
    platform.resume.pipe(takeUntilDestroyed()).subscribe(() => {
      if (this.showTelehealth()) void this.telehealthHandler()?.getAvailableTelehealthSessions();
    });
    const backKey = platform.backButton.subscribeWithPriority(backKeyPriority, (next) => {
      if (this.isOpen()) this.close();
      else next();
    });
    this.destroyRef.onDestroy(() => {
      backKey.unsubscribe();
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
    forkJoin([this.getTokenClaims(), this.storage.get<AccessLevel>(StorageHelper.accessLevelKey)])
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(([claims, accessLevel]) => {
        const cards = updateMenuItemAccessibility(applyAccessLevelFiltering(mainMenuItems, accessLevel), claims);
        const existing = cards.map((card) => card.filter(({ disable }) => !disable));
        this.items.set(existing.filter((card) => card.length > 0));
        this.showTelehealth.set(
          this.enableTelehealthNoficationByRoute &&
            accessLevel !== AccessLevel.LimitedAccess &&
            accessLevel !== AccessLevel.NA &&
            hasRole(claims, 'Telehealth') &&
            !compatibilityNoticeState.value,
        );
      });
  }

  /** A new page loads by itself, and the menu stays until it is there; the one on screen is asked to load again. */
  protected async navigateTo(url: string): Promise<void> {
    const isOnScreen = this.router.url.split('?')[0] === url;
    if (isOnScreen) this.close();
    try {
      const isThere = await this.navigation.navigateRoot(url);
      if (isThere && isOnScreen) this.refreshManager.triggerRefresh();
    } finally {
      this.close();
    }
  }

  protected close(): void {
    if (!this.isOpen()) return;
    this.isOpen.set(false);
    this.menuButton().nativeElement.shadowRoot?.querySelector('button')?.focus(); // what had the focus is hidden now
  }

  protected async logout(): Promise<void> {
    this.close();
    await this.auth.logOut();
  }

  private getTokenClaims(): Observable<Claims> {
    return this.storage.get<string>(StorageHelper.tokenKey).pipe(map((token) => JwtHelper.decodeToken(token)));
  }
}
