/** What components tell their host: which one it is, and what has changed. */
export interface KitEvent<T = unknown> {
  readonly element: HTMLElement;
  readonly component: unknown;
  readonly value?: T;
  readonly previousValue?: T;
  /** The browser's event behind it. */
  readonly event?: Event;
}
