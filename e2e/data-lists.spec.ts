/*
 * Drives custom elements for choosing from lists in a Playwright page and checks the values they
 * end up with. Two tests share a form of nine editors: fill places it and hands over the data
 * through set, then values reads back what the mouse or the keyboard chose. A third holds back the
 * answers of a host's list to settle them out of order, and the last follows the messages that
 * other selection elements send. Every test places its own page first, so none relies on what
 * another has left behind.
 */
import type { Page } from '@playwright/test';
import { place, takeTold } from './plain-page.ts';
import { expect, look, test } from './walk.ts';

// The tests hover, drag and Tab, so they run as a desktop page whatever the project's device is.
test.use({ viewport: { width: 1280, height: 1100 }, isMobile: false, hasTouch: false });
test.setTimeout(120_000);

/**
 * The element carries its form control as a property, which code inside page.evaluate can read and
 * no attribute shows.
 */
interface Editor extends HTMLElement {
  control: { value: unknown };
}

/** Keeps browsers from filling in a field: they ignore "off", but not a word that they don't know. */
const ownAutocomplete = 'autocomplete-valid';

const twoColumns = `<style>
  main { display: grid; grid-template-columns: 1fr 1fr; gap: 0 24px; align-content: start; align-items: start }
</style>`;
/**
 * The key gives both the element's id and, after "dx-", its editor type; the value is the label by
 * which tests find it. Order matters: the keyboard test Tabs through the editors in this order,
 * and the loading test takes the first one as its City field.
 */
const kinds = {
  'select-box': 'City',
  lookup: 'Doctor',
  autocomplete: 'Street',
  'tag-box': 'Languages',
  'radio-group': 'Room',
  'check-box-group': 'Colours',
  'tree-view': 'Body',
  'drop-down-box': 'Medicine',
  list: 'Order',
};
const editors = Object.entries(kinds).map(
  ([kind, label]) =>
    `<tarnel-editor id="${kind}" editor-type="dx-${kind}" label="${label}" value-expr="id"></tarnel-editor>`,
);

/**
 * Gives one object from id to current value, such as { lookup: 2 }. The result crosses from the
 * page to the test, so it is a copy to compare, not a live control.
 */
const values = (page: Page) =>
  page.evaluate(() =>
    Object.fromEntries(
      [...document.querySelectorAll<Editor>('tarnel-editor')].map(({ id, control }) => [id, control.value]),
    ),
  );

/** Sets properties of elements, as a script on the page does. */
const set = (page: Page, properties: Record<string, object>) =>
  page.evaluate((properties) => {
    // Properties, unlike attributes, can take arrays and objects as they are. An id that is not on
    // the page falls to a throwaway object, so a misspelt one changes nothing and raises no error.
    for (const [id, some] of Object.entries(properties)) Object.assign(document.getElementById(id) ?? {}, some);
  }, properties);

/**
 * Ids count from 1 in the order given, so in toItems('Dr Ánh', 'Dr Bo') the value for Dr Bo is 2.
 */
const toItems = (...names: string[]) => names.map((name, i) => ({ id: i + 1, name }));
/**
 * Two digits keep the names apart: role names match by substring, so an unpadded "City 3" would
 * also find "City 30".
 */
const cities = toItems(...Array.from({ length: 60 }, (_, i) => `City ${String(i + 1).padStart(2, '0')}`));
/**
 * Eye hangs below Head through parentId. Were the third item's display text taken as live markup,
 * its broken image would set the page title to 1, which the mouse test rules out.
 */
const tree = [
  { id: 1, name: 'Head' },
  { id: 2, name: 'Eye', parentId: 1 },
  { id: 3, name: 'Aspirin®', displayInTreeview: 'Aspirin® <img src=x alt="" onerror="document.title = 1">' },
];

/**
 * The autocomplete's valueExpr replaces the "id" that its markup sets, so its value is the name
 * itself, while the check boxes get plain strings and no ids.
 */
async function fill(page: Page): Promise<void> {
  await place(page, twoColumns + editors.join(''));
  await set(page, {
    'select-box': { dataSource: cities, showClearButton: true },
    lookup: { dataSource: toItems('Dr Ánh', 'Dr Bo') },
    autocomplete: { dataSource: toItems('Main Street', 'Market Street'), valueExpr: 'name' },
    'tag-box': { dataSource: toItems('English', 'Spanish', 'Vietnamese') },
    'radio-group': { dataSource: toItems('One', 'Two') },
    'check-box-group': { items: ['Red', 'Green', 'Blue'] },
    'tree-view': { dataSource: tree },
    'drop-down-box': { dataSource: tree, showClearButton: true },
    list: { dataSource: toItems('A', 'B', 'C') },
  });
  // These two waits hold the test until the data has been drawn. The tabindex matters to the
  // keyboard test, which reaches the radio group by Tab.
  await expect(page.getByRole('listitem')).toHaveCount(3);
  await expect(page.getByRole('radio', { name: 'One' })).toHaveAttribute('tabindex', '0');
}

