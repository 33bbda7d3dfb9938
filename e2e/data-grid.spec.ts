/*
 * Drives a data grid through sorting, filtering, editing, paging and export, and checks how it
 * holds up when its data source is slow, refuses or answers out of order. Most tests place a grid
 * of made-up patients whose values follow from their row number, so expected counts and first
 * cells can be worked out. Others build a data source inside the page to control when it answers.
 * Two lists on the window carry state between calls into the page: the measured pauses and the
 * loads still waiting for an answer. Exported workbooks are unpacked from their raw bytes by the
 * two functions at the end.
 */
import type { Page } from '@playwright/test';
import { readFileSync } from 'node:fs';
import { inflateRawSync } from 'node:zlib';
import { place, takeTold } from './plain-page.ts';
import { expect, look, test } from './walk.ts';

/**
 * One load the grid has asked for and not yet got. The test ends it from outside by calling answer
 * or refuse, which settle the promise the load waits on.
 */
interface Question {
  query: { skip: number; take: number };
  answer: () => void;
  refuse: () => void;
}

/**
 * These declarations are for the type checker alone. A test has to fill the list it uses in the
 * page first, or reading it fails.
 */
declare global {
  interface Window {
    pauses: number[];
    questions: Question[];
  }
}

// The time zone is ahead of UTC, so local midnight still falls on the day before in UTC. An export
// that went by UTC would show its dates one day early.
test.use({
  viewport: { width: 1280, height: 900 },
  isMobile: false,
  hasTouch: false,
  timezoneId: 'Asia/Ho_Chi_Minh',
});

test.setTimeout(120_000);

/** A grid of patients on a plain page, as its host sets it up. */
async function placeGrid(page: Page, settings: object, count = 10_000): Promise<void> {
  await place(page, '');
  await page.evaluate(
    ({ settings, count }) => {
      const pick = (list: string[], i: number) => list[i % list.length];
      // Cities repeat in fours and names in fives, ages run from 18 to 87, and rows 0, 3, 6 and so
      // on are active. Row 2, for example, is Grace 2 in Reno, aged 18 + 26 = 44. The tests below
      // count on these formulas.
      const dataSource = Array.from({ length: count }, (_, i) => ({
        uid: i + 1,
        name: `${String(pick(['Maya', 'Sam', 'Grace', 'Nora', 'Ánh'], i))} ${String(i)}`,
        city: pick(['Huế', 'Austin', 'Reno', 'Đà Nẵng'], i * 7),
        age: 18 + ((i * 13) % 70),
        born: new Date(1950 + (i % 50), i % 12, 1 + (i % 28)),
        active: i % 3 === 0,
      }));
      const grid = Object.assign(document.createElement('tarnel-data-grid'), {
        dataSource,
        keyExpr: 'uid',
        ...settings,
      });
      document.querySelector('main')?.append(grid);
    },
    { settings, count },
  );
  // A grid counts as ready once its City heading is there, so the columns a caller sets must
  // include the city.
  await page.getByRole('button', { name: 'City', exact: true }).waitFor();
}

/** The texts of a column's first cells. */
const column = (page: Page, place: number, rows = 3) =>
  page
    .locator('tr[aria-selected]')
    .evaluateAll(
      (all, { place, rows }) => all.slice(0, rows).map((row) => (row as HTMLTableRowElement).cells[place]?.innerText),
      { place, rows },
    );

/**
 * Exact, because the button that filters City by its values has the name in it too.
 */
const head = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** For how long the page was blocked at most since the last call, in milliseconds. */
async function longestPause(page: Page): Promise<number> {
  return page.evaluate(async () => {
    await new Promise(requestAnimationFrame);
    return Math.max(0, ...window.pauses.splice(0));
  });
}

