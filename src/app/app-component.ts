import { registerLocaleData } from '@angular/common';
import { Component, DestroyRef, inject, Injector, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonSplitPane } from '@ionic/angular/ion-split-pane';
import { Platform } from '@ionic/angular/platform';
import { delay, filter, firstValueFrom, take } from 'rxjs';
import { defaultLanguage } from './core/language/languages';
import { LanguageService } from './core/language/language-service';
import { LocalTimeZone } from './core/language/local-time-zone';
import { MaintenanceService } from './core/pipeline/maintenance-service';
import { LaterDirective } from './shared/navigation/later-directive';
import { RouterOutlet } from './shared/navigation/router-outlet';
import { MaintenancePageComponent } from './maintenance-page-component';

const backButtonPriority = 50;

/** The frame of everything: the pages, or the notice that the services are down. */
@Component({
  selector: 'kpt-app-root',
  imports: [IonApp, IonSplitPane, LaterDirective, MaintenancePageComponent, RouterOutlet],
  template: `
    <ion-app [style.visibility]="language.hasTexts() ? null : 'hidden'">
      @if (maintenanceMode()) {
        <kpt-maintenance-page-mobile />
      } @else {
        <ion-split-pane contentId="main-content">
          <ion-router-outlet id="main-content" />
        </ion-split-pane>
        <ng-container [kptLater]="analytics" />
      }
    </ion-app>
  `,
})
export class AppComponent implements OnInit {
  private readonly platform = inject(Platform);
  protected readonly language = inject(LanguageService);
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);
  protected readonly maintenanceMode = toSignal(inject(MaintenanceService).maintenanceMode$, { requireSync: true });

  /** What nobody waits for leaves the first screen the line to itself, as loading ahead does. */
  private readonly firstScreenIsOver = firstValueFrom(
    inject(Router).events.pipe(
      filter((event) => event instanceof NavigationEnd),
      delay(3000),
    ),
  );
  protected readonly analytics = async () => {
    await this.firstScreenIsOver;
    return (await import('./core/analytics/product-analytics-component')).ProductAnalyticsComponent;
  };

  constructor() {
    void this.platform.ready().then(() => {
      LocalTimeZone.changeTimeZone(Intl.DateTimeFormat().resolvedOptions().timeZone);
    });
  }

  ngOnInit(): void {
    this.language
      .getCurrentLanguage()
      .pipe(take(1))
      .subscribe((code) => {
        this.language.updateLanguage(code ?? defaultLanguage);
      });
    this.platform.backButton.subscribeWithPriority(backButtonPriority, (next) => {
      // The page is asked, not Ionic's controllers: they would load its overlays with the first screen.
      const isSomethingOpen = document.querySelector(
        ':is(ion-modal, ion-alert, ion-picker-legacy):not(.overlay-hidden)',
      );
      if (!isSomethingOpen) next();
    });
    if (this.platform.is('capacitor')) {
      void import('./phone-habits').then(({ takeUpPhoneHabits }) => {
        takeUpPhoneHabits(this.platform);
      });
    }
    void this.watchVersionAndConnection();
    void this.learnVietnameseFormats();
  }

  private async learnVietnameseFormats(): Promise<void> {
    await this.firstScreenIsOver;
    const { default: vietnamese } = await import('@angular/common/locales/vi');
    registerLocaleData(vietnamese, 'vi');
  }

  private async watchVersionAndConnection(): Promise<void> {
    if (!this.platform.is('capacitor')) await this.firstScreenIsOver; // a phone has the code already
    const { AppService } = await import('./core/config/app-service');
    if (this.destroyRef.destroyed) return;
    const app = this.injector.get(AppService);
    void app.observeNetwork();
    void app.checkForUpdate();
    this.destroyRef.onDestroy(() => void app.stopObserveNetwork());
  }
}
