import { type Binding, Component, inputBinding, isSignal, outputBinding, type Signal, signal } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { page, userEvent } from 'vitest/browser';
import { LocalTimeZone } from '../../core/language/local-time-zone';
import type { GridColumn } from '../kit/grid/grid-column';
import type { GridEvent } from '../kit/grid/grid-event';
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

  async function open(data: GridData | Signal<GridData>, ...more: Binding[]): Promise<DataGridComponent> {
    fixture?.destroy();
    const grid = TestBed.createComponent(DataGridComponent, {
      bindings: [
        inputBinding('dataSource', isSignal(data) ? data : signal(data)),
        inputBinding('keyExpr', signal('id')),
        ...more,
      ],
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

  it('stays on its page when a changed list is set', async () => {
    const data = signal(people);
    const paged = [inputBinding('pagingEnabled', signal(true)), inputBinding('pageSize', signal(1))];
    const { grid } = await open(data, ...paged);
    grid.setPage(1);
    data.set([...people]);
    await fixture?.whenStable();
    expect(names()).toEqual(['2']);
    data.set(people.slice(0, 1));
    await expect.poll(names).toEqual(['1']);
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

  describe('that is edited', () => {
    const cells: Binding[] = [
      inputBinding('columnsByFormat', signal([{ dataField: 'name' }, { dataField: 'city' }])),
      inputBinding('allowEdit', signal(true)),
      inputBinding('allowUpdate', signal(true)),
    ];
    const cell = (text: string) => page.getByRole('cell', { name: text, exact: true });

    it('waits for a row that is being saved: nothing typed is lost, and the next cell opens after it', async () => {
      const answers: (() => void)[] = [];
      const update = vi.fn(() => new Promise<void>((resolve) => answers.push(resolve)));
      const { grid } = await open({ load: () => people, update }, ...cells);
      await cell('Maya').click();
      const field = page.getByRole('textbox', { name: 'Name' });
      await field.fill('May');
      const first = grid.editing.save();
      await expect.element(field).toHaveAttribute('readonly');
      const second = grid.editing.save();
      grid.editing.cancel();
      await cell('Sam').click();
      await expect.element(field).toHaveValue('May');
      answers[0]?.();
      expect(await Promise.all([first, second])).toEqual([true, true]);
      await expect.element(field).toHaveValue('Sam');
      await field.fill('Samuel');
      await userEvent.keyboard('{Enter}');
      answers[1]?.();
      expect(update.mock.calls).toEqual([
        [1, { name: 'May' }],
        [2, { name: 'Samuel' }],
      ]);
    });

    it('ends with a sentence when the row is gone from new data, and the next cell opens', async () => {
      const data = signal<GridData>(people);
      fixture = TestBed.createComponent(DataGridComponent, {
        bindings: [inputBinding('dataSource', data), inputBinding('keyExpr', signal('id')), ...cells],
      });
      await fixture.whenStable();
      await cell('Maya').click();
      await page.getByRole('textbox', { name: 'Name' }).fill('May');
      data.set(people.slice(1).map((person) => ({ ...person })));
      await cell('Sam').click();
      await expect.element(page.getByRole('textbox', { name: 'Name' })).toHaveValue('Sam');
      await expect
        .element(page.getByRole('alert').getByText('This row is no longer in the list. Its last change was not saved.'))
        .toBeVisible();
    });

    it('ends with a sentence, too, when a search has hidden the row that is not accepted', async () => {
      const refuse = outputBinding<GridEvent>('rowValidatingEvent', (event) => {
        event['isValid'] = false;
      });
      const { grid } = await open(people, refuse, ...cells);
      await cell('Maya').click();
      await page.getByRole('textbox', { name: 'Name' }).fill('');
      grid.searchByText('Sam');
      await expect.element(cell('Grace')).not.toBeInTheDocument();
      await cell('Sam').click();
      await expect.element(page.getByRole('textbox', { name: 'Name' })).toHaveValue('Sam');
      await expect
        .element(page.getByRole('alert'))
        .toHaveTextContent('This row is no longer in the list. Its last change was not saved.');
    });

    it('keeps a date that it can not read, and says so', async () => {
      const [born, visit] = [new Date(1990, 3, 12), { id: 1, born: new Date(1990, 3, 12) }];
      await open([visit], inputBinding('columnsByFormat', signal([{ dataField: 'born' }])), ...cells.slice(1));
      await cell('04/12/1990').click();
      const field = page.getByRole('textbox', { name: 'Born' });
      await field.fill('02302026');
      await userEvent.keyboard('{Enter}');
      await expect.element(page.getByRole('alert')).toHaveTextContent('Value must be a date or time');
      await expect.element(field).toHaveValue('02/30/2026');
      expect(visit.born).toEqual(born);
    });
  });

  it('follows what a script sets later', async () => {
    const later = { selectionMode: signal('single'), allowEdit: signal(false), gridCountLabel: signal('Count') };
    const { grid } = await open(
      people,
      inputBinding('allowAdd', signal(true)),
      inputBinding('countColumnDataField', signal('name')),
      ...Object.entries(later).map(([name, value]) => inputBinding(name, value)),
    );
    later.selectionMode.set('multiple');
    later.allowEdit.set(true);
    later.gridCountLabel.set('People');
    await fixture?.whenStable();
    expect(grid.tools()).toEqual(['select']);
    await expect.element(page.getByRole('button', { name: 'Add' })).toBeVisible();
    expect(texts('tfoot td')).toContain('People: 3');
  });

  it('shows the templates of its host: in cells, below rows, in the toolbar', async () => {
    fixture = TestBed.createComponent(HostComponent);
    await fixture.whenStable();
    expect(texts('td b')).toEqual(['Huế!', 'Austin!', 'Austin!']);
    expect(texts('i')).toEqual(people.map(({ name }) => `More about ${name}`));
    expect(texts('.kpt-grid-toolbar > :is(h2, button)')).toEqual(['Patients', 'Invite']);
  });
});
