import { Component, inputBinding, signal } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import type { GridColumn } from '../kit/grid/grid-column';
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

  async function open(): Promise<DataGridComponent> {
    fixture?.destroy();
    const grid = TestBed.createComponent(DataGridComponent, {
      bindings: [
        inputBinding('dataSource', signal(people)),
        inputBinding('keyExpr', signal('id')),
        inputBinding('columnsByFormat', signal(columns)),
        inputBinding('stateStoreEnabled', signal(true)),
        inputBinding('baseDxDataGridStateStorageKey', signal('patients')),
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
    const { grid } = await open();
    expect(names()).toEqual(['Sam', 'Grace']);
    grid.moveColumn('city', 'name');
    grid.setFilter({ dataField: 'city' }, 'header', null);
    grid.searchByText('a');
    grid.setSelection([2]);
    await fixture?.whenStable();

    const reloaded = await open();
    expect(heads()).toEqual(['City', 'Name']);
    expect(reloaded.grid.searchText()).toBe('a');
    expect(reloaded.selectedRowKeys()).toBeNull();
    await expect.poll(names).toHaveLength(3);

    sessionStorage.clear();
    await open();
    expect(heads()).toEqual(['City', 'Name']);
    expect(names()).toHaveLength(2);
  });

  it('shows the templates of its host: in cells, below rows, in the toolbar', async () => {
    fixture = TestBed.createComponent(HostComponent);
    await fixture.whenStable();
    expect(texts('td b')).toEqual(['Huế!', 'Austin!', 'Austin!']);
    expect(texts('i')).toEqual(people.map(({ name }) => `More about ${name}`));
    expect(texts('.kpt-grid-toolbar > :is(h2, button)')).toEqual(['Patients', 'Invite']);
  });
});
