import { Pipe, type PipeTransform } from '@angular/core';
import { toPlain } from './string-helpers';

/** Keeps the items that have the term anywhere in them, the names of their fields included. */
@Pipe({ name: 'searchFilter' })
export class SearchFilterPipe implements PipeTransform {
  transform<T>(items: T[] | null | undefined, term: string | null | undefined): T[] | null {
    if (!items) return null;
    if (!term) return items;
    const wanted = toPlain(term.trim()); // keyboards put a blank behind a word that they propose
    return items.filter((item) => toPlain(JSON.stringify(item)).includes(wanted));
  }
}
