export class ListOption<T = unknown> {
  constructor(
    readonly value: T,
    readonly text: string,
    readonly disabled = false,
    /** A second line, which is searched, too. */
    readonly detail?: string,
  ) {}
}
