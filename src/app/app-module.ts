import { provideHttpClient, withXhr } from '@angular/common/http';
import {
  type ApplicationRef,
  type DoBootstrap,
  inject,
  Injector,
  NgModule,
  provideAppInitializer,
  provideBrowserGlobalErrorListeners,
} from '@angular/core';
import { BrowserModule, REMOVE_STYLES_ON_COMPONENT_DESTROY } from '@angular/platform-browser';
import { RouteReuseStrategy } from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { provideMissingTranslationHandler, provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { FormsApiModule } from './api/forms/forms-api-module';
import { FormsV2ApiModule } from './api/forms-v2/forms-v2-api-module';
import { PortalApiModule } from './api/portal/portal-api-module';
import { PortalV2ApiModule } from './api/portal-v2/portal-v2-api-module';
import { SchedulerCacheApiModule } from './api/scheduler-cache/scheduler-cache-api-module';
import { SecureMessagingModule } from './api/secure-messaging/secure-messaging-module';
import { TelehealthApiModule } from './api/telehealth/telehealth-api-module';
import { NotificationApiModule } from './api/uncalled/notification/notification-api-module';
import { TelehealthV2ApiModule } from './api/uncalled/telehealth-v2/telehealth-v2-api-module';
import { AppComponent } from './app-component';
import { growingPauseMs } from './base/helpers/growing-pause';
import { AppSettingsService } from './core/config/app-settings-service';
import { appEnvironment, EnvironmentToken } from './core/config/environment';
import { serviceConfiguration } from './core/config/service-configuration';
import { EmailHeadsUp } from './core/guards/email-heads-up';
import { IdleService } from './core/idle/idle-service';
import { DictionaryLoader } from './core/language/dictionary-loader';
import { LanguageService } from './core/language/language-service';
import { NumberedTexts } from './core/language/numbered-texts';
import { LoggingModule } from './core/logging/logging-module';
import { SilentUiNotificationService } from './core/notifications/silent-ui-notification-service';
import { UiNotificationService } from './core/notifications/ui-notification-service';
import { AuthHeaderInterceptor } from './core/pipeline/auth-header-interceptor';
import { LeadInterceptor } from './core/pipeline/lead-interceptor';
import { MaintenanceInterceptor } from './core/pipeline/maintenance-interceptor';
import { TimeoutInterceptor } from './core/pipeline/timeout-interceptor';
import { UnauthorizedInterceptor } from './core/pipeline/unauthorized-interceptor';
import { withInterceptorClasses } from './core/pipeline/with-interceptor-classes';
import { AccessTokenProvider } from './core/session/access-token-provider';
import { GuestPass } from './core/session/guest-pass';
import { HomePreparation } from './core/session/home-preparation';
import { InactivityWatch } from './core/session/inactivity-watch';
import { PendingTaskService } from './core/session/pending-task-service';
import { StoredTokenProvider } from './core/session/stored-token-provider';
import { LazyEmailHeadsUp } from './lazy-email-heads-up';
import { LazyGuestPass } from './lazy-guest-pass';
import { LazyHomePreparation } from './lazy-home-preparation';
import { provideIonic } from './provide-ionic';
import { AppRoutingModule } from './root-routes';

/** Requests pass them in this order, responses in the reverse one. */
const interceptors = withInterceptorClasses(
  LeadInterceptor,
  TimeoutInterceptor,
  UnauthorizedInterceptor,
  AuthHeaderInterceptor,
  MaintenanceInterceptor,
);

const portal = serviceConfiguration('API_BASE_PATH', { over: () => inject(AppSettingsService).appSettings });
const forms = serviceConfiguration('FORM_SERVICE_BASE_PATH');
const telehealth = serviceConfiguration('TELEHEALTH_WEB_API_BASE', { withCredentials: true });

/** Whether pages and overlays may move: some people get dizzy. */
const hasMotion = !matchMedia('(prefers-reduced-motion: reduce)').matches;

/** Runs before the first screen. Creates each service only when its turn comes: REST clients need loaded settings. */
async function start(): Promise<void> {
  const injector = inject(Injector);
  injector.get(LanguageService).start(); // loads the dictionary meanwhile
  await injector.get(AppSettingsService).loadAppSettings();
  await injector.get(PendingTaskService).handlePendingTask();
  if (!('Capacitor' in window)) return; // a browser opens links by itself
  const [{ releasePhone }, { DeepLinkService }] = await Promise.all([
    import('./phone-habits'),
    import('./core/links/deep-link-service'),
  ]);
  releasePhone(); // before a visit opens, which keeps the phone awake
  const links = injector.get(DeepLinkService);
  await links.processColdStart();
  links.registerDeepLinkMappers();
}

/** Puts the app together: chooses implementations and the services' addresses. Imports nothing that shows a screen. */
@NgModule({
  imports: [
    BrowserModule,
    AppRoutingModule,
    LoggingModule,
    PortalApiModule.forRoot(portal),
    PortalV2ApiModule.forRoot(portal),
    FormsApiModule.forRoot(forms),
    FormsV2ApiModule.forRoot(forms),
    TelehealthApiModule.forRoot(telehealth),
    TelehealthV2ApiModule.forRoot(telehealth),
    SchedulerCacheApiModule.forRoot(serviceConfiguration('SCHEDULER_CACHE_API_BASE')),
    NotificationApiModule.forRoot(
      serviceConfiguration('NOTIFICATION_SERVICE_URL', { over: () => window.deviceConfig }),
    ),
    SecureMessagingModule.forRoot({
      SECURE_MESSAGING_API_BASE:
        window.tarnelRuntimeConfig?.SECURE_MESSAGING_API_BASE ?? appEnvironment.SECURE_MESSAGING_API_BASE,
    }),
  ],
  providers: [
    provideBrowserGlobalErrorListeners(),
    provideIonic({
      mode: 'ios',
      innerHTMLTemplatesEnabled: true,
      useSetInputAPI: true, // lets modals have signals as inputs
      animated: hasMotion,
      swipeBackEnabled: hasMotion, // without it, a swipe from the edge would leave the page, but show it as before
      scrollAssist: !('Capacitor' in window), // knows no footer: on a phone `showFocusedField` does its job
    }),
    // `withXhr`, because Angular's default refuses to report how much of a photo has been sent.
    provideHttpClient(withXhr(), interceptors),
    provideTranslateService({
      loader: provideTranslateLoader(DictionaryLoader),
      missingTranslationHandler: provideMissingTranslationHandler(NumberedTexts),
      retry: { count: Infinity, delay: growingPauseMs },
    }),
    provideAppInitializer(start),
    { provide: 'environment', useValue: appEnvironment },
    { provide: EnvironmentToken, useValue: appEnvironment },
    // Keeps a page's styles when the page has gone: an overlay that it opened may still be closing.
    { provide: REMOVE_STYLES_ON_COMPONENT_DESTROY, useValue: false },
    { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
    { provide: UiNotificationService, useExisting: SilentUiNotificationService },
    { provide: AccessTokenProvider, useExisting: StoredTokenProvider },
    { provide: InactivityWatch, useExisting: IdleService },
    { provide: EmailHeadsUp, useExisting: LazyEmailHeadsUp },
    { provide: GuestPass, useExisting: LazyGuestPass },
    { provide: HomePreparation, useExisting: LazyHomePreparation },
  ],
})
export class AppModule implements DoBootstrap {
  ngDoBootstrap(app: ApplicationRef): void {
    app.bootstrap(AppComponent);
  }
}
