/*
 * Drives the grid in a real browser and judges it by the text it shows, by the focus and by the
 * calls that reach a host's `load`, `update` and `remove`. `open` replaces the current grid, binds
 * signals to its inputs and waits until it is stable; `texts`, `heads` and `names` then read from
 * whatever `fixture` holds. A test that sets a bound signal later has to wait for the fixture or
 * poll, as the page follows with the next change detection. Sources that answer late, refuse or
 * never answer are built from promises, subjects and mocks, so that the order of events is in the
 * test's hands.
 */
import { type Binding, Component, inputBinding, isSignal, outputBinding, type Signal, signal } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { of, Subject } from 'rxjs';
import { page, userEvent } from 'vitest/browser';
import { wait } from '../../app/base/helpers/wait';
import { LocalTimeZone } from '../../app/core/language/local-time-zone';
import { focusField } from '../kit/focus-field';
import type { GridColumn } from '../kit/grid/grid-column';
import type { GridEvent } from '../kit/grid/grid-event';
import type { GridData } from '../kit/grid/grid-source';
import type { Query } from '../kit/query';
import { DataGridComponent } from './data-grid-component';
import { GridUserKeyGenerator } from './grid-user-key-generator';

/**
 * Two of the three live in Austin, so a filter on that city leaves two rows, and grouping makes a
 * group of two and a group of one. The tests share this array: the one that saves new rows passes
 * `[...people]`, and those whose `update` writes into rows copy each row first.
 */
const people = [
  { id: 1, name: 'Maya', city: 'Huế' },
  { id: 2, name: 'Sam', city: 'Austin' },
  { id: 3, name: 'Grace', city: 'Austin' },
];
/**
 * The city starts with a filter, so a grid without a stored layout shows Sam and Grace. Three rows
 * therefore prove that a stored, cleared filter has won over this one.
 */
const columns: readonly GridColumn[] = [{ dataField: 'name' }, { dataField: 'city', filterValues: ['Austin'] }];

/**
 * Hands over templates as an Angular page does. `badge` is picked by the `cellTemplate` of a
 * column and `toolbarTitle` by its fixed name, while the details and the extra toolbar button have
 * inputs of their own.
 */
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
  /**
   * A template sees the members of its class, not the constants of the file.
   */
  readonly people = people;
}