test('ten thousand rows are sorted, searched, filtered and grouped without a pause', async ({ page }) => {
  await placeGrid(page, {
    searchPanelVisible: true,
    filterRowVisible: true,
    headerFilterVisible: true,
    filterPanelVisible: true,
    groupingEnabled: true,
    toolbarClearFiltersAndSearchVisible: true,
  });
  // The watching begins once the grid stands, so its first drawing is not measured. The browser
  // reports tasks of more than 50 milliseconds here.
  await page.evaluate(() => {
    window.pauses = [];
    new PerformanceObserver((list) => window.pauses.push(...list.getEntries().map(({ duration }) => duration))).observe(
      {
        type: 'longtask',
      },
    );
  });
  // Kept by step, so that a failure prints which step took how long.
  const pauses: Record<string, number> = {};

  // The plain click sorts by city. With Shift, age is added as a second key, rising at the first
  // click and falling at the second. Austin is then first, beginning with the highest age, 87.
  await head(page, 'City').click();
  await head(page, 'Age').click({ modifiers: ['Shift'] });
  await head(page, 'Age').click({ modifiers: ['Shift'] });
  await expect.poll(() => column(page, 2)).toEqual(['Austin', 'Austin', 'Austin']);
  await expect.poll(() => column(page, 3)).toEqual(['87', '87', '87']);
  pauses['sort'] = await longestPause(page);

  // Written in small letters, yet it must find Đà Nẵng, which is one row in four: 2500 of 10000.
  await page.getByLabel('Search...').fill('đà nẵng');
  await expect(page.getByText('Count: 2500')).toBeVisible();
  pauses['search'] = await longestPause(page);

  // The search and the sorting still hold, so among ages below 30 the first row must show 29.
  await page.getByLabel('Filter Age', { exact: true }).fill('30');
  await page.getByLabel('How to compare Age').selectOption('<');
  await expect(page.getByText('Age less than 30')).toBeVisible();
  await expect.poll(() => column(page, 3, 1)).toEqual(['29']);
  // Clears the search and the age filter together. The sorting is left alone, and the full count
  // shows that no filter remains.
  await page.getByRole('button', { name: 'Clear Filters and Search' }).click();
  await expect(page.getByText('Count: 10000')).toBeVisible();
  // Two of the four cities make up half the rows, 5000.
  await page.getByRole('button', { name: 'Filter City by its values' }).click();
  await page.getByLabel('Huế').check();
  await page.getByLabel('Reno').check();
  await page.keyboard.press('Escape');
  await expect(page.getByText('City is Huế, Reno')).toBeVisible();
  await expect(page.getByText('Count: 5000')).toBeVisible();
  pauses['filter'] = await longestPause(page);

  // The two cities fall on the even rows, and of these the ones divisible by 6 are active: 1667,
  // which leaves 3333.
  await head(page, 'Active').dragTo(page.getByText('Drag a column header here'));
  // Pressing the first group's row closes it. Its 3333 rows go, so the heading of the second group
  // moves up into view.
  await page.getByRole('button', { name: 'Active: false (3333 elements)' }).click();
  await expect(page.getByRole('button', { name: 'Active: true (1667 elements)' })).toBeInViewport();
  pauses['group'] = await longestPause(page);

  // The wheel acts on what lies under the pointer, so the pointer has to be over the rows first.
  await page.locator('.kpt-grid-scroller').hover();
  for (let i = 0; i < 10; i++) await page.mouse.wheel(0, 3000);
  await expect(page.getByRole('button', { name: 'Active: true (1667 elements)' })).toBeHidden();
  pauses['scroll'] = await longestPause(page);
  // Thousands of rows belong to the open group, but fewer than 100 may be in the page: just those
  // near the visible part are drawn.
  expect(await page.locator('tbody tr').count()).toBeLessThan(100);
  // On an idle machine the longest pause is 200 ms.
  expect(Math.max(...Object.values(pauses)), JSON.stringify(pauses)).toBeLessThan(1000);
  await look(page, 'data-grid');
});

