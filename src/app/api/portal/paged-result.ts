export interface ItemList<T> {
  items?: T[];
}

/** A page of a longer list. Pages count from 1; an empty list has none. */
export interface PagedResult<T> extends ItemList<T> {
  currentPage: number;
  totalPages: number;
}
