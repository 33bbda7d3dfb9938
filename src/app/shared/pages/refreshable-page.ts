import { DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, fromEvent } from 'rxjs';
import { LeaveRef } from '../../base/helpers/leave-ref';
import { RefreshManagerService, type RegistrablePage } from './refresh-manager-service';

/**
 * A page under the menu, which asks it to load its data again when its entry is tapped once more.
 * What it shows comes from `pageData` and `pageList`. It provides its own LeaveRef, for what else ends with it.
 */
export abstract class RefreshablePage implements RegistrablePage {
  protected readonly leaveRef = inject(LeaveRef);
  private readonly refreshManager = inject(RefreshManagerService);
  private readonly visibility = signal(false);
  protected readonly isOnScreen = this.visibility.asReadonly();

  constructor() {
    // Signing out takes the whole menu away; its pages are not told that they are left.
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

  /** For the constructor of a page on which people wait for the practice: whoever comes back to the app sees what is new. */
  protected refreshOnReturn(): void {
    fromEvent(document, 'visibilitychange')
      .pipe(
        filter(() => !document.hidden && this.isOnScreen()),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.refreshData();
      });
  }
}