test('rows are selected, edited, added, moved and deleted, and their host hears of it', async ({ page }) => {
  await placeGrid(
    page,
    {
      columnsByFormat: [
        { dataField: 'uid', width: 90, allowEditing: false },
        { dataField: 'name' },
        { dataField: 'city' },
        { dataField: 'age', dataType: 'number' },
        { dataField: 'active', dataType: 'boolean', trueText: 'Yes', falseText: 'No' },
        { name: 'actions', cellTemplate: 'actionsTemplate', width: 120 },
      ],
      selectionMode: 'multiple',
      masterDetail: { enabled: true },
      rowDragging: { allowReordering: true },
      allowEdit: true,
      allowAdd: true,
      allowUpdate: true,
      allowDelete: true,
      useDxDeleteInActionsDropdown: true,
      actions: [{ key: 'call', text: 'Call' }],
    },
    20,
  );
  // Looks inside the editing field alone, since a heading or a filter may carry the same name.
  const field = (name: string) => page.locator('kpt-grid-field').getByLabel(name, { exact: true });
  // Matches part of the row's text, so the name given must not begin another one. Maya 0 is fine
  // among 20 rows, but Sam 1 would also find Sam 11 and Sam 16, which is why that cell is found by
  // its exact name below.
  const row = (name: string) => page.getByRole('row').filter({ hasText: name });
  await row('Maya 0')
    .getByText('Maya 0')
    .click({ modifiers: ['Control'] });
  // Shift selects the range from the row clicked before, so rows 0 to 3 make four.
  await row('Nora 3')
    .getByText('Nora 3')
    .click({ modifiers: ['Shift'] });
  await expect(page.locator('tr[aria-selected="true"]')).toHaveCount(4);

  await page.getByRole('cell', { name: 'Sam 1', exact: true }).click();
  await field('Name').fill('Samuel');
  await page.keyboard.press('Enter');
  await expect(row('Samuel')).toBeVisible();
  // After Enter the focus is on the cell just edited, so the arrow moves to City and the next
  // Enter opens it.
  await page.keyboard.press('ArrowRight');
  await page.keyboard.press('Enter');
  await field('City').fill('Boston');
  // A click into another row stores the open cell without Enter. The 44 is the age of Grace 2, and
  // the cell this click opens is left again with Escape.
  await row('Grace 2').getByText('44').click();
  await expect(row('Samuel')).toContainText('Boston');
  await page.keyboard.press('Escape');

  await page.getByRole('button', { name: 'Add' }).click();
  await field('Name').fill('Zoe');
  await field('Active').selectOption('Yes');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Count: 21')).toBeVisible();

  await row('Grace 2').getByRole('button', { name: 'Details' }).click();
  await expect(page.locator('.details')).toContainText('Grace 2');
  await row('Ánh 4').getByTitle('Drag to move').dragTo(row('Samuel'));
  await row('Nora 3').getByRole('button', { name: 'Actions' }).click();
  await look(page, 'data-grid-menu');
  // The menu entry does not delete at once. It asks first, and the row goes after the Yes.
  await page.getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('Are you sure you want to delete this record?')).toBeVisible();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(row('Nora 3')).toHaveCount(0);
  await look(page, 'data-grid-editing');
});

// Both ways share the typing and the slow data source. They differ in how the next cell is reached
// and in how the refused name is dealt with at the end.
for (const way of ['keys', 'mouse']) {
  test(`names are typed from paper by ${way}, faster than they are stored, and one is refused`, async ({ page }) => {
    await place(page, '');
    await page.evaluate(() => {
      const patients = Array.from({ length: 6 }, (_, i) => ({ uid: i + 1, name: '' }));
      const soon = () => new Promise((done) => setTimeout(done, 300));
      let loads = 0;
      const grid = Object.assign(document.createElement('tarnel-data-grid'), {
        dataSource: {
          async load() {
            // The copy is made before the waiting, so an answer shows the names as they were when
            // asked for. What was stored in the meantime is missing from it, and the grid must not
            // let such an answer wipe out newer names.
            const answer = patients.map((patient) => ({ ...patient }));
            await soon();
            // The second load fails and those after it succeed, so the grid has to get over one
            // failure without losing names.
            if (++loads === 2) throw new Error('503');
            return answer;
          },
          // Takes 300 milliseconds as well. Bob is refused after that wait, when the typing has
          // long gone on to other rows. The uid counts from 1, the list from 0.
          async update(uid: number, changes: { name: string }) {
            await soon();
            if (changes.name === 'Bob') throw new Error('He is in another list');
            Object.assign(patients[uid - 1] ?? {}, changes);
          },
        },
        keyExpr: 'uid',
        columnsByFormat: [{ dataField: 'uid' }, { dataField: 'name' }],
        toolbarRefreshDataVisible: true,
        allowEdit: true,
        allowUpdate: true,
      });
      document.querySelector('main')?.append(grid);
    });
    const cells = page.locator('tr[aria-selected] td:nth-child(2)');
    // A key is held for 150 milliseconds, so a 300-millisecond answer arrives while the next keys
    // are being pressed and redraws the grid in the middle of typing.
    const type = async (...keys: string[]) => {
      for (const key of keys) await page.keyboard.press(key, { delay: 150 });
    };
    await cells.first().focus();
    const names = ['Maya', 'Sam', 'Bob', 'Nora', 'Eva', 'Tom'];
    for (const [i, name] of names.entries()) {
      // A click on the next cell has to store the one before. By keys it takes three: Enter
      // stores, the arrow goes down and Enter opens. The first cell has the focus already and
      // needs just the Enter.
      if (way === 'mouse') await cells.nth(i).click();
      else await type(...(i > 0 ? ['Enter', 'ArrowDown', 'Enter'] : ['Enter']));
      await type(...Array.from(name));
    }
    await type('Enter');
    // The focus is back on the cell after the last Enter, so the keyboard could go on from there.
    await expect(cells.last()).toBeFocused();

    const message = page.getByText('Name “Bob” was not saved: He is in another list');
    await expect(message).toBeVisible();
    await page.getByRole('button', { name: 'Refresh' }).click();
    // The marks for names on their way must be gone, which means that storing and loading have
    // both come to an end.
    await expect(page.locator('.unsaved, .stored')).toHaveCount(0);
    // Bob is in the list too: a refused name stays in its cell, marked, and a refresh does not
    // take it away from the person who typed it.
    await expect(cells).toHaveText(names);
    await expect(page.locator('.refused')).toHaveText('Bob');
    await look(page, `data-grid-refused-${way}`);

    // Two ways out of a refusal. Discard brings back the stored value, which is empty, while Enter
    // opens the refused text again so that it can be corrected.
    if (way === 'mouse') await page.getByRole('button', { name: 'Discard' }).click();
    else {
      await cells.nth(2).press('Enter');
      await expect(page.getByRole('textbox', { name: 'Name' })).toHaveValue('Bob');
      // Adding one letter makes Boby, a name the data source accepts.
      await type('y', 'Enter');
    }
    await expect(message).toBeHidden();
    await expect(cells.nth(2)).toHaveText(way === 'mouse' ? '' : 'Boby');
    await expect(page.locator('.unsaved, .stored')).toHaveCount(0);
  });
}

