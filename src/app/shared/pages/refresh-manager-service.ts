import { type DestroyRef, Injectable, type Signal } from '@angular/core';
import { LeaveRef } from '../../base/helpers/leave-ref';

type Flag = boolean | Signal<boolean>;

export interface RegistrablePage {
  readonly isLoading?: Flag;
  /** Whether it is already loading again. */
  readonly isRefreshing?: Flag;
  /** Whether the app is on its way to another page. */
  readonly isNavigating?: Flag;
  /** Resolves or fails when the page has nothing to save any more. */
  readonly saving?: Promise<unknown>;
  refreshData(): void;
}

/** Lets the menu ask the page on screen to load its data again, and wait for what it is saving. */
@Injectable({ providedIn: 'root' })
export class RefreshManagerService {
  private currentComponent: RegistrablePage | null = null;

  /** Makes this the page to refresh until it is left or, with its DestroyRef, destroyed. */
  register(page: RegistrablePage, ref: LeaveRef | DestroyRef): void {
    this.currentComponent = page;
    const forget = () => {
      this.unregister(page);
    };
    if (ref instanceof LeaveRef) ref.onLeave(forget);
    else ref.onDestroy(forget);
  }

  unregister(page: RegistrablePage): void {
    if (this.currentComponent === page) this.currentComponent = null;
  }

  triggerRefresh(): void {
    const page = this.currentComponent;
    if (page && ![page.isLoading, page.isRefreshing, page.isNavigating].some(isOn)) page.refreshData();
  }

  /** Resolves when the page on screen is no longer saving anything. Never fails. */
  async saveEnded(): Promise<void> {
    await Promise.allSettled([this.currentComponent?.saving]);
  }
}

function isOn(flag: Flag | undefined): boolean {
  return typeof flag === 'function' ? flag() : !!flag;
}
