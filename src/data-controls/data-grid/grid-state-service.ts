import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, type Observable, of } from 'rxjs';
import { columnId, type ColumnLayout, type GridColumn } from '../kit/grid/grid-column';
import type { GridState } from '../kit/grid/grid-state';
import { GridUserKeyGenerator, type StorageKeys } from './grid-user-key-generator';

type Place = 'localStorage' | 'sessionStorage';
type Columns = readonly GridColumn[] | null | undefined;

/** What is kept of a layout, beside its columns, once the browser tab is closed. */
const lasting: readonly (keyof GridState)[] = ['pageSize'];

/** Stores the layouts of grids: each as a whole for the browser tab, and without its filters for later visits. */
@Injectable({ providedIn: 'root' })
export class GridStateService {
  private readonly keyGenerator = inject(GridUserKeyGenerator, { optional: true });

  async saveGridState(state: GridState, gridId: string | null, columns: Columns): Promise<void> {
    const keys = await firstValueFrom(this.getStorageKeys(gridId, columns), { defaultValue: null });
    if (!keys) return;
    const { selectedRowKeys: _, ...whole } = state;
    store('sessionStorage', keys[1], whole);
    store('localStorage', keys[0], withoutFilters(whole));
  }

  getSavedGridState(gridId: string | null, columns: Columns): Observable<GridState | null> {
    return this.getStorageKeys(gridId, columns).pipe(map((keys) => keys && this.loadState(columns ?? [], ...keys)));
  }

  loadState(columns: readonly GridColumn[], localKey: string, sessionKey: string): GridState | null {
    const kept = read('localStorage', localKey);
    return read('sessionStorage', sessionKey) ?? (kept && this.restoreDefaultFilters(columns, kept));
  }

  /** Clears all of the tab's storage, also what doesn't belong to grids. */
  clearGridSessionState(): void {
    sessionStorage.clear();
  }

  restoreDefaultFilters(columns: readonly GridColumn[], state: GridState): GridState {
    const withDefault = (layout: ColumnLayout): ColumnLayout => {
      const column = columns.find((one) => columnId(one) === columnId(layout));
      return column ? { ...layout, filterValues: column.filterValues ?? null } : layout;
    };
    return { ...state, columns: state.columns?.map(withDefault) ?? [] };
  }

  getStorageKeys(gridId: string | null, columns: Columns): Observable<StorageKeys | null> {
    if (!this.keyGenerator || !gridId || !columns) return of(null);
    return this.keyGenerator.getUserKeyAndClientUserKey(this.getBaseStorageKey(gridId, columns));
  }

  getBaseStorageKey(gridId: string, columns: readonly GridColumn[]): string {
    return `grid-${gridId}-${JSON.stringify(columns.map(({ dataField, name }) => dataField ?? name).filter(Boolean))}`;
  }
}

function withoutFilters({ columns, ...state }: GridState): GridState {
  const isKept = ([name]: [string, unknown]) => !name.toLowerCase().includes('filter');
  return {
    ...Object.fromEntries(Object.entries(state).filter(([name]) => lasting.includes(name as keyof GridState))),
    columns: (columns ?? []).map((column) => Object.fromEntries(Object.entries(column).filter(isKept))),
  };
}

/** Stores a layout if it can: a full storage must not stop anybody's work. */
function store(storage: Place, key: string, state: GridState): void {
  try {
    window[storage].setItem(key, JSON.stringify(state));
  } catch (failure) {
    console.warn('The layout of the grid could not be stored', failure);
  }
}

/** Null also for a value that can't be read. */
function read(storage: Place, key: string): GridState | null {
  try {
    const state = JSON.parse(window[storage].getItem(key) ?? 'null') as GridState | null;
    return Array.isArray(state?.columns) ? state : null;
  } catch {
    return null;
  }
}