test.describe('by touch', () => {
  test.use({ hasTouch: true });

  test('a tap beside a cell is enough to be done with it', async ({ page }) => {
    // City is not used here, but the function that places the grid waits for its heading.
    const columnsByFormat = [{ dataField: 'uid' }, { dataField: 'name' }, { dataField: 'city' }];
    await placeGrid(page, { columnsByFormat, allowEdit: true, allowUpdate: true }, 5);
    await page.getByRole('cell', { name: 'Maya 0' }).tap();
    const field = page.locator('kpt-grid-field').getByLabel('Name');
    await field.fill('May');
    // The count lies outside the cells. Tapping it must close the field and store the name without
    // any Enter.
    await page.getByText('Count: 5').tap();
    await expect(field).toBeHidden();
    await expect(page.getByRole('cell', { name: 'May', exact: true })).toBeVisible();
  });

  // A click and a tap reach the page as different series of events, so both are tried on a page
  // with touch.
  for (const press of ['click', 'tap'] as const)
    test(`a ${press} on the host’s own button finds the text in its row, before another list takes its place`, async ({
      page,
    }) => {
      await place(page, '<button>Save all</button> <button>Next order</button>');
      await page.evaluate(() => {
        const orders = [1, 2].map((order) =>
          [1, 2, 3].map((uid) => ({ uid, name: `Line ${String(order)}${String(uid)}` })),
        );
        const grid = Object.assign(document.createElement('tarnel-data-grid'), {
          dataSource: orders[0],
          keyExpr: 'uid',
          columnsByFormat: [{ dataField: 'uid' }, { dataField: 'name' }],
          allowEdit: true,
          allowUpdate: true,
        });
        const output = document.createElement('output');
        document.querySelector('main')?.append(grid, output);
        const [save, next] = document.querySelectorAll('button');
        // Writes down the names of both lists at the moment of the click, so it shows whether the
        // text was in its row by then and not a little later.
        save?.addEventListener('click', () => {
          output.textContent = orders
            .flat()
            .map(({ name }) => name)
            .join();
        });
        // Gives the grid another list while a cell may still be open, so the text must go into the
        // old list first.
        next?.addEventListener('click', () => {
          grid.dataSource = orders[1];
        });
        // Redraws the pressed button before the click has reached it.
        grid.addEventListener('rowValidatingEvent', () => {
          for (const button of [save, next])
            button?.replaceChildren(Object.assign(document.createElement('b'), { innerText: button.innerText }));
        });
      });
      // Leaves the cell open on purpose. It is the press on the host's button that has to store
      // the text.
      const type = async (cell: string, text: string) => {
        await page.getByRole('cell', { name: cell }).click();
        await page.locator('kpt-grid-field').getByLabel('Name').fill(text);
      };
      const button = (name: string) => page.getByRole('button', { name });
      await type('Line 11', 'Pens');
      await button('Save all')[press]();
      await expect(page.locator('output')).toHaveText('Pens,Line 12,Line 13,Line 21,Line 22,Line 23');
      await type('Line 12', 'Ink');
      await button('Next order')[press]();
      await expect(page.getByRole('cell', { name: 'Line 21' })).toBeVisible();
      await button('Save all')[press]();
      // Ink stands in the first list, and the second is unchanged. Had it been stored after the
      // switch, it would be missing or stand in the wrong list.
      await expect(page.locator('output')).toHaveText('Pens,Ink,Line 13,Line 21,Line 22,Line 23');
    });
});

