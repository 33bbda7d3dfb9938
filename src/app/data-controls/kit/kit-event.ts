/** What a part of the kit tells its host: who speaks, and what has changed. */
export interface KitEvent<T = unknown> {
  readonly element: HTMLElement;
  readonly component: unknown;
  readonly value?: T;
  readonly previousValue?: T;
  /** What the person did, where the browser told it. */
  readonly event?: Event;
}