describe('DataGridComponent', () => {
  // The type is open because this holds either a bare grid or the host component. The helpers read
  // it at the moment they are called, so after a second `open` they see the new grid.
  let fixture: ComponentFixture<unknown> | undefined;

  beforeEach(() => {
    // Answers at once with two keys made from the grid's own: `patients` becomes `maya patients`
    // and `maya at work patients`.
    TestBed.configureTestingModule({
      providers: [
        {
          provide: GridUserKeyGenerator,
          useValue: { getUserKeyAndClientUserKey: (key: string) => of([`maya ${key}`, `maya at work ${key}`]) },
        },
      ],
    });
    // Both storages outlive a test. A layout left in them could be loaded by the next grid that
    // uses the same key.
    localStorage.clear();
    sessionStorage.clear();
  });

  // Takes plain data or a signal. A signal is bound as it is, so a later `set` gives the open grid
  // another list; plain data are wrapped, since a binding needs something to call. Because the
  // previous grid is destroyed first, a second call works like a reload: what the new grid knows
  // of the old one comes from the browser's storage.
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
  // Reads the first cell of each row that has `aria-selected`, whichever column that is: the id in
  // a grid without set columns, the city after that column has been moved to the front. A cell
  // with an open field gives an empty text, as `innerText` leaves out what an input holds.
  const names = () => texts('tr[aria-selected] td:first-of-type');
  // Gives the rendered texts in the order of the document, so a whole list can be compared, with
  // its order.
  const texts = (selector: string) =>
    [...(fixture?.nativeElement as HTMLElement).querySelectorAll<HTMLElement>(selector)].map((one) =>
      one.innerText.trim(),
    );

  it('has its layout back after a reload, and in a new tab without what was being looked for', async () => {
    // Uses the same storage key each time, so the second and third calls find what the first grid
    // has stored.
    const openStored = () =>
      open(
        people,
        inputBinding('columnsByFormat', signal(columns)),
        inputBinding('stateStoreEnabled', signal(true)),
        inputBinding('baseDxDataGridStateStorageKey', signal('patients')),
      );
    const { grid } = await openStored();
    expect(names()).toEqual(['Sam', 'Grace']);
    // Changes four things with different lifetimes: the order of the columns has to outlive the
    // tab, the filter and the search text a reload, and the selection neither.
    grid.moveColumn('city', 'name');
    grid.setFilter({ dataField: 'city' }, 'header', null);
    grid.searchByText('a');
    grid.setSelection([2]);
    // Storing happens in an effect. It has to run before the next `openStored` destroys this grid.
    await fixture?.whenStable();

    const reloaded = await openStored();
    expect(heads()).toEqual(['City', 'Name']);
    expect(reloaded.grid.searchText()).toBe('a');
    expect(reloaded.selectedRowKeys()).toBeNull();
    // All three names contain an "a", so the restored search hides nobody, and the cleared filter
    // lets Maya in again.
    await expect.poll(names).toHaveLength(3);

    // A new tab shares `localStorage` but starts with an empty `sessionStorage`. The columns keep
    // their order, while the filter is again the column's own, which leaves two rows.
    sessionStorage.clear();
    await openStored();
    expect(heads()).toEqual(['City', 'Name']);
    expect(names()).toHaveLength(2);
  });

  it('asks its host again when the time zone has changed, if it is told to', async () => {
    const load = vi.fn(() => people);
    const isTold = signal(false);
    await open({ load }, inputBinding('refreshOnLocalTimeZoneChanged', isTold));
    // The input is still false here, so the single call made on opening stays the only one. The
    // subject is static; the grid calls `load` within `next`, hence no waiting before the count is
    // checked.
    LocalTimeZone.localTimeZoneChanged.next('Asia/Ho_Chi_Minh');
    expect(load).toHaveBeenCalledTimes(1);
    isTold.set(true);
    // The changed signal reaches the input with the next change detection. Without this wait the
    // second event would still meet the old value.
    await fixture?.whenStable();
    LocalTimeZone.localTimeZoneChanged.next('Asia/Ho_Chi_Minh');
    expect(load).toHaveBeenCalledTimes(2);
  });

  it('selects all of what it shows: no row that has been deleted, none of an earlier search', async () => {
    // Answers when the test says so, which leaves room for a search between the request for all
    // rows and its answer.
    const everything = new Subject<typeof people>();
    // `selectAll(true)` asks for all rows with an infinite `take`. Queries for a page get their
    // rows at once.
    const load = ({ take }: Query) => (take === Infinity ? everything : people);
    const { grid, selectedRowKeys } = await open(
      { load, remove: vi.fn() },
      inputBinding('pagingEnabled', signal(true)),
    );
    grid.selectAll(true);
    // The request for all rows is still open when the search begins. Its answer belongs to the
    // earlier view and must select nothing, so the selection stays null.
    grid.searchByText('Maya');
    everything.next(people);
    expect(selectedRowKeys()).toBeNull();
    // This time no search comes in between and the answer counts. The source ignores the search
    // text and returns three rows, hence the keys 1, 2 and 3; deleting Sam then has to take 2 out
    // of the selection.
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
    // Pages count from 0, so with one row to a page this is the second, with id 2. No columns are
    // set, which is why `names` gives ids here.
    grid.setPage(1);
    // The same rows in a new array: the signal compares by identity and tells the grid of a
    // change.
    data.set([...people]);
    await fixture?.whenStable();
    expect(names()).toEqual(['2']);
    // One row makes one page. The second no longer exists, so the grid has to go back to the
    // first.
    data.set(people.slice(0, 1));
    await expect.poll(names).toEqual(['1']);
  });

  it('keeps closed groups and the size of a page while other things change', async () => {
    // Stands for the other things that change: setting it makes the grid's settings anew,
    // including the page size that the host gave.
    const hasFilters = signal(false);
    const { grid } = await open(
      people,
      inputBinding('columnsByFormat', signal([{ dataField: 'name' }, { dataField: 'city', groupIndex: 0 }])),
      inputBinding('groupingEnabled', signal(true)),
      inputBinding('pagingEnabled', signal(true)),
      inputBinding('filterRowVisible', hasFilters),
    );
    // Closes the first group, Austin.
    (fixture?.nativeElement as HTMLElement).querySelector<HTMLElement>('.group button')?.click();
    await fixture?.whenStable();
    grid.setPageSize(50);
    grid.sortAs({ dataField: 'name' }, 'asc');
    hasFilters.set(true);
    await fixture?.whenStable();
    // Austin has no rows below its heading, so it has stayed closed through the sorting and the
    // new settings, while Huế still shows Maya.
    expect(texts('tbody tr')).toEqual(['City: Austin (2 elements)', 'City: Huế (1 elements)', 'Maya']);
    expect(grid.pageSize()).toBe(50);
  });

  // An exact name is needed because "May" would also match the cell "Maya".
  const cell = (text: string) => page.getByRole('cell', { name: text, exact: true });
  const field = (name: string) => page.getByRole('textbox', { name });

  describe('that is edited', () => {
    // The columns come first so that tests with columns of their own can leave them out with
    // `cells.slice(1)`. Both permissions are needed, as the grid allows updates only if
    // `allowEdit` and `allowUpdate` are set.
    const cells: Binding[] = [
      inputBinding('columnsByFormat', signal([{ dataField: 'name' }, { dataField: 'city' }])),
      inputBinding('allowEdit', signal(true)),
      inputBinding('allowUpdate', signal(true)),
    ];

    it('is done with a cell once it is left: the next opens at once, and changes of a row go one after another', async () => {
      // Collects the `resolve` of each update, so a change stays on its way until the test answers
      // it.
      const answers: (() => void)[] = [];
      const update = vi.fn(() => new Promise<void>((resolve) => answers.push(resolve)));
      await open({ load: () => people, update }, ...cells);
      await cell('Maya').click();
      await field('Name').fill('May');
      // Leaving the name sends the first change, and the city opens although no answer has come.
      await cell('Huế').click();
      await field('City').fill('Hanoi');
      await userEvent.keyboard('{Enter}');
      await expect.element(cell('Hanoi')).toHaveFocus();
      await expect.element(cell('Hanoi')).toHaveClass('unsaved');
      await userEvent.keyboard('{ArrowLeft}{Enter}');
      await expect.element(field('Name')).toHaveValue('May');
      // Two changes have been made but one has been sent: the second is in the same row and waits
      // for the answer to the first.
      expect(update.mock.calls).toEqual([[1, { name: 'May' }]]);
      answers[0]?.();
      await expect
        .poll(() => update.mock.calls)
        .toEqual([
          [1, { name: 'May' }],
          [1, { city: 'Hanoi' }],
        ]);
      // The answer to the earlier change of this cell must not close the field that has been
      // opened again since.
      await expect.element(field('Name')).toHaveValue('May');
    });

    it('keeps a refused text in its cell, however the list changes, until it is mended, given up or deleted', async () => {
      const items = people.map((person) => ({ ...person }));
      // Refuses names of fewer than four letters: "May", "G" and the empty text fail, "Maja"
      // passes. It throws at once instead of returning a rejected promise, and the grid has to
      // treat that as a refusal too.
      const update = vi.fn((id: unknown, { name }: { name?: string }) => {
        if (!name || name.length < 4) throw new Error('Too short');
        Object.assign(items.find((item) => item.id === id) ?? {}, { name });
      });
      // Each load returns new objects, so a refused text can find its row again by the key, not by
      // identity. `remove` takes the last item, which is Grace, the one row deleted here.
      const source = { load: () => items.map((item) => ({ ...item })), update, remove: () => items.pop() };
      const { grid } = await open(source, ...cells);
      const alert = page.getByRole('alert');
      await cell('Maya').click();
      await field('Name').fill('May');
      await cell('Sam').click();
      await field('Name').fill('');
      await userEvent.keyboard('{Enter}');
      await expect
        .poll(() => texts('[role="alert"]'))
        .toEqual(['Name “May” was not saved: Too short Discard', 'Name was not saved: Too short Discard']);

      // Takes the rows with refused texts out of the list and brings them back, then changes their
      // order. The texts must come through both.
      grid.searchByText('Huế');
      await expect.element(cell('Grace')).not.toBeInTheDocument();
      grid.searchByText('');
      grid.sortAs({ dataField: 'name' }, 'desc');
      await cell('May').click();
      await expect.element(field('Name')).toHaveValue('May');
      await cell('Huế').click();
      await cell('May').click();
      expect(update).toHaveBeenCalledTimes(2); // leaving the cell unchanged sends nothing
      // The first Enter sends the refused text once more, even unchanged, which makes the third
      // call; the second opens the cell again.
      await userEvent.keyboard('{Enter}{Enter}');
      await expect.poll(() => update).toHaveBeenCalledTimes(3);
      await expect.element(field('Name')).toHaveValue('May');
      await field('Name').fill('Maja');
      // "Maja" is long enough and is stored. Names are sorted downwards, so the arrow leads up to
      // Sam, whose cell opens with its refused empty text.
      await userEvent.keyboard('{Enter}{ArrowUp}{Enter}');
      await expect.poll(() => texts('[role="alert"]')).toEqual(['Name was not saved: Too short Discard']);
      await expect.element(field('Name')).toHaveValue('');
      // Giving up brings back the stored name and removes the last message.
      await userEvent.keyboard('{Escape}');
      await expect.element(cell('Sam')).toHaveFocus();
      await expect.element(alert).not.toBeInTheDocument();

      await cell('Grace').click();
      await field('Name').fill('G');
      await userEvent.keyboard('{Enter}');
      await expect.element(alert).toBeVisible();
      // The message has to go with its row, as there is nothing left to mend.
      await grid.editing.remove(3, items[2]);
      await expect.element(alert).not.toBeInTheDocument();
    });

    it('names a refused text whose row is gone, to be discarded', async () => {
      const data = signal<GridData>(people);
      await open(data, ...cells);
      await cell('Maya').click();
      await field('Name').fill('May');
      // Removes Maya's row while its field is still open. The other rows come as new objects with
      // the same keys.
      data.set(people.slice(1).map((person) => ({ ...person })));
      await cell('Sam').click();
      await expect.element(field('Name')).toHaveValue('Sam');
      const message = page.getByRole('alert');
      await expect
        .element(message)
        .toHaveTextContent('Name “May” was not saved: This row is no longer in the list Discard');
      await page.getByRole('button', { name: 'Discard' }).click();
      await expect.element(message).not.toBeInTheDocument();
      // The pressed button disappears with its message, so the focus has to be given back to a
      // cell.
      await expect.element(cell('Sam')).toHaveFocus();
    });

    it('changes nothing in another list of its host, where the same keys are other rows', async () => {
      // Makes two sources with equal rows and keys but separate mocks, so each call shows which
      // list it was meant for. The refusal comes as a rejected promise.
      const toOrder = () => ({
        load: () => people,
        update: vi.fn(() => Promise.reject(new Error('Too short'))),
        remove: vi.fn(),
      });
      const [first, second] = [toOrder(), toOrder()];
      const data = signal<GridData>(first);
      const { grid } = await open(data, ...cells);
      await cell('Maya').click();
      await field('Name').fill('M');
      await userEvent.keyboard('{Enter}');
      const problems = () => texts('[role="alert"]');
      await expect.poll(problems).toEqual(['Name “M” was not saved: Too short Discard']);
      await cell('Sam').click();
      await field('Name').fill('S');

      // The list changes while "S" is still in an open field. Leaving that field must send the
      // text to the first source, where it was typed: its second call, and a second message.
      data.set(second);
      await cell('Maya').click();
      await expect.poll(problems).toHaveLength(2);
      // Key 1 has the refused "M" in the first list, but here it is another row and shows its own
      // name. Enter on the unchanged text then sends nothing.
      await expect.element(field('Name')).toHaveValue('Maya');
      await userEvent.keyboard('{Enter}');
      expect(first.update).toHaveBeenCalledTimes(2);
      expect(second.update).not.toHaveBeenCalled();

      // The argument is a position, so this asks about Grace, whose key is 3. The list is
      // exchanged before the answer, and "Yes" must still delete in the list for which the
      // question was asked.
      await grid.deleteRow(2);
      data.set(first);
      await page.getByRole('button', { name: 'Yes' }).click();
      await expect.poll(() => second.remove).toHaveBeenCalledWith(3);
      expect(first.remove).not.toHaveBeenCalled();
      // Back in the first list, its refused texts are in their cells again.
      await expect.poll(names).toEqual(['M', 'S', 'Grace']);
    });

    it('tells its host of a change with what was stored in the same row before, even while no new list has come', async () => {
      // The first call gives the list and later ones never settle, so after an update the grid has
      // to know the stored values without a new list.
      const load = vi.fn<() => unknown>(() => new Promise(() => undefined)).mockReturnValueOnce(people);
      const told: unknown[] = [];
      const hear = outputBinding<GridEvent>('rowUpdatedEvent', ({ data }) => told.push(data));
      await open({ load, update: () => undefined } as GridData, hear, ...cells);
      // Changes two cells of the same row, one after the other, each stored before the next
      // begins.
      for (const [old, column, text] of [
        ['Maya', 'Name', 'May'],
        ['Huế', 'City', 'Hanoi'],
      ] as const) {
        await cell(old).click();
        await field(column).fill(text);
        await userEvent.keyboard('{Enter}');
        await expect.element(cell(text)).toHaveClass('stored');
      }
      // `update` leaves `people` as it was, so the "May" in the second event comes from the first
      // change that the grid has stored, not from the host's list.
      expect(told).toEqual([
        { id: 1, name: 'May', city: 'Huế' },
        { id: 1, name: 'May', city: 'Hanoi' },
      ]);
    });

    it('moves no row while somebody types', async () => {
      const items = people.map((person) => ({ ...person }));
      const load = vi.fn(() => items.map((item) => ({ ...item })));
      const update = (id: unknown, changes: object) =>
        Object.assign(items.find((item) => item.id === id) ?? {}, changes);
      // The order at first is Grace, Maya, Sam. Renaming Grace to Zoe would move her to the end.
      const sorted = inputBinding('columnsByFormat', signal([{ dataField: 'name', sortOrder: 'asc' }]));
      await open({ load, update }, sorted, ...cells.slice(1));
      await cell('Grace').click();
      await field('Name').fill('Zoe');
      await cell('Sam').click();
      await expect.poll(() => load).toHaveBeenCalledTimes(2);
      await userEvent.keyboard('uel');
      // The new list has arrived, yet Zoe keeps Grace's place while Sam's field is open. The empty
      // text is that field, which now holds "Samuel".
      expect(names()).toEqual(['Zoe', 'Maya', '']);
      await userEvent.keyboard('{Enter}');
      // With the field closed the rows may move: Maya, Samuel, Zoe. The focus has to follow Samuel
      // to his new place.
      await expect.poll(names).toEqual(['Maya', 'Samuel', 'Zoe']);
      await expect.element(cell('Samuel')).toHaveFocus();
    });

    it('stays open while somebody looks at another window', async () => {
      await open(people, ...cells);
      await cell('Maya').click();
      await expect.element(field('Name')).toHaveFocus();
      // The event that a browser sends when its window loses the focus; `document.activeElement` stays the same.
      field('Name')
        .element()
        .dispatchEvent(new FocusEvent('focusout', { bubbles: true }));
      // Leaves time for a late reaction to the event. A key typed at once could still reach a
      // field that is about to close.
      await wait(50);
      await userEvent.keyboard('!');
      await expect.element(field('Name')).toHaveValue('Maya!');
    });

    it('keeps a date that it cannot read, and says so', async () => {
      // Months count from 0, so this is 12 April. The two dates are separate objects: a change
      // made inside the row's own date would show in the comparison at the end.
      const [born, visit] = [new Date(1990, 3, 12), { id: 1, born: new Date(1990, 3, 12) }];
      await open([visit], inputBinding('columnsByFormat', signal([{ dataField: 'born' }])), ...cells.slice(1));
      await cell('04/12/1990').click();
      // The digits fill month, day and year: 30 February, which doesn't exist. A `Date` made from
      // these numbers would silently become 2 March.
      await field('Born').fill('02302026');
      await userEvent.keyboard('{Enter}');
      await expect.element(page.getByRole('alert')).toHaveTextContent('Value must be a date or time');
      await expect.element(field('Born')).toHaveValue('02/30/2026');
      expect(visit.born).toEqual(born);
    });

    it('ends with a sentence when the row of a date that it cannot read is gone, and the next cell opens', async () => {
      const { grid } = await open(
        [
          { id: 1, born: new Date(1990, 3, 12) },
          { id: 2, born: new Date(1985, 0, 1) },
        ],
        inputBinding('columnsByFormat', signal([{ dataField: 'born' }])),
        ...cells.slice(1),
      );
      await cell('04/12/1990').click();
      await field('Born').fill('02302026');
      // Hides the row while its field holds a date that cannot be read, so there is neither a
      // value to send nor a cell in which to mend it.
      grid.searchByText('1985');
      await expect.element(cell('04/12/1990')).not.toBeInTheDocument();
      await cell('01/01/1985').click();
      await expect.element(field('Born')).toHaveValue('01/01/1985');
      await expect
        .element(page.getByRole('alert'))
        .toHaveTextContent('This row is no longer in the list. Its last change was not saved.');
    });
  });

  describe('that is edited row by row', () => {
    const button = (name: string) => page.getByRole('button', { name, exact: true });
    // Works by keyboard alone, so the focus afterwards is the grid's doing and not left by a mouse
    // click. Where rows repeat a button, the first one is taken: "Edit" means Maya's row.
    const press = async (name: string) => {
      await focusField(button(name).first().element() as HTMLElement);
      await userEvent.keyboard('{Enter}');
    };
    // `allowEdit` permits nothing alone: the grid combines it with `allowAdd` and with
    // `allowUpdate`.
    const editable = ['allowEdit', 'allowAdd', 'allowUpdate'].map((name) => inputBinding(name, signal(true)));
    const rows = [inputBinding('gridEditingMode', signal('row')), ...editable];

    it('puts the cursor into the first field that can be edited, for a new row, too', async () => {
      const columns = [{ dataField: 'id' }, { dataField: 'active', dataType: 'boolean' }, { dataField: 'name' }];
      // The host answers by writing into the event object, which the grid reads after the handlers
      // have run. With the id disabled, the first field that can be edited is the one for the
      // boolean column.
      const disableId = outputBinding<GridEvent>('editorPreparingEvent', (event) => {
        if (event['dataField'] === 'id') event['disabled'] = true;
      });
      await open([...people], inputBinding('columnsByFormat', signal(columns)), disableId, ...rows);
      for (const name of ['Add', 'Edit']) {
        await press(name);
        await expect.element(page.getByRole('combobox', { name: 'Active' })).toHaveFocus();
        await userEvent.keyboard('{Escape}');
      }
    });

    it('leaves the focus in the row that was edited, and after a new one on "Add"', async () => {
      await open([...people], ...rows);
      // Both ways of ending remove the focused button from the page, for an existing row and for a
      // new one.
      for (const end of ['Save', 'Cancel']) {
        await press('Edit');
        await press(end);
        await expect.poll(() => document.activeElement?.closest('tr')?.innerText).toContain('Maya');
        await press('Add');
        await press(end);
        await expect.poll(() => document.activeElement?.textContent.trim()).toBe('Add');
      }
    });

    it("lets go of a row whose answer doesn't come; later it closes nothing", async () => {
      const answers: (() => void)[] = [];
      const load = vi.fn(() => people);
      const update = () => new Promise<void>((resolve) => answers.push(resolve));
      await open({ load, update }, ...rows);
      await press('Edit');
      await field('Name').fill('May');
      await press('Save');
      await expect.poll(() => answers).toHaveLength(1);
      // Stops waiting for the first answer. Whether the change was stored is unknown, so the grid
      // warns and loads the list again, the second call.
      await press('Cancel');
      await expect.element(page.getByRole('alert')).toHaveTextContent('The change may not have been saved.');
      expect(load).toHaveBeenCalledTimes(2);
      await press('Edit');
      await field('Name').fill('Maja');
      // The late answer causes a third load, but the row is being edited anew by now and must stay
      // open with "Maja".
      answers[0]?.();
      await expect.poll(() => load).toHaveBeenCalledTimes(3);
      await expect.element(field('Name')).toHaveValue('Maja');
      // A second update shows that the row given up before doesn't block later ones.
      await press('Save');
      await expect.poll(() => answers).toHaveLength(2);
    });
  });

  it('follows what a script sets later', async () => {
    // The keys are names of inputs, from which the bindings below are made. The signals keep their
    // first values until the grid has been opened.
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
    // `allowAdd` was on from the beginning; the button was waiting for `allowEdit`.
    await expect.element(page.getByRole('button', { name: 'Add' })).toBeVisible();
    expect(texts('tfoot td')).toContain('People: 3');
  });

  it('shows the templates of its host: in cells, below rows, in the toolbar', async () => {
    // `open` creates a bare grid, while this needs a host with templates. Assigning the shared
    // `fixture` lets `texts` read from it.
    fixture = TestBed.createComponent(HostComponent);
    await fixture.whenStable();
    expect(texts('td b')).toEqual(['Huế!', 'Austin!', 'Austin!']);
    expect(texts('i')).toEqual(people.map(({ name }) => `More about ${name}`));
    expect(texts('.kpt-grid-toolbar > :is(h2, button)')).toEqual(['Patients', 'Invite']);
  });
});
