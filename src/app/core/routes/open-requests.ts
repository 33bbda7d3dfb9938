import { Injectable, signal } from '@angular/core';

/** Counts the requests that wait for an answer. */
@Injectable({ providedIn: 'root' })
export class OpenRequests {
  readonly count = signal(0);

  add(change: 1 | -1): void {
    this.count.update((count) => count + change);
  }
}
