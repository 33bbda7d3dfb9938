import { Injectable } from '@angular/core';

/** Connections that stay open from page to page. They close before the next person signs in on this phone. */
@Injectable({ providedIn: 'root' })
export class ExistingConnections {
  private readonly closings: (() => Promise<void>)[] = [];

  /** Adds the function that closes a connection. */
  register(close: () => Promise<void>): void {
    this.closings.push(close);
  }

  async clear(): Promise<void> {
    await Promise.all(this.closings.map((close) => close()));
  }
}
