import { Pipe, type PipeTransform } from '@angular/core';
import { toPlain } from './string-helpers';

/** Keeps the items that contain the text anywhere, even in the names of their fields. */
@Pipe({ name: 'searchFilter' })
export class SearchFilterPipe implements PipeTransform {
  transform<T>(items: T[] | null | undefined, term: string | null | undefined): T[] | null {
    if (!items) return null;
    if (!term) return items;
    const wanted = toPlain(term.trim()); // keyboards add a blank to words that they complete
    return items.filter((item) => toPlain(JSON.stringify(item)).includes(wanted));
  }
}
