/*
 * Runs the editor's list kinds in a real browser, from select box and tag box to reorderable lists
 * and check boxes. Each test calls `open`, which draws an `EditorComponent` around a fresh form
 * control, then acts as a user would and compares the control's value, the emitted events and what
 * is on the page. What may change only after a later rendering is polled instead of read once.
 */
import { Component, type TemplateRef, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import { Subject } from 'rxjs';
import { type Locator, page, userEvent } from 'vitest/browser';
import type { KitEvent } from '../kit-event';
import { EditorComponent } from './editor-component';

/**
 * Exists only to supply template references. The upper case and the appended key make text from a
 * template distinguishable from an item's plain name.
 */
@Component({
  template: `
    <ng-template #big let-item let-name="name">{{ name.toUpperCase() }} {{ item.key }}</ng-template>
    <ng-template #head let-group>{{ group.items.length }} in {{ group.key }}</ng-template>
  `,
})
class TemplatesComponent {
  readonly big = viewChild.required<TemplateRef<unknown>>('big');
  readonly head = viewChild.required<TemplateRef<unknown>>('head');
}

/**
 * The order here differs from that by name, so a test can tell sorted from unsorted. Two kinds,
 * one of them with two items, do the same for groups.
 */
const fruits = [
  { key: 1, name: 'Pear', kind: 'tree' },
  { key: 2, name: 'Apple', kind: 'tree', disabled: true },
  { key: 3, name: 'Melon', kind: 'field' },
];

beforeEach(() => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ mode: 'ios' })] });
});

async function open(editorType: string, settings: object = {}, value: unknown = null) {
  const fixture = TestBed.createComponent(EditorComponent);
  const control = new FormControl<unknown>(value);
  // `settings` comes last and so can replace the defaults, `dataSource` included.
  const all = { editorType, control, label: 'Fruit', dataSource: fruits, ...settings };
  for (const [name, setting] of Object.entries(all)) fixture.componentRef.setInput(name, setting);
  await fixture.whenStable();
  // The locator searches anew on each use, so it may be returned for kinds that have no combobox,
  // as long as the test doesn't use it.
  return { control, editor: fixture.componentInstance, fixture, field: page.getByRole('combobox', { name: 'Fruit' }) };
}

/** Clicks without the mouse: on a busy machine each real click takes a second. */
const press = (target: Locator) => {
  // Unlike a locator's own `click`, this doesn't wait: the element must already be on the page.
  (target.element() as HTMLElement).click();
};

/**
 * Reads the page on each call, which lets `expect.poll` repeat it until the list has been drawn.
 */
const options = () =>
  page
    .getByRole('option')
    .elements()
    .map((option) => option.textContent.trim());

