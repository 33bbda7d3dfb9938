import { inject, Injectable, Injector } from '@angular/core';
import { LoadAhead } from './core/routes/load-ahead';
import { HomePreparation } from './core/session/home-preparation';

@Injectable({ providedIn: 'root' })
export class LazyHomePreparation extends HomePreparation {
  private readonly injector = inject(Injector);
  private readonly loadAhead = inject(LoadAhead);

  /** Loads code in the order of use: the question about biometrics, the email check, menu and home, a form to sign. */
  loadCode(): void {
    const parts = [
      () => import('@ionic/angular/alert-controller'),
      () => import('./features/sign-in/verify-email/email-heads-up-service'),
      () => import('./main-menu/main-menu-routes'),
      () => import('./features/home/dashboard/dashboard-routes'),
      () => import('./features/clinical-forms/handlers/create-handler'),
    ];
    for (const part of parts) void this.loadAhead.next<unknown>(part);
  }

  /** Reads the feature flags that the list of appointments waits for. */
  askFlags(): void {
    void this.loadAhead.next(async () => {
      const { SchedulerCacheFeatureFlagService } =
        await import('./features/appointments/list/scheduler-cache-feature-flag-service');
      this.injector.get(SchedulerCacheFeatureFlagService).read().subscribe();
    });
  }
}