test('Enter in a grid or a pick list never sends the form around them', async ({ page }) => {
  await place(
    page,
    `<form>
      <tarnel-data-grid key-expr="uid"></tarnel-data-grid>
      <tarnel-pick-list source-header="Plans" show-source-filter="true"></tarnel-pick-list>
      <button>Send</button>
    </form>
    <output></output>`,
  );
  await page.evaluate(() => {
    const [form, grid, output] = ['form', 'tarnel-data-grid', 'output'].map((name) => document.querySelector(name));
    // Records which element had the focus when the form was sent, so a failure names the field
    // whose Enter got through. Holding the sending back keeps the page as it is.
    form?.addEventListener('submit', (event) => {
      event.preventDefault();
      output?.append(`Sent from ${String(document.activeElement?.ariaLabel)}. `);
    });
    Object.assign(grid ?? {}, {
      dataSource: [{ uid: 1, name: 'Maya', active: true }],
      columnsByFormat: [{ dataField: 'name' }, { dataField: 'active' }],
      selectionMode: 'multiple',
      advancedMode: true,
      allowEdit: true,
      allowAdd: true,
      allowUpdate: true,
    });
  });
  const press = (name: string) => page.getByLabel(name, { exact: true }).press('Enter');
  // These fields lie inside the form, where a browser sends the form on Enter unless something
  // prevents it.
  for (const name of ['Search...', 'Filter Name', 'Select row', 'Search Plans']) await press(name);
  await page.getByRole('button', { name: 'Select Columns' }).click();
  await press('Search columns');
  await page.keyboard.press('Escape');
  await page.getByRole('cell', { name: 'Maya' }).click();
  await page.getByRole('textbox', { name: 'Name', exact: true }).press('Enter');
  await page.getByRole('button', { name: 'Add' }).click();
  await page.getByRole('textbox', { name: 'Name', exact: true }).press('Enter');
  // Two rows mean that Enter in the new row did its own work, storing the row, and was not simply
  // swallowed.
  await expect(page.locator('tr[aria-selected]')).toHaveCount(2);
  await expect(page.locator('output')).toHaveText('');
  // The counter-check: the form can be sent, so the empty output above did not come from a deaf
  // listener. The Send button has no label attribute, hence the null.
  await page.getByRole('button', { name: 'Send' }).press('Enter');
  await expect(page.locator('output')).toHaveText('Sent from null.');
});

test('filters and menus also open in a browser without popovers, and nothing of the table covers them', async ({
  page,
}) => {
  // Runs before the page's own scripts, so that these find a browser in which the popover
  // functions do not exist.
  await page.addInitScript(() => {
    for (const name of ['popover', 'showPopover', 'hidePopover', 'togglePopover'])
      Reflect.deleteProperty(HTMLElement.prototype, name);
  });
  await placeGrid(
    page,
    {
      columnsByFormat: [{ dataField: 'name' }, { dataField: 'city' }, { cellTemplate: 'actionsTemplate' }],
      countColumnDataField: 'name',
      headerFilterVisible: true,
      actions: [{ key: 'call', text: 'Call' }],
    },
    1,
  );
  await page.getByRole('button', { name: 'Filter Name by its values' }).click();
  // Checking the box fails if something else lies on top of it at that point. With a single row
  // the list reaches down over the foot.
  await page.getByLabel('Maya 0').check(); // over the table's foot
  await page.keyboard.press('Escape');
  await expect(page.getByLabel('Maya 0')).toBeHidden();
  await page.getByRole('button', { name: 'Actions' }).click();
  await expect(page.getByRole('button', { name: 'Call' })).toBeFocused();
});