test('every list of an editor is chosen from with the mouse', async ({ page }) => {
  await fill(page);
  const field = (name: string) => page.getByRole('combobox', { name, exact: true });
  await field('City').click();
  await page.getByRole('option', { name: 'City 25' }).scrollIntoViewIfNeeded();
  await page.getByRole('option', { name: 'City 30' }).click();
  await field('Doctor').click();
  await page.getByRole('option', { name: 'Dr Bo' }).click();
  // Typing "mark" in lower case still has to find Market Street, and Main Street does not contain
  // it.
  await field('Street').pressSequentially('mark');
  await page.getByRole('option', { name: 'Market Street' }).click();
  // Vietnamese is picked before English, so the expected value is [3, 1]: the order of choosing,
  // not that of the list.
  await field('Languages').click();
  await page.getByRole('option', { name: 'Vietnamese' }).click();
  await page.getByRole('option', { name: 'English' }).click();
  await look(page, 'data-lists-open', ownAutocomplete);
  await page.getByRole('button', { name: 'OK' }).click();
  await page.getByRole('radio', { name: 'Two' }).click();
  await page.getByRole('checkbox', { name: 'Green' }).click();
  await page.getByRole('treeitem', { name: 'Aspirin' }).click();
  await field('Medicine').click();
  // The page now shows two trees with the same items, so the search is narrowed to the one named
  // Medicine; otherwise the locator would match twice and fail.
  await page.getByRole('tree', { name: 'Medicine' }).getByRole('treeitem', { name: 'Aspirin' }).click();
  await page
    .getByRole('listitem')
    .filter({ hasText: 'A' })
    .dragTo(page.getByRole('listitem').filter({ hasText: 'C' }));
  // Dragging A onto C must give B, C, A. The list's value holds whole items rather than ids, so
  // they are rebuilt here for a deep comparison.
  const [a, b, c] = toItems('A', 'B', 'C');
  await expect
    .poll(() => values(page))
    .toEqual({
      'select-box': 30,
      lookup: 2,
      autocomplete: 'Market Street',
      'tag-box': [3, 1],
      'radio-group': 2,
      'check-box-group': ['Green'],
      'tree-view': 3,
      'drop-down-box': 3,
      list: [b, c, a],
    });
  await expect(field('City')).toHaveValue('City 30');
  expect(await page.title()).not.toBe('1');
  await look(page, 'data-lists', ownAutocomplete);

  await takeTold(page);
  // City and Medicine both have a clear button; the last one in the document belongs to Medicine.
  await page.getByRole('button', { name: 'Clear' }).last().click();
  await expect.poll(() => takeTold(page)).toContain('drop-down-box dataFieldChange null');
});

test('the lists are gone through with the keyboard alone, and stay as they are when they may not change', async ({
  page,
}) => {
  await fill(page);
  // A string that starts with a capital is pressed as a key or chord, such as "Tab" or
  // "Control+a"; anything else is typed as text. Text to type must therefore start with something
  // other than a capital.
  const press = async (...keys: string[]) => {
    for (const key of keys) await (/^[A-Z]/.test(key) ? page.keyboard.press(key) : page.keyboard.type(key));
  };
  // The keys depend on the focus left by the ones before. Here "ty 42" finds City 42, and two
  // ArrowDowns in the next field reach Dr Bo, id 2.
  await press('Tab', 'ty 42', 'Enter', 'Tab', 'ArrowDown', 'ArrowDown', 'Enter', 'Tab');
  await press('ma', 'ArrowDown', 'Enter', 'Tab', 'ArrowDown', 'Enter', 'ArrowDown', 'Enter');
  await press('Tab', 'Tab', 'Tab', 'Enter', 'Tab', 'ArrowDown', 'Tab', 'Space', 'Tab', 'Tab', 'Space', 'Tab');
  await press('ArrowDown', 'ArrowRight');
  // ArrowRight has opened Head. Eye has to be there before the next ArrowRight can step into it
  // and Enter can choose it, giving 2.
  await expect(page.getByRole('treeitem', { name: 'Eye' })).toBeVisible();
  await press('ArrowRight', 'Enter', 'Tab', 'Enter');
  // Waits until the opened tree has taken the focus, as ArrowDown would otherwise go to the closed
  // field. One step down from the first item then gives Head, id 1.
  await expect(page.getByRole('tree', { name: 'Medicine' }).getByRole('treeitem').first()).toBeFocused();
  await press('ArrowDown', 'Enter');
  const filled = {
    'select-box': 42,
    lookup: 2,
    autocomplete: 'Main Street',
    'tag-box': [1, 2],
    'radio-group': 2,
    'check-box-group': ['Red', 'Blue'],
    'tree-view': 2,
    'drop-down-box': 1,
    list: null,
  };
  await expect.poll(() => values(page)).toEqual(filled);

  // Three fields are emptied by selecting their text and deleting it, then two Backspaces take
  // away the two tags. An emptied autocomplete holds '' where the others hold null; toMatchObject
  // leaves the remaining editors out of the comparison.
  await page.getByRole('combobox', { name: 'City' }).focus();
  await press('Control+a', 'Delete', 'Tab', 'Control+a', 'Delete', 'Tab', 'Control+a', 'Delete', 'Tab');
  await press('Backspace', 'Backspace');
  await expect
    .poll(() => values(page))
    .toMatchObject({ 'select-box': null, lookup: null, autocomplete: '', 'tag-box': [] });

  await set(page, Object.fromEntries(Object.keys(kinds).map((id) => [id, { vReadOnly: true }])));
  // City can still take the key press when read-only, so the check is that its list stays shut;
  // the other fields are tested as disabled.
  await page.getByRole('combobox', { name: 'City' }).press('ArrowDown');
  await expect(page.getByRole('combobox', { name: 'City' })).toHaveAttribute('aria-expanded', 'false');
  for (const name of ['Doctor', 'Street', 'Languages', 'Medicine']) {
    await expect(page.getByRole('combobox', { name })).toBeDisabled();
  }
  await expect(page.getByRole('radio', { name: 'One' })).toBeDisabled();
  await expect(page.getByRole('checkbox', { name: 'Red' })).toBeDisabled();
  await look(page, 'data-lists-fixed', ownAutocomplete);
});

