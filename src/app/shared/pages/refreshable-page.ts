import { DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ViewDidLeave, ViewWillEnter } from '@ionic/angular';
import { filter } from 'rxjs';
import { appReturns$ } from '../../base/helpers/app-returns';
import { LeaveRef } from '../../base/helpers/leave-ref';
import { RefreshManagerService, type RegistrablePage } from './refresh-manager-service';

/**
 * A page under the menu. Tapping its menu entry once more loads its data again, which comes from `pageData` and
 * `pageList`. Each page provides its own `LeaveRef`, for what must end when the page is left.
 */
export abstract class RefreshablePage implements RegistrablePage, ViewWillEnter, ViewDidLeave {
  protected readonly leaveRef = inject(LeaveRef);
  private readonly refreshManager = inject(RefreshManagerService);
  private readonly visibility = signal(false);
  protected readonly isOnScreen = this.visibility.asReadonly();

  constructor() {
    // Signing out removes the whole menu without calling `ionViewDidLeave` on its pages.
    inject(DestroyRef).onDestroy(() => {
      this.leaveRef.leave();
    });
  }

  abstract refreshData(): void;

  ionViewWillEnter(): void {
    this.refreshManager.register(this, this.leaveRef);
    this.visibility.set(true);
  }

  ionViewDidLeave(): void {
    this.visibility.set(false);
    this.leaveRef.leave();
  }

  /** Loads the data again when the patient comes back to the app. Called in constructors. */
  protected refreshOnReturn(): void {
    appReturns$
      .pipe(
        filter(() => this.isOnScreen()),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.refreshData();
      });
  }
}
