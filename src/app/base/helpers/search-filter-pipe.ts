import { Pipe, type PipeTransform } from '@angular/core';

/** Keeps the items that have the term anywhere in them, the names of their fields included. */
@Pipe({ name: 'searchFilter' })
export class SearchFilterPipe implements PipeTransform {
  transform<T>(items: T[] | null | undefined, term: string | null | undefined): T[] | null {
    if (!items) return null;
    if (!term) return items;
    return items.filter((item) => JSON.stringify(item).toLowerCase().includes(term.toLowerCase()));
  }
}