test('a list of the host is waited for, asked again after a failure, and never shows an overtaken answer', async ({
  page,
}) => {
  await place(page, editors[0] ?? '');
  // A list that answers when the walk says so.
  await page.evaluate(() => {
    // Keeps the function that settles each request under its search text, with '' for no search. A
    // later request for the same text replaces the earlier entry, which is how the retry gets an
    // answer of its own.
    const answers: Record<string, (answer: unknown) => void> = {};
    const load = (query: { search: { text: string } | null }) =>
      new Promise((resolve, reject) => {
        answers[query.search?.text ?? ''] = (answer) => {
          if (answer) resolve(answer);
          else reject(new Error('503'));
        };
      });
    const byKey = (id: number) => Promise.resolve({ id, name: `City ${String(id)}` });
    Object.assign(document.querySelector('tarnel-editor') ?? {}, { customStoreLoad: load, customStoreByKey: byKey });
    Object.assign(window, { answers });
  });
  // Settles the request for a text: with names it resolves to items, without names it sends null,
  // which rejects. If no such request has been made yet, nothing happens, so callers first wait
  // for a sign of it.
  const answer = (text: string, ...names: string[]) =>
    page.evaluate(
      ([text, items]) => {
        const { answers } = window as unknown as { answers: Record<string, (answer: unknown) => void> };
        answers[text]?.(items);
      },
      [text, names.length > 0 ? toItems(...names) : null] as const,
    );
  const options = page.getByRole('option');
  const field = page.getByRole('combobox', { name: 'City' });
  // The value is set while no list has been answered, so the shown "City 7" can only come from the
  // lookup by key.
  await page.evaluate(() => {
    document
      .querySelector<HTMLElement & { control: { setValue(value: unknown): void } }>('tarnel-editor')
      ?.control.setValue(7);
  });
  await expect(field).toHaveValue('City 7');
  await field.click();
  await expect(page.getByText('Loading data...')).toBeVisible();
  await answer('');
  await page.getByRole('button', { name: 'Try again' }).click();
  await answer('', 'Hue', 'Reno');
  await expect(options).toHaveText(['Hue', 'Reno']);
  await field.fill('h');
  await expect(page.getByText('Loading data...')).toBeVisible();
  await field.fill('ha');
  // The loading text may still be that of "h", so it cannot show that "ha" has been asked for.
  // Answering too early would find no entry and be lost.
  await page.waitForFunction(() => 'ha' in (window as unknown as { answers: object }).answers);
  await answer('ha', 'Hanoi');
  // The older request is answered last; its Hue must not replace Hanoi.
  await answer('h', 'Hue');
  await expect(options).toHaveText(['Hanoi']);
});

