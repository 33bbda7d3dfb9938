import { Injectable } from '@angular/core';

/** Lines that stay open from page to page. The next one to sign in on this phone may be somebody else: they end before that. */
@Injectable({ providedIn: 'root' })
export class ExistingConnections {
  private readonly closings: (() => Promise<void>)[] = [];

  /** Whoever may open a line says how to close it. */
  register(close: () => Promise<void>): void {
    this.closings.push(close);
  }

  async clear(): Promise<void> {
    await Promise.all(this.closings.map((close) => close()));
  }
}