test('while a filter is open, the table’s head stays below what the host has fixed to the screen', async ({ page }) => {
  await placeGrid(page, { headerFilterVisible: true }, 1);
  await page.getByRole('button', { name: 'Filter Name by its values' }).click();
  await expect(page.getByLabel('Maya 0')).toBeVisible();
  // Lays a bar over the whole screen, as a host might, and asks which element is on top just
  // inside the table's head. Were the head raised above the bar while the filter is open, the
  // answer would be part of the head.
  const isCovered = await page.locator('thead').evaluate((head) => {
    // Assigning a string to style works because the browser passes it on as the element's style
    // text.
    const bar = Object.assign(document.createElement('div'), { style: 'position: fixed; inset: 0; z-index: 1000' });
    document.body.append(bar);
    const { x, y } = head.getBoundingClientRect();
    return document.elementFromPoint(x + 5, y + 5) === bar;
  });
  expect(isCovered).toBe(true);
});

test('a host answers late, not at all, then well, and what came too late is never shown', async ({ page }) => {
  await place(page, '');
  await page.evaluate(() => {
    window.questions = [];
    const grid = Object.assign(document.createElement('tarnel-data-grid'), {
      dataSource: {
        items: Array.from({ length: 60 }, (_, i) => ({ uid: i + 1, name: `Patient ${String(i + 1)}` })),
        // Puts the query on the list and waits until the test answers or refuses it. The rows are
        // cut out afterwards, by the skip and take of that same query, so a late answer still
        // holds the page it was asked for.
        async load(query: Question['query']) {
          await new Promise<void>((answer, refuse) => window.questions.push({ query, answer, refuse }));
          return { data: this.items.slice(query.skip, query.skip + query.take), totalCount: this.items.length };
        },
      },
      keyExpr: 'uid',
      columnsByFormat: [{ dataField: 'uid' }, { dataField: 'name' }],
      pagingEnabled: true,
      pageSize: 15,
    });
    document.querySelector('main')?.append(grid);
  });
  // Just the queries are handed back, since the functions beside them cannot leave the page.
  const questions = () => page.evaluate(() => window.questions.map(({ query }) => query));
  /** Lets the host answer a question of the grid. */
  const settle = async (question: number, how: 'answer' | 'refuse' = 'answer') => {
    await expect.poll(async () => (await questions()).length).toBeGreaterThan(question);
    await page.evaluate(({ question, how }) => window.questions[question]?.[how](), { question, how });
  };
  const [waiting, failed] = [page.getByText('Formatting Data...'), page.getByText("The data didn't load.")];
  const names = () => column(page, 1, 1);

  // The headings are there before any data, and the notice of waiting stands with them.
  await expect(head(page, 'Name')).toBeVisible();
  await expect(waiting).toBeVisible();
  await settle(0, 'refuse');
  await expect(failed).toBeVisible();
  await expect(waiting).toBeHidden();
  // Asks anew, which makes question 1. Its answer gives 60 items in pages of 15, so four pages.
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(waiting).toBeVisible();
  await settle(1);
  await expect(page.getByText('Page 1 of 4 (60 items)')).toBeVisible();
  await expect(waiting).toBeHidden();

  // Question 2, for the second page. The old rows stay while it is open and can still be clicked
  // through the notice.
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(waiting).toBeVisible();
  await takeTold(page);
  await page.locator('.kpt-grid-frame').click(); // lands on the row in the middle
  expect(await takeTold(page)).toContainEqual(expect.stringContaining('rowClickEvent'));
  // After a failure the rows of the first page must go, or they would pass for the second.
  // Question 3 then brings that page, beginning with Patient 16.
  await settle(2, 'refuse');
  await expect(failed).toBeVisible();
  await expect(page.getByText('Patient 1', { exact: true })).toBeHidden();
  await page.getByRole('button', { name: 'Try again' }).click();
  await settle(3);
  await expect.poll(names).toEqual(['Patient 16']);

  // This asks question 4, for the third page, which is left open. Another page size and a sort
  // order follow before it is answered.
  await page.getByRole('button', { name: 'Next' }).click();
  await page.getByLabel('Rows per page').selectOption('50');
  await head(page, 'Name').click();
  // The newest question must hold both changes and start again at the first row. It is found by
  // its place at the end, so it does not matter how many were asked on the way.
  await expect
    .poll(async () => (await questions()).at(-1))
    .toMatchObject({
      skip: 0,
      take: 50,
      sort: [{ field: 'name', descending: false }],
    });
  const last = (await questions()).length - 1;
  await settle(last);
  await expect(page.getByText('Page 1 of 2 (60 items)')).toBeVisible();
  await expect.poll(names).toEqual(['Patient 1']);
  // Now the old question is answered, with rows from Patient 31 on. They came too late and must
  // not replace what is shown.
  await settle(4);
  await expect(waiting).toBeHidden();
  expect(await names()).toEqual(['Patient 1']);
});