test('pick list, boxes, time zones, states and flags tell what was chosen', async ({ page }) => {
  await place(
    page,
    `${twoColumns}
    <tarnel-pick-list id="pick" style="grid-column: 1 / 3" source-header="Plans" target-header="Yours"
      show-source-filter="true"></tarnel-pick-list>
    <tarnel-time-zone-select id="zone"></tarnel-time-zone-select>
    <tarnel-usa-state-select id="state" label="Lives in"></tarnel-usa-state-select>
    <tarnel-usa-state-select id="states" label="Works in" multiselect="true" include-provinces="true"></tarnel-usa-state-select>
    <tarnel-select-box id="box" text="Your size"></tarnel-select-box>
    <tarnel-checkbox-list id="boxes" message="What do you like?" show-all-buttons="true"></tarnel-checkbox-list>
    <tarnel-external-feature-flag-access id="flags"></tarnel-external-feature-flag-access>`,
  );
  await page.evaluate(() => {
    type Control = new (value: unknown) => object;
    const place = (id: string, properties: object) => Object.assign(document.getElementById(id) ?? {}, properties);
    // The page offers no FormControl by name, so the class is taken from a control that already
    // exists; the options below need instances of it.
    const FormControl = (document.getElementById('zone') as Editor).control.constructor as Control;
    const toOption = (text: string, i: number) => ({
      text: new FormControl(text),
      checked: new FormControl(false),
      rid: new FormControl(i),
      forceDisabled: text === 'Tea',
    });
    place('boxes', { checkboxOptions: ['Tea', 'Milk', 'Cocoa'].map(toOption) });
    const plans = [8, 9, 10, 11, 12].map((key) => ({ key, displayName: `Plan ${String(key)}`, size: key }));
    place('pick', { source: plans, sortExpr: 'size' });
    place('box', { items: ['S', 'M'].map((value) => ({ key: value, value })) });
  });
  // Polls until some message begins with the given text, as it may arrive after the click that
  // causes it.
  const told = async (event: string) => {
    await expect.poll(async () => (await takeTold(page)).findLast((one) => one.startsWith(event))).toBeDefined();
  };
  expect(await takeTold(page)).toContainEqual(expect.stringMatching(/^flags loadingComplete {.*showShift/));

  const [plans, yours] = ['Plans', 'Yours'].map((name) => page.getByRole('listbox', { name }));
  const missing = page.getByText('This field is required');
  const check = () =>
    page.evaluate(() => {
      const pick = document.getElementById('pick') as HTMLElement & { component: { updateValidation(): void } };
      pick.component.updateValidation();
    });
  await check();
  await expect(missing).toBeVisible();
  await plans?.getByRole('option', { name: 'Plan 9' }).click();
  // The range from Plan 9 to Plan 11 takes in Plan 10 because the source is sorted by the number
  // in size. The target shows the three by text instead, hence 10, 11, 9.
  await plans?.getByRole('option', { name: 'Plan 11' }).click({ modifiers: ['Shift'] });
  await page.getByRole('button', { name: 'Choose', exact: true }).click();
  await expect(yours?.getByRole('option') ?? page.locator('none')).toHaveText(['Plan 10', 'Plan 11', 'Plan 9']);
  await expect(missing).toBeHidden();
  expect(await takeTold(page)).toContain('pick dataFieldChanged [10,11,9]');
  await page.getByRole('searchbox').fill('12');
  // A double click needs exactly one match, so this also proves that the filter "12" leaves a
  // single plan.
  await plans?.getByRole('option').dblclick();
  await page.getByRole('button', { name: 'Remove all' }).click();
  expect(await takeTold(page)).toContain('pick dataFieldChanged []');
  await expect(missing).toBeHidden();

  // The option's text does not contain "vietnam", so the search has to look at more than what is
  // shown.
  await page.getByRole('combobox', { name: 'Local Time Zone' }).fill('vietnam');
  await page.getByRole('option', { name: 'Asia/Ho_Chi_Minh (UTC+07:00)' }).click();
  await told('zone dataFieldChange "Asia/Ho_Chi_Minh"');
  await page.getByRole('combobox', { name: 'Lives in' }).fill('al');
  await page.getByRole('option', { name: 'Alabama (AL)' }).click();
  await told('state dataFieldChange "AL"');
  await page.getByRole('combobox', { name: 'Works in' }).fill('q');
  await page.getByRole('option', { name: 'Quebec (QC)' }).click();
  await page.getByRole('button', { name: 'OK' }).click();
  // With multiselect the value is an array, even for one choice, where the single select above
  // gives a bare "AL".
  await told('states dataFieldChange ["QC"]');
  await page.getByRole('combobox', { name: 'Your size' }).click();
  await page.getByRole('option', { name: 'M' }).click();
  await told('box optionChanged "M"');
  await page.getByRole('button', { name: 'Select All' }).click();
  // Tea, rid 0, is force-disabled and stays out; the rest are told as Cocoa 2, then Milk 1.
  await told('boxes optionsChanged [2,1]');
  // Takes the pointer off the button so that no hover style is left for the look.
  await page.mouse.move(0, 0);
  await look(page, 'data-lists-selection', ownAutocomplete);
});
