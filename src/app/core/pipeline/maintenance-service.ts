/*
 * Holds the maintenance state as two subjects, one for the mode and one for the announced window.
 * Both give a new subscriber the current value at once, and the getters read the same values
 * without subscribing.
 */
import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/** What the practice announces about its maintenance. */
export interface MaintenanceWindow {
  readonly customMessage: string;
  readonly windowStart: string;
  readonly windowEnd: string;
}

const noWindow: MaintenanceWindow = { customMessage: '', windowStart: '', windowEnd: '' };

/** Whether the services are down for maintenance, and until when. */
@Injectable({ providedIn: 'root' })
export class MaintenanceService {
  private readonly mode = new BehaviorSubject(false);
  private readonly window = new BehaviorSubject(noWindow);
  readonly maintenanceMode$ = this.mode.asObservable();
  readonly maintenanceWindow$ = this.window.asObservable();

  get isInMaintenanceMode(): boolean {
    return this.mode.value;
  }

  /** @uncalled */
  get maintenanceWindow(): MaintenanceWindow {
    return this.window.value;
  }

  setMaintenanceMode(mode: boolean, window?: MaintenanceWindow): void {
    // Repeated 503s don't emit the mode again. When it does change, it is emitted before the
    // window, so a subscriber to the mode may still read the old window.
    if (mode !== this.mode.value) this.mode.next(mode);
    if (window) this.setMaintenanceWindow(window);
  }

  setMaintenanceWindow(window: MaintenanceWindow): void {
    this.window.next(window);
  }

  /**
   * Also resets the window, which `setMaintenanceMode(false)` leaves as it is.
   */
  clearMaintenanceMode(): void {
    this.mode.next(false);
    this.window.next(noWindow);
  }
}