describe('EditorComponent with a list', () => {
  it('draws items, groups and the field as the host wants them', async () => {
    const { big, head } = TestBed.createComponent(TemplatesComponent).componentInstance;
    const templates = { itemTemplate: big(), fieldTemplate: big(), groupTemplate: head() };
    const { field } = await open('dx-select-box', { ...templates, grouped: true, groupBy: 'kind' }, 3);
    await expect.element(page.getByText('MELON 3')).toBeVisible();
    press(field);
    // The group "field" comes before "tree", and names are sorted within each group: Melon, then
    // Apple and Pear.
    await expect.poll(options).toEqual(['MELON 3', 'APPLE 2', 'PEAR 1']);
    await expect.element(page.getByText('2 in tree')).toBeVisible();
    await expect.element(page.getByRole('option', { name: 'APPLE 2' })).toHaveClass('item-disabled');
  });

  // The last two rows are chosen so that sorting would show: "b" stands before "a", and group "z"
  // before group "a", yet both must keep their order.
  it.each<[string, object, string[]]>([
    ['sorted by name', {}, ['Apple', 'Melon', 'Pear']],
    ['in their own order', { dataSourceSorted: false }, ['Pear', 'Apple', 'Melon']],
    ['that are their own keys and names', { items: ['b', 'a'] }, ['b', 'a']],
    [
      'that come in groups',
      {
        grouped: true,
        usePreGroupedData: true,
        dataSource: [
          { key: 'z', items: [fruits[0]] },
          { key: 'a', items: [fruits[1]] },
        ],
      },
      ['Pear', 'Apple'],
    ],
  ])('shows items %s', async (_, settings, expected) => {
    const { field } = await open('dx-select-box', settings);
    press(field);
    await expect.poll(options).toEqual(expected);
  });

  it('says that items are still to come, and keeps browsers from filling in the field', async () => {
    const { field } = await open('dx-select-box', { dataSource: [], isLoading: true });
    await expect.element(field).toHaveAttribute('autocomplete', 'chrome-off');
    press(field);
    await expect.element(page.getByText('Loading data...')).toBeVisible();
  });

  it("takes a text of one's own where the host does, and otherwise what the list has", async () => {
    const { control, editor, field, fixture } = await open('dx-select-box', { acceptCustomValue: true });
    const created: unknown[] = [];
    editor.customItemCreated.subscribe(({ value }) => created.push(value));
    await field.fill('Mel');
    await userEvent.keyboard('{Enter}');
    expect(control.value).toBe('Mel');
    expect(created).toEqual(['Mel']);
    // From here the same "Mel" has to lead to the key of Melon, 3, instead of being kept as text.
    fixture.componentRef.setInput('acceptCustomValue', false);
    await field.fill('Mel');
    await userEvent.keyboard('{Enter}');
    await expect.poll(() => control.value).toBe(3);
    // Matches no item, so leaving the field must bring back the name of the item chosen before.
    await field.fill('nothing');
    await userEvent.tab();
    await expect.element(field).toHaveValue('Melon');
  });

  it('lets somebody type on when the name of what is chosen comes late', async () => {
    // Lets the test decide when the lookup by key answers, here only after "Pe" has been typed.
    const name = new Subject<unknown>();
    const { field, fixture } = await open(
      'dx-select-box',
      { customStoreLoad: () => fruits, customStoreByKey: () => name },
      3,
    );
    await field.fill('Pe');
    name.next(fruits[2]);
    await fixture.whenStable();
    await expect.element(field).toHaveValue('Pe');
    // "Pe" is the beginning of "Pear", but leaving the field doesn't choose it: key 3 stays, and
    // its name, which has arrived by now, is shown.
    await userEvent.tab();
    await expect.element(field).toHaveValue('Melon');
  });

  it('emits the chosen items, too', async () => {
    const { editor, field } = await open('dx-select-box', { emitObject: true });
    const told: unknown[] = [];
    editor.emitObjectChange.subscribe((item) => told.push(item));
    press(field);
    await page.getByRole('option', { name: 'Melon' }).click();
    expect(told).toEqual([fruits[2]]);
  });
});

describe('"Clear"', () => {
  // The last column says whether Tab goes from the field to "Clear". That is expected for the two
  // kinds with search switched off and for the drop-down box, where the text can't simply be
  // deleted by typing.
  it.each<[string, object, unknown, boolean]>([
    ['dx-select-box', {}, 3, false],
    ['dx-lookup', {}, 3, false],
    ['dx-autocomplete', {}, 'Melon', false],
    ['dx-tag-box', {}, [3], false],
    ['dx-select-box', { searchEnabled: false }, 3, true],
    ['dx-lookup', { searchEnabled: false }, 3, true],
    ['dx-drop-down-box', {}, 3, true],
  ])('of %s with %o is in the way of Tab only where keys have no other way', async (type, settings, value, isStop) => {
    const { field } = await open(type, { showClearButton: true, ...settings }, value);
    const clear = page.getByRole('button', { name: 'Clear' });
    await expect.element(clear).toBeVisible();
    (field.element() as HTMLElement).focus();
    await userEvent.tab();
    expect(document.activeElement === clear.element()).toBe(isStop);
  });
});

