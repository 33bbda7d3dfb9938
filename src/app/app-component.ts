/*
 * Draws the app's root and starts what runs alongside the pages. The constructor sets up taps, the
 * back key and the time zone; `ngOnInit` then follows maintenance mode and splits by platform, a
 * phone starting its work at once and a browser leaving downloads to `LoadAhead`. What the first
 * screen can do without comes by dynamic import. That is why the injector is kept: code that runs
 * after an import has no injection context of its own.
 */
import { registerLocaleData } from '@angular/common';
import { Component, DestroyRef, inject, Injector, type OnInit, runInInjectionContext } from '@angular/core';
import { Router } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonSplitPane } from '@ionic/angular/ion-split-pane';
import { Platform } from '@ionic/angular/platform';
import { Overlays } from './base/feedback/overlays';
import { overlaysOnScreen } from './base/feedback/overlays-on-screen';
import { onBackKey } from './base/native/back-key';
import { BrowserBack } from './base/native/browser-back';
import { ignoreDoubleTaps } from './base/native/double-taps';
import { keepTranslationsUpToDate } from './core/language/browser-translation';
import { LanguageService } from './core/language/language-service';
import { LocalTimeZone } from './core/language/local-time-zone';
import { MaintenanceService } from './core/pipeline/maintenance-service';
import { isVisit } from './core/routes/app-route-paths';
import { LoadAhead } from './core/routes/load-ahead';
import { ForeignForm } from './core/session/foreign-form';
import { LaterDirective } from './shared/pages/later-directive';
import { RouterOutlet } from './shared/pages/router-outlet';

@Component({
  selector: 'kpt-app-root',
  imports: [IonApp, IonSplitPane, LaterDirective, RouterOutlet],
  template: `
    <!-- Hidden until its texts are there, by opacity: after visibility Safari often doesn't draw it again. -->
    <ion-app [style.opacity]="language.hasTexts() ? null : 0" [inert]="!language.hasTexts()">
      <ion-split-pane contentId="main-content">
        <ion-router-outlet id="main-content" />
      </ion-split-pane>
      <ng-container [kptLater]="analytics" />
    </ion-app>
  `,
})
export class AppComponent implements OnInit {
  private readonly platform = inject(Platform);
  protected readonly language = inject(LanguageService);
  private readonly injector = inject(Injector);
  private readonly loadAhead = inject(LoadAhead);
  private readonly destroyRef = inject(DestroyRef);
  private readonly maintenance = inject(MaintenanceService);
  private readonly router = inject(Router);
  private readonly overlays = inject(Overlays);

  /**
   * An arrow function keeps `this`, so the template can hand it over for a later call. The
   * component's code is fetched when the callback runs, not with the app's first download.
   */
  protected readonly analytics = () =>
    this.loadAhead.rest(async () => {
      return (await import('./core/analytics/product-analytics-component')).ProductAnalyticsComponent;
    });

  constructor() {
    ignoreDoubleTaps();
    inject(BrowserBack).listen();
    const foreignForm = inject(ForeignForm);
    // Decides who gets the back key. A foreign form swallows it, because `next` isn't called. With
    // no overlay, or with loading indicators alone, `next` passes it on; otherwise the topmost
    // overlay is asked to leave.
    onBackKey('openOverlay', (next) => {
      if (foreignForm.coversPage()) return; // overlays below another company's form must stay: the form reports to them
      const overlays = overlaysOnScreen();
      const top = overlays.at(-1);
      if (!top || overlays.every(({ localName }) => localName === 'ion-loading')) next();
      else void this.overlays.leave(top);
    });
    document.addEventListener('visibilitychange', LocalTimeZone.follow); // the patient may come back after a flight
  }

  ngOnInit(): void {
    this.maintenance.maintenanceMode$.subscribe((isOn) => {
      // Shows no notice in a visit, which can do without the practice's services; the next page asks them again.
      if (isOn && isVisit(this.router.url)) {
        this.maintenance.clearMaintenanceMode();
        return;
      }
      // The second argument sets or clears the class outright, so the same value twice changes
      // nothing.
      document.body.classList.toggle('in-maintenance', isOn);
      if (isOn) void this.showMaintenance();
    });
    if (this.platform.is('capacitor')) {
      void import('./phone-habits').then(({ takeUpPhoneHabits }) => {
        // The import has ended the injection context of `ngOnInit`; without this, `inject` would
        // throw in there.
        runInInjectionContext(this.injector, takeUpPhoneHabits);
      });
      void this.watchVersionAndConnection(); // on a phone the code needs no download
    } else {
      keepTranslationsUpToDate();
      // In a browser the service's code is a download, so it waits its turn behind the first
      // screen.
      void this.loadAhead.rest(() => this.watchVersionAndConnection());
    }
    // Until this has run, Angular's own formatting finds no data for the locale 'vi'.
    void this.loadAhead.rest(async () => {
      LocalTimeZone.start();
      registerLocaleData((await import('@angular/common/locales/vi')).default, 'vi');
    });
  }

  /** Covers pages and modals and closes none, so that nothing typed there is lost. */
  private async showMaintenance(): Promise<void> {
    await this.overlays.presentNotice(
      () => import('./maintenance-page-component').then((m) => m.MaintenancePageComponent),
      {},
      {
        cssClass: 'modal-fullscreen z-1000',
        animated: false,
        // Ionic asks this at an attempt to dismiss, so the answer follows the flag's value at that
        // moment.
        canDismiss: () => Promise.resolve(!this.maintenance.isInMaintenanceMode), // keeps pages from closing the notice
      },
    );
  }

  private async watchVersionAndConnection(): Promise<void> {
    const { AppService } = await import('./core/updates/app-service');
    // The component may have gone during the import; going on would watch the network for nobody.
    if (this.destroyRef.destroyed) return;
    // Fetched here and not in a field, because a field would need the class, and with it the
    // service's code, from the start.
    const app = this.injector.get(AppService);
    void app.observeNetwork();
    void app.checkForUpdate();
    // Ends what `observeNetwork` began.
    this.destroyRef.onDestroy(() => void app.stopObserveNetwork());
  }
}