test('columns are moved, widened, hidden and put back, and files hold what is shown', async ({ page }) => {
  await placeGrid(
    page,
    {
      columnsByFormat: [
        { dataField: 'uid', width: 80 },
        { dataField: 'city', width: 300 },
        { dataField: 'active', trueText: 'Yes', falseText: 'No' },
        { dataField: 'born', caption: 'Date of Birth' },
      ],
      columnChooserEnabled: true,
      exportEnabled: true,
      toolbarRefreshDataVisible: true,
      toolbarResetFormatVisible: true,
      toolbarExtraOptionsVisible: true,
    },
    60,
  );
  // The first four cities become hard cases for a file: quotes, a comma and a line break, then
  // text that looks like a formula, and a number with a plus. They are changed in place, so
  // Refresh follows to have the grid take them up.
  await page.locator('tarnel-data-grid').evaluate((grid) => {
    const cities = ['Huế, "Thành phố"\nViệt Nam', 'Đà Nẵng', '=HYPERLINK(A1)', '+1 510 555 0142'];
    const { dataSource } = grid as unknown as { dataSource: { city: string }[] };
    for (const [i, city] of cities.entries()) Object.assign(dataSource[i] ?? {}, { city });
  });
  await page.getByRole('button', { name: 'Refresh' }).click();

  await head(page, 'Date of Birth').dragTo(head(page, 'City'));
  const widthOf = async (name: string) => (await page.getByRole('columnheader', { name }).boundingBox())?.width;
  const edge = page.getByRole('columnheader', { name: 'City' }).locator('.edge');
  // The pointer goes down a little inside the heading's edge and moves 50 pixels to the right, so
  // the column grows from 300 to 350.
  const { x = 0, y = 0 } = (await edge.boundingBox()) ?? {};
  await page.mouse.move(x + 4, y + 20);
  await page.mouse.down();
  await page.mouse.move(x + 54, y + 20);
  await page.mouse.up();
  await expect.poll(() => widthOf('City')).toBe(350);
  await page.getByRole('button', { name: 'Select Columns' }).click();
  // The search leaves a single check box, which is why it can be unticked without naming it.
  await page.getByLabel('Search columns').fill('uid');
  await page.getByRole('checkbox').uncheck();
  await page.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'Select Columns' }).click();
  // Opened again, the list shows all four columns: the search text is forgotten, and the hidden
  // column can still be chosen.
  await expect(page.getByRole('checkbox')).toHaveCount(4);
  await look(page, 'data-grid-columns');
  await page.getByRole('button', { name: 'Close' }).click();
  const heads = () => page.getByRole('columnheader').allInnerTexts();
  await expect.poll(heads).toEqual(['Date of Birth', 'City', 'Active']);

  // The wait for the download begins before the click that starts it, so that the event is not
  // missed.
  const save = async () => {
    const file = page.waitForEvent('download');
    await page.getByRole('button', { name: 'Export' }).click();
    return file;
  };
  const workbook = await save();
  expect(workbook.suggestedFilename()).toBe('DataGrid.xlsx');
  // The file follows the screen: columns in their new order, the hidden one left out, and Yes and
  // No in place of true and false. With its heading it has 61 rows.
  const { cells, headStyle } = readWorkbook(await workbook.path());
  expect(cells.slice(0, 3)).toEqual([
    ['Date of Birth', 'City', 'Active'],
    ['18264', 'Huế, "Thành phố"\nViệt Nam', 'Yes'], // the date in days since 1899
    ['18661', 'Đà Nẵng', 'No'],
  ]);
  expect(cells).toHaveLength(61);
  expect(headStyle).toMatch(/<b\/>.*horizontal="center"/);

  await page.locator('tarnel-data-grid').evaluate((grid) => Object.assign(grid, { exportFormat: 'csv' }));
  const text = readFileSync(await (await save()).path(), 'utf8');
  // Rows end in a return and a line feed, so the lone line feed inside the first city does not
  // split its row. Quotes are doubled. The text that begins with an equals sign gets an apostrophe
  // in front, while the telephone number stays as it is. Unlike the workbook, this format writes
  // true and false.
  expect(text.split('\r\n').slice(0, 5)).toEqual([
    '\uFEFFDate of Birth,City,Active',
    '01/01/1950,"Huế, ""Thành phố""\nViệt Nam",true',
    '02/02/1951,Đà Nẵng,false',
    "03/03/1952,'=HYPERLINK(A1),false",
    '04/04/1953,+1 510 555 0142,true',
  ]);

  // Brings back the hidden column and the first order, which the place numbers used below rely on.
  await page.getByRole('button', { name: 'Reset Layout' }).click();
  await expect.poll(heads).toEqual(['Uid', 'City', 'Active', 'Date of Birth']);
  await page.getByRole('button', { name: 'Options' }).click();
  await page.getByRole('switch', { name: 'Filters' }).click();
  await page.getByRole('switch', { name: 'Group' }).click();
  await page.getByRole('switch', { name: 'Paging' }).click();
  await page.keyboard.press('Escape');
  // Rows that are not active are two of every three, 40 out of 60, beginning with uid 2 and 3.
  await page.getByLabel('Filter Active').selectOption('No');
  await expect.poll(() => column(page, 0, 2)).toEqual(['2', '3']);
  await expect(page.getByText('Page 1 of 2 (40 items)')).toBeVisible();
  await look(page, 'data-grid-pages');

  // Opens the heading's menu by keyboard. The first entry gets the focus, and Escape gives it back
  // to the heading.
  await head(page, 'City').press('Shift+F10');
  await expect(page.getByRole('button', { name: 'Sort Ascending' })).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(head(page, 'City')).toBeFocused();
  await page.keyboard.press('Shift+F10');
  await expect(page.getByRole('button', { name: 'Sort Ascending' })).toBeFocused();
  // Two steps down lead to the third entry, which groups by city. The heading City is then gone
  // from the row, so the focus must go to its neighbour instead of being lost.
  for (const key of ['ArrowDown', 'ArrowDown', 'Enter']) await page.keyboard.press(key);
  await expect(page.getByRole('button', { name: /^City: Austin/ })).toBeVisible();
  await expect(head(page, 'Active')).toBeFocused();
});

