import { DestroyRef, inject, signal } from '@angular/core';
import { RefreshManagerService, type RegistrablePage } from '../../core/refresh/refresh-manager-service';
import { LeaveRef } from '../helpers/leave-ref';

/**
 * A page under the menu, which asks it to load its data again when its entry is tapped once more.
 * It provides its own LeaveRef, loads by itself when it comes into view, and says with the three signals when it is busy.
 */
export abstract class RefreshablePage implements RegistrablePage {
  readonly isLoading = signal(false);
  readonly isRefreshing = signal(false);
  readonly isNavigating = signal(false);
  protected readonly leaveRef = inject(LeaveRef);
  private readonly refreshManager = inject(RefreshManagerService);

  constructor() {
    // Signing out takes the whole menu away; its pages are not told that they are left.
    inject(DestroyRef).onDestroy(() => {
      this.leaveRef.leave();
    });
  }

  abstract refreshData(): void;

  ionViewWillEnter(): void {
    this.refreshManager.register(this, this.leaveRef);
  }

  ionViewDidLeave(): void {
    this.leaveRef.leave();
  }
}
