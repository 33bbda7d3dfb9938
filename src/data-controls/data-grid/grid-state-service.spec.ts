/*
 * Checks that a layout from local storage gets its filters from the columns' defaults.
 */
import { TestBed } from '@angular/core/testing';
import { GridStateService } from './grid-state-service';

describe('GridStateService', () => {
  it('gives each column of a lasting layout its own filter back, with a field or without', () => {
    const columns = [
      { dataField: 'city', filterValues: ['Huế'] },
      { name: 'initial', filterValues: ['M'] },
      { name: 'age' },
    ];
    const layouts = columns.map(({ dataField, name }) => ({ dataField, name }));
    // Nothing is stored under the session key, whose layout would win and be returned as it is.
    localStorage.setItem('maya', JSON.stringify({ columns: layouts }));
    const state = TestBed.inject(GridStateService).loadState(columns, 'maya', 'maya at work');
    // `age` has no default filter and gets null, not undefined.
    expect(state?.columns?.map(({ filterValues }) => filterValues)).toEqual([['Huế'], ['M'], null]);
  });
});
