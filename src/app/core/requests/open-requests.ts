import { Injectable, signal } from '@angular/core';

/** How many answers the app is waiting for. */
@Injectable({ providedIn: 'root' })
export class OpenRequests {
  readonly count = signal(0);

  add(change: 1 | -1): void {
    this.count.update((count) => count + change);
  }
}
