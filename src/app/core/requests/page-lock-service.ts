import { Injectable } from '@angular/core';

/** Counts locks by name; upper and lower case are the same. */
@Injectable({ providedIn: 'root' })
export class PageLockService {
  private readonly counts = new Map<string, number>();

  lock(name = ''): boolean {
    return this.set(name, this.count(name) + 1);
  }

  /** Whether the name is still locked by another caller. */
  unlock(name = ''): boolean {
    this.set(name, Math.max(0, this.count(name) - 1));
    return this.isLocked(name);
  }

  resetLock(name = ''): boolean {
    return this.set(name, 0);
  }

  isLocked(name = ''): boolean {
    return this.count(name) > 0;
  }

  private count(name: string): number {
    return this.counts.get(name.toLowerCase()) ?? 0;
  }

  private set(name: string, count: number): true {
    this.counts.set(name.toLowerCase(), count);
    return true;
  }
}
