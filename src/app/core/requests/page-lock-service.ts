import { Injectable } from '@angular/core';

/** Counts who keeps a page or a job from going on. Names are the same in capitals and small letters. */
@Injectable({ providedIn: 'root' })
export class PageLockService {
  private readonly counts = new Map<string, number>();

  lock(name = ''): boolean {
    return this.set(name, this.count(name) + 1);
  }

  /** Whether somebody else still holds a lock. */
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