describe('a tag box', () => {
  // Key 7 is the hidden item, so choosing all must give 39 keys and not 40.
  const many = Array.from({ length: 40 }, (_, key) => ({ key, name: `No. ${String(key)}`, visible: key !== 7 }));

  it('takes all of all pages at once, but none that is hidden', async () => {
    const { control, field } = await open('dx-tag-box', { dataSource: many, applyValueMode: 'instantly' });
    press(field);
    await page.getByRole('checkbox', { name: 'Select All' }).click();
    await expect.poll(() => (control.value as unknown[]).length).toBe(39);
    expect(control.value).not.toContain(7);
    await expect.element(page.getByText('30 more')).toBeVisible();
  });

  it('keeps what was ticked on another page of the search, and forgets it without "OK"', async () => {
    const { control, editor, field } = await open('dx-tag-box', { dataSource: many }, [1]);
    const told: string[] = [];
    editor.emitOpened.subscribe(() => told.push('opened'));
    editor.emitClosed.subscribe(() => told.push('closed'));
    // Searches first, because the list is loaded in pages and the item may not be on the one
    // shown.
    const tick = async (name: string) => {
      await field.fill(name);
      await page.getByRole('option', { name, exact: true }).click();
    };
    await tick('No. 33');
    press(page.getByRole('button', { name: 'Cancel' }));
    expect(control.value).toEqual([1]);
    // Ticked a second time on purpose: the tick dropped by "Cancel" must not count, and 33 has to
    // end up in the value.
    await tick('No. 33');
    await tick('No. 4');
    press(page.getByRole('button', { name: 'OK' }));
    // New keys follow the old ones in the order of ticking, not of the list, and the search for
    // "No. 4" hasn't dropped 33.
    expect(control.value).toEqual([1, 33, 4]);
    await expect.poll(() => told).toEqual(['opened', 'closed', 'opened', 'closed']);
  });
});

describe('a tag box in which Backspace is held', () => {
  it('loses what was typed, and no tag', async () => {
    const { control, field } = await open('dx-tag-box', {}, [1, 3]);
    await field.click();
    // Holds the key for five repeats. Two delete "Pe", and the other three meet an empty field,
    // where they must not go on to the tags.
    await userEvent.keyboard('Pe{Backspace>5/}');
    await expect.element(field).toHaveValue('');
    expect(control.value).toEqual([1, 3]);
    // A new press on the empty field does take the last tag, key 3.
    await userEvent.keyboard('{Backspace}');
    expect(control.value).toEqual([1]);
  });
});

describe('a list', () => {
  it("puts items that its value doesn't know first, and writes keys where it holds them", async () => {
    const { control } = await open('dx-list', { reorderType: 'key' }, [3, 1]);
    const rows = page.getByRole('listitem');
    const names = () => rows.elements().map((row) => row.textContent.trim());
    // The value names Melon and Pear, in that order; Apple, key 2, is missing from it and so comes
    // first.
    expect(names()).toEqual(['Apple', 'Melon', 'Pear']);
    await userEvent.dragAndDrop(rows.nth(0), rows.nth(2));
    // Dragging the first row to the third place also adds its key, so the value now covers the
    // whole list.
    expect(control.value).toEqual([3, 1, 2]);
    await expect.poll(names).toEqual(['Melon', 'Pear', 'Apple']);
  });

  it('deletes an item unless the host keeps it', async () => {
    const { editor } = await open('dx-list', { allowDeletion: true });
    const deleted: unknown[] = [];
    editor.itemDeleting.subscribe((event: KitEvent & { cancel?: boolean }) => {
      // The listener answers by changing the event object itself, and does so while the event is
      // being emitted. Pear is kept, Melon goes.
      event.cancel = event.value === fruits[0];
    });
    editor.itemDeleted.subscribe(({ value }) => deleted.push(value));
    await page.getByRole('button', { name: 'Delete Pear' }).click();
    await page.getByRole('button', { name: 'Delete Melon' }).click();
    await expect.element(page.getByText('Melon')).not.toBeInTheDocument();
    await expect.element(page.getByText('Pear')).toBeVisible();
    // Emitted for Melon alone, so a deletion that the host stopped isn't announced.
    expect(deleted).toEqual([fruits[2]]);
  });
});

describe('boxes', () => {
  it('start with those ticked that the value holds', async () => {
    await open('dx-check-box-group', { items: ['Red', 'Green'] }, ['Green']);
    await expect.element(page.getByRole('checkbox', { name: 'Green' })).toBeChecked();
    await expect.element(page.getByRole('checkbox', { name: 'Red' })).not.toBeChecked();
  });
});
