import { type Binding, Component, inputBinding, signal } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { LocalTimeZone } from '../../core/language/local-time-zone';
import type { GridColumn } from '../kit/grid/grid-column';
import type { GridData } from '../kit/grid/grid-source';
import type { Query } from '../kit/query';
import { DataGridComponent } from './data-grid-component';
import { GridUserKeyGenerator } from './grid-user-key-generator';

const people = [
  { id: 1, name: 'Maya', city: 'Huế' },
  { id: 2, name: 'Sam', city: 'Austin' },
  { id: 3, name: 'Grace', city: 'Austin' },
];
const columns: readonly GridColumn[] = [{ dataField: 'name' }, { dataField: 'city', filterValues: ['Austin'] }];

@Component({
  imports: [DataGridComponent],
  template: `
    <kpt-data-grid
      keyExpr="id"
      [dataSource]="people"
      [columnsByFormat]="[{ dataField: 'name' }, { dataField: 'city', cellTemplate: 'badge' }]"
      [customTemplates]="[
        { name: 'badge', template: badge },
        { name: 'toolbarTitle', template: title },
      ]"
      [masterDetail]="{ enabled: true, autoExpandAll: true, template: details }"
      [finalToolBarOptionTemplate]="more"
    />
    <ng-template #badge let-item="item"
      ><b>{{ item.value }}!</b></ng-template
    >
    <ng-template #title><h2>Patients</h2></ng-template>
    <ng-template #details let-item="item"
      ><i>More about {{ item.data.name }}</i></ng-template
    >
    <ng-template #more><button type="button">Invite</button></ng-template>
  `,
})
class HostComponent {
  readonly people = people;
}

describe('DataGridComponent', () => {
  let fixture: ComponentFixture<unknown> | undefined;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        {
          provide: GridUserKeyGenerator,
          useValue: { getUserKeyAndClientUserKey: (key: string) => of([`maya ${key}`, `maya at work ${key}`]) },
        },
      ],
    });
    localStorage.clear();
    sessionStorage.clear();
  });

  async function open(dataSource: GridData, ...more: Binding[]): Promise<DataGridComponent> {
    fixture?.destroy();
    const grid = TestBed.createComponent(DataGridComponent, {
      bindings: [inputBinding('dataSource', signal(dataSource)), inputBinding('keyExpr', signal('id')), ...more],
    });
    fixture = grid;
    await grid.whenStable();
    return grid.componentInstance;
  }

  const heads = () => texts('th');
  const names = () => texts('tr[aria-selected] td:first-of-type');
  const texts = (selector: string) =>
    [...(fixture?.nativeElement as HTMLElement).querySelectorAll<HTMLElement>(selector)].map((one) =>
      one.innerText.trim(),
    );

  it('has its layout back after a reload, and in a new tab without what was being looked for', async () => {
    const openStored = () =>
      open(
        people,
        inputBinding('columnsByFormat', signal(columns)),
        inputBinding('stateStoreEnabled', signal(true)),
        inputBinding('baseDxDataGridStateStorageKey', signal('patients')),
      );
    const { grid } = await openStored();
    expect(names()).toEqual(['Sam', 'Grace']);
    grid.moveColumn('city', 'name');
    grid.setFilter({ dataField: 'city' }, 'header', null);
    grid.searchByText('a');
    grid.setSelection([2]);
    await fixture?.whenStable();

    const reloaded = await openStored();
    expect(heads()).toEqual(['City', 'Name']);
    expect(reloaded.grid.searchText()).toBe('a');
    expect(reloaded.selectedRowKeys()).toBeNull();
    await expect.poll(names).toHaveLength(3);

    sessionStorage.clear();
    await openStored();
    expect(heads()).toEqual(['City', 'Name']);
    expect(names()).toHaveLength(2);
  });

  it('asks its host anew when the time zone has changed, if it is told to', async () => {
    const load = vi.fn(() => people);
    const isTold = signal(false);
    await open({ load }, inputBinding('refreshOnLocalTimeZoneChanged', isTold));
    LocalTimeZone.localTimeZoneChanged.next('Asia/Ho_Chi_Minh');
    expect(load).toHaveBeenCalledTimes(1);
    isTold.set(true);
    await fixture?.whenStable();
    LocalTimeZone.localTimeZoneChanged.next('Asia/Ho_Chi_Minh');
    expect(load).toHaveBeenCalledTimes(2);
  });

  it('selects all of what it shows: no row that has been deleted, none of an earlier search', async () => {
    const everything = new Subject<typeof people>();
    const load = ({ take }: Query) => (take === Infinity ? everything : people);
    const { grid, selectedRowKeys } = await open(
      { load, remove: vi.fn() },
      inputBinding('pagingEnabled', signal(true)),
    );
    grid.selectAll(true);
    grid.searchByText('Maya');
    everything.next(people);
    expect(selectedRowKeys()).toBeNull();
    grid.selectAll(true);
    everything.next(people);
    expect(selectedRowKeys()).toEqual([1, 2, 3]);
    await grid.editing.remove(2, people[1]);
    expect(selectedRowKeys()).toEqual([1, 3]);
  });

  it('keeps closed groups and the size of a page while other things change', async () => {
    const hasFilters = signal(false);
    const { grid } = await open(
      people,
      inputBinding('columnsByFormat', signal([{ dataField: 'name' }, { dataField: 'city', groupIndex: 0 }])),
      inputBinding('groupingEnabled', signal(true)),
      inputBinding('pagingEnabled', signal(true)),
      inputBinding('filterRowVisible', hasFilters),
    );
    (fixture?.nativeElement as HTMLElement).querySelector<HTMLElement>('.group button')?.click();
    await fixture?.whenStable();
    grid.setPageSize(50);
    grid.sortAs({ dataField: 'name' }, 'asc');
    hasFilters.set(true);
    await fixture?.whenStable();
    expect(texts('tbody tr')).toEqual(['City: Austin (2 elements)', 'City: Huế (1 elements)', 'Maya']);
    expect(grid.pageSize()).toBe(50);
  });

  it('shows the templates of its host: in cells, below rows, in the toolbar', async () => {
    fixture = TestBed.createComponent(HostComponent);
    await fixture.whenStable();
    expect(texts('td b')).toEqual(['Huế!', 'Austin!', 'Austin!']);
    expect(texts('i')).toEqual(people.map(({ name }) => `More about ${name}`));
    expect(texts('.kpt-grid-toolbar > :is(h2, button)')).toEqual(['Patients', 'Invite']);
  });
});