/** The texts of the first sheet, row by row, and the style of its first cell. */
function readWorkbook(path: string) {
  const file = readFileSync(path);
  const read = (name: string) => unzip(file, `xl/${name}.xml`);
  // The sheet keeps its texts in a file of their own and refers to them by number. Quotation marks
  // are the one escaped character turned back, so a text with an ampersand would come out still
  // escaped.
  const texts = [...read('sharedStrings').matchAll(/<t[^>]*>([^<]*)</g)].map(([, text = '']) =>
    text.replaceAll('&quot;', '"'),
  );
  // A cell marked as text holds a place in that list, which is looked up. Others are returned as
  // written, so a date appears as its number of days.
  const cells = [...read('worksheets/sheet1').matchAll(/<row.*?<\/row>/g)].map(([row]) =>
    [...row.matchAll(/<c [^>]*?( t="s")?><v>(.*?)</g)].map(([, isText, value]) =>
      isText ? texts[Number(value)] : value,
    ),
  );
  const styles = read('styles');
  // The first cell names its style by number. That style in turn names its font, so two lookups
  // are needed to learn whether the heading is bold.
  const first = Number(/<c [^>]*s="(\d+)"/.exec(read('worksheets/sheet1'))?.[1]);
  const style = styles.split('<cellXfs')[1]?.split('</xf>')[first] ?? '';
  // The piece before the first font tag is piece 0, so font 0 is piece 1 and the number is raised
  // by one.
  const font = styles.split('<font>')[Number(/fontId="(\d+)"/.exec(style)?.[1]) + 1] ?? '';
  // The font is put before the style, and the pattern that checks for bold and centred text relies
  // on that order.
  return { cells, headStyle: font + style };
}

/** The list at the archive's end holds the file's name once more, and says where the file begins. */
function unzip(archive: Buffer, name: string): string {
  // In that list the name follows 46 bytes of fixed data, so its entry begins that far before the
  // name. Searching from the end finds this mention and not the one beside the file itself. A name
  // that is missing leads to a negative position, and the reading below throws.
  const entry = archive.lastIndexOf(name) - 46;
  // Both numbers come from the list: the packed size and the place where the file's own header
  // begins.
  const [size, start] = [archive.readUInt32LE(entry + 20), archive.readUInt32LE(entry + 42)];
  // That header has 30 fixed bytes, then the name and an extra part, whose lengths it states
  // itself. With a header at 0, a name of 20 bytes and no extra part, the data begins at 50.
  const data = start + 30 + archive.readUInt16LE(start + 26) + archive.readUInt16LE(start + 28);
  // Expects deflated data without a header of its own. A file stored unpacked would fail here.
  return inflateRawSync(archive.subarray(data, data + size)).toString();
}
