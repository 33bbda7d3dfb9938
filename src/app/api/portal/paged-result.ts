export interface ItemList<T> {
  /** Services leave an empty list out, or send null for it. */
  items?: T[] | null;
}

/** A page of a longer list. Pages count from 1; an empty list has none. */
export interface PagedResult<T> extends ItemList<T> {
  currentPage: number;
  totalPages: number;
}

/** A page whose list is there, even if it is empty. */
export interface FilledPage<T> extends PagedResult<T> {
  items: T[];
}
