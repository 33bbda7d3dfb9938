/*
 * Drives form editors, value displays, buttons and dialogs through the browser and checks what
 * they show, what their controls hold and which events they tell. The keyboard and mouse tests
 * share one list of ten editors, while the settings test builds one editor for each row of a table
 * and then runs that row's check on it. Code that reads or sets an element's control runs inside
 * the page, so just plain data passes between it and the test. Steps within a test lean on one
 * another: later ones need the focus, the values and the emptied event list that earlier ones
 * leave behind.
 */
import type { FormControl } from '@angular/forms';
import type { Locator, Page } from '@playwright/test';
import { place, placeExample, readTold, takeTold } from './plain-page.ts';
import { expect, look, test } from './walk.ts';

// The two columns below need a wide page, and hovering, wheel turns and mouse clicks need a
// desktop page without touch.
test.use({ viewport: { width: 1280, height: 1100 }, isMobile: false, hasTouch: false });
test.setTimeout(120_000);

/**
 * Starting items at the top keeps an editor at its own height instead of stretching it to that of
 * its neighbour in the row, which matters where a check measures an editor's box.
 */
const twoColumns = `<style>
  main { display: grid; grid-template-columns: 1fr 1fr; gap: 0 24px; align-content: start; align-items: start }
</style>`;
/**
 * The id serves twice: number-box becomes both the element's id and, with dx- in front, its editor
 * type. It is also the key under which the value is later read. What is passed as more goes into
 * the tag as written, so it has to be valid attributes.
 */
const editor = (id: string, label: string, more = '') =>
  `<tarnel-editor id="${id}" editor-type="dx-${id}" label="${label}" ${more}></tarnel-editor>`;
/**
 * The order is the order of the Tab key, on which the keyboard test counts. An editor added or
 * moved here changes that test's key sequence as well as its count of ten required messages.
 */
const everyEditor = [
  editor('text-box', 'Name'),
  editor('password', 'Secret'),
  editor('text-area', 'Notes'),
  editor('number-box', 'Age', 'min="0" max="120"'),
  editor('date-box', 'Born on', 'show-clear-button="true"'),
  editor('slider', 'Pain', 'max="10" slider-extra-info="true"'),
  editor('switch', 'Reminders'),
  editor('check-box', 'I agree'),
  editor('file-uploader', 'Papers'),
  editor('html-editor', 'Letter'),
].join('');

/**
 * Gives an object from editor id to value. A date is cut down to its local day, such as Thu Apr 12
 * 1990, so that no time of day or zone enters the comparison. A chosen file comes over as an empty
 * object, hence the [{}] expected further down.
 */
const values = (page: Page) =>
  page.evaluate(() => {
    const editors = [...document.querySelectorAll<HTMLElement & { control: { value: unknown } }>('tarnel-editor')];
    return Object.fromEntries(
      editors.map(({ id, control: { value } }) => [id, value instanceof Date ? value.toDateString() : value]),
    );
  });

/** Makes each editor required, by a form control as a plain page would set it. */
const requireAll = (page: Page) =>
  page.evaluate(() => {
    // The page cannot import the class, so this describes just as much of its constructor as is
    // used here.
    type Control = new (value: unknown, validator: (control: { value: unknown }) => object | null) => unknown;
    for (const editor of document.querySelectorAll<HTMLElement & { control: object }>('tarnel-editor')) {
      // The class is taken from the control the editor already has, since the imports of this
      // module do not exist in the page, where this function runs.
      const FormControl = editor.control.constructor as Control;
      // The new control replaces the old one and starts at null. The validator goes by truthiness,
      // so false, 0 and an empty string count as missing too: a switch that is off or a slider at
      // 0 is reported just like an empty text box.
      editor.control = new FormControl(null, ({ value }) => (value ? null : { required: true })) as object;
    }
  });

test('every kind of editor is filled in and emptied with the keyboard alone', async ({ page }) => {
  // The wait starts before the key that opens the chooser is pressed, since an event that came
  // before the wait would be missed. It is awaited further down, where the file is handed over.
  const chooser = page.waitForEvent('filechooser', { timeout: 0 }); // no timeout: the browser takes long to open it
  await place(page, twoColumns + everyEditor);
  await requireAll(page);
  // One message for each of the ten editors, before anything is typed. This shows that the new
  // controls have arrived, so the zero at the end of the test means something.
  await expect(page.getByText('This field is required')).toHaveCount(10);
  // The rich text field is the last stop of the Tab walk, which must not begin before that field
  // is on the page.
  await expect(page.getByRole('textbox', { name: 'Letter' })).toBeVisible();

  // Tells key names from text by their form: a single character, or a capital followed by word
  // characters, is pressed as a key, and the rest is typed. Tab and ArrowRight are keys, while 130
  // and a text with a space in it are typed. A bare word like Maya would be taken for a key name,
  // so texts here need a space, a digit in front or the like.
  const type = async (...keys: string[]) => {
    for (const key of keys)
      await (key.length === 1 || /^[A-Z]\w+$/.test(key) ? page.keyboard.press(key) : page.keyboard.type(key));
  };
  // The blanks around Maya are to be trimmed, while the one inside the password stays. The second
  // Tab after the password steps over the button that shows it. 130 lies above the maximum of 120
  // and is expected to end as 120.
  await type('Tab', ' Maya ', 'Tab', 'pass word', 'Tab', 'Tab', 'Two\nlines', 'Tab', '130', 'Tab');
  // The date is typed as bare digits, month first. The slider starts at 0, so two presses of
  // ArrowRight make it 2. Space turns on the switch and then the check box, and the last Tab
  // reaches the file uploader.
  await type('04121990', 'Tab', 'Tab', 'ArrowRight', 'ArrowRight', 'Tab', 'Space', 'Tab', 'Space', 'Tab');
  await type('Enter');
  await (await chooser).setFiles({ name: 'card.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF') });
  // The chosen file brings a Remove button with it, which changes the Tab stops. The two Tabs that
  // follow must not be pressed before it is there.
  await expect(page.getByRole('button', { name: 'Remove card.pdf' })).toBeVisible();
  await type('Tab', 'Tab', 'Dear ');
  // Polled, because an editor may hand its value to the control a moment after the key. The blank
  // after Dear is kept, unlike those around Maya.
  await expect
    .poll(() => values(page))
    .toEqual({
      'text-box': 'Maya',
      password: 'pass word',
      'text-area': 'Two\nlines',
      'number-box': 120,
      'date-box': 'Thu Apr 12 1990',
      slider: 2,
      switch: true,
      'check-box': true,
      'file-uploader': [{}],
      'html-editor': '<p>Dear </p>',
    });
  await expect(page.getByText('This field is required')).toHaveCount(0);
  await look(page, 'data-controls-editors');
});

test('every kind of editor answers the mouse, says what changed, and stays as it is when it may not change', async ({
  page,
}) => {
  await place(page, twoColumns + everyEditor);
  await requireAll(page);
  await page.getByRole('textbox', { name: 'Letter' }).fill('Hi');
  // Opens the calendar from the button beside the field, as the keyboard test covers typing the
  // date.
  await page.getByRole('button', { name: 'Choose Born on' }).click();
  // The pattern asks for day 15 of whatever month is open, so the test does not depend on the day
  // it runs: a name ending in a comma, a month and 15 fits. Going through the ready calendar makes
  // the click wait until it can be used.
  await page
    .locator('.datetime-ready')
    .getByRole('button', { name: /, \w+ 15$/ })
    .click();
  // The chosen day is confirmed here. One of the settings further down does without this step.
  await page.getByRole('button', { name: 'OK' }).click();
  // The number is still null, and one press of the first spin button makes it 1.
  await page.locator('.spin button').first().click();
  await page.getByRole('slider', { name: 'Pain' }).press('ArrowRight');
  await page.getByRole('switch', { name: 'Reminders' }).click();
  await page.getByRole('checkbox', { name: 'I agree' }).click();
  // The file is put straight into the input, so no chooser opens.
  await page
    .locator('input[type=file]')
    .setInputFiles({ name: 'a.txt', mimeType: 'text/plain', buffer: Buffer.from('a') });
  await page.getByLabel('Secret').fill('pass');
  await page.getByRole('button', { name: 'Show password' }).click();
  await expect(page.getByLabel('Secret')).toHaveAttribute('type', 'text');
  // The values are read once and kept, since the comparison and the date check below both use
  // them.
  const filled = await values(page);
  expect(filled).toMatchObject({
    'number-box': 1,
    slider: 1,
    switch: true,
    'check-box': true,
    'html-editor': '<p>Hi</p>',
  });
  // The month and year depend on the day of the run, so just the day is compared. The blanks on
  // both sides keep a year such as 2015 from counting as a match.
  expect(filled['date-box']).toContain(' 15 ');
  // Taking the list also empties it, so what is told from here on comes from the read-only steps
  // below.
  const told = await takeTold(page);
  // An entry is the editor's id, the event's name and its data as JSON. The order does not matter
  // here. The check box tells false as its previous value, although its control was set to null.
  for (const event of [
    'number-box valueChanged 1',
    'switch dataFieldChange true',
    'check-box emitObjectChange {"value":true,"previousValue":false}',
    'password valueChanged "pass"',
    'password focusedIn {}',
    'slider validChange true',
    'file-uploader dataFieldChange [{}]',
  ]) {
    expect(told).toContain(event);
  }

  await page.evaluate(() => {
    for (const editor of document.querySelectorAll('tarnel-editor')) Object.assign(editor, { vReadOnly: true });
  });
  await expect(page.getByLabel('Name', { exact: true })).not.toBeEditable();
  // Tries to change a text box, the rich text and a check box, then answers whether a change of
  // value was told. Focus events may well be among what was told and are ignored. The click is
  // forced, since the usual one would first wait for a check box that can be used.
  const hasTyped = async () => {
    await page.getByLabel('Name', { exact: true }).press('x');
    await page.getByRole('textbox', { name: 'Letter' }).press('x');
    await page.getByRole('checkbox', { name: 'I agree' }).click({ force: true });
    return (await takeTold(page)).some((event) => event.includes('valueChanged'));
  };
  expect(await hasTyped()).toBe(false);
  await expect(page.getByRole('button', { name: 'Choose Born on' })).toBeHidden();
  // Read-only is taken back before the controls are disabled. Otherwise the fields would refuse
  // input for the earlier reason, and disabling would go unproven.
  await page.evaluate(() => {
    for (const editor of document.querySelectorAll<HTMLElement & { control: { disable(): void } }>('tarnel-editor')) {
      Object.assign(editor, { vReadOnly: false });
      editor.control.disable();
    }
  });
  await expect(page.getByLabel('Name', { exact: true })).toBeDisabled();
  await expect(page.getByRole('checkbox', { name: 'I agree' })).toBeDisabled();
  await expect(page.getByRole('button', { name: 'Remove a.txt' })).toBeDisabled();

  // Enabled again so that the emptying below can be done by hand. The values filled in earlier are
  // still there.
  await page.evaluate(() => {
    for (const editor of document.querySelectorAll<HTMLElement & { control: { enable(): void } }>('tarnel-editor')) {
      editor.control.enable();
    }
  });
  // The date box is the one editor that was given a clear button.
  await page.getByRole('button', { name: 'Clear' }).click();
  await page.getByRole('button', { name: 'Remove a.txt' }).click();
  await page.getByRole('textbox', { name: 'Letter' }).fill('');
  await page.getByLabel('Age').fill('');
  // Empty differs by kind: null for the date and the number, an empty list for files, and an empty
  // string for rich text, with no empty paragraph left in it.
  await expect
    .poll(() => values(page))
    .toMatchObject({ 'date-box': null, 'file-uploader': [], 'html-editor': '', 'number-box': null });
});

test('the example for hosts does what it says', async ({ page }) => {
  await placeExample(page);
  const visits = page.getByRole('textbox', { name: 'Visits' });
  await expect(page.getByText('How many?')).toBeVisible();
  // Typed key by key, as a person would, and the Enter after it is what hands the number over.
  await visits.pressSequentially('1500');
  await visits.press('Enter');
  await expect(page.getByText('1500 visits')).toBeVisible();

  const name = page.getByRole('textbox', { name: 'Name' });
  await page.getByRole('cell', { name: 'Maya' }).click();
  // Emptying the name breaks the rule that everybody has one. It is not refused until the click on
  // the next row makes the field lose its focus.
  await name.fill('');
  // Held down, since the row must not move away meanwhile.
  await page.getByRole('cell', { name: 'Sam' }).click({ delay: 200 });
  // The field has moved on to Sam although the name before was refused, so the message has to say
  // what went wrong with the row left behind.
  await expect(name).toHaveValue('Sam');
  const message = page.getByText('Name was not saved: Everybody has a name');
  await expect(message).toBeVisible();
  // The refused cell is empty and cannot be found by its text, so it is found by the reason in its
  // title.
  await page.getByRole('cell').and(page.getByTitle('Everybody has a name')).click();
  await name.fill('May');
  await page.keyboard.press('Enter');
  // Exact, because May is also the beginning of Maya and would match the old name as well.
  await expect(page.getByRole('cell', { name: 'May', exact: true })).toBeVisible();
  await expect(message).toBeHidden();
  await look(page, 'data-controls-example');
});

test('masked editors, values to read, buttons and dialogs', async ({ page }) => {
  // The backslash n in the Story value is a real line break by the time the page gets it, because
  // this is a template string.
  await place(
    page,
    `${twoColumns}
    <tarnel-phone-editor id="phone" placeholder="Ten digits"></tarnel-phone-editor>
    <tarnel-ssn-editor id="ssn"></tarnel-ssn-editor>
    <tarnel-tax-id-editor id="tax" label="Tax id"></tarnel-tax-id-editor>
    <tarnel-zipcode-editor id="zip"></tarnel-zipcode-editor>
    <tarnel-plain-text id="plain" label="State"></tarnel-plain-text>
    <tarnel-plain-text id="owed" label="Owed" data-field="12.5"></tarnel-plain-text>
    <tarnel-plain-text label="Story" textarea="true" data-field="Once\nupon"></tarnel-plain-text>
    <tarnel-readonly id="email" label="Email" value="maya@example.com"></tarnel-readonly>
    <div>
      <tarnel-add-new-button id="new" text="+ New patient" hint="Opens a form"></tarnel-add-new-button>
      <tarnel-simple-loading-button id="save" text="Save" is-loading="true"></tarnel-simple-loading-button>
      <tarnel-icon-button id="more" icon="fa-calendar" hint="More">Next week</tarnel-icon-button>
      <tarnel-button-link text="Open record" url="records/7"></tarnel-button-link>
    </div>
    <tarnel-progress-bar value="40" width="200"></tarnel-progress-bar>
    <tarnel-plain-textbox label="City" render-label="true" data-field="Austin"></tarnel-plain-textbox>
    <tarnel-plain-text-number label="Visits" render-label="true" data-field="12"></tarnel-plain-text-number>
    <tarnel-plain-textarea label="Plan" render-label="true" data-field="Rest"></tarnel-plain-textarea>
    <tarnel-info-button title="Why" dialog-title="Because" dialog-html-text="We <b>care</b>."></tarnel-info-button>
    <tarnel-loading></tarnel-loading>
    <tarnel-loading-page></tarnel-loading-page>
    <tarnel-confirm-dialog id="ask" title="Delete it?"></tarnel-confirm-dialog>`,
  );
  // Attributes carry just strings, so lists and objects are set as properties after the elements
  // exist. An id that is not found is passed over in silence, and the checks further down would
  // then fail instead.
  await page.evaluate(() => {
    const set = (id: string, inputs: object) => Object.assign(document.getElementById(id) ?? {}, inputs);
    // The field holds the key TX, and the list gives the name to show for it, so the State box is
    // expected to read Texas.
    set('plain', { dataSource: [{ key: 'TX', name: 'Texas' }], dataField: 'TX' });
    set('owed', { format: { style: 'currency', currency: 'USD' } });
    set('email', { valid: false, errors: { email: true } });
    set('more', { dropDownOptions: { width: 200 } });
    set('ask', { textHTML: 'It is <b>gone</b> then.' });
  });

  const phone = page.getByLabel('Phone');
  // The placeholder is the host's own until the field gets the focus. Then the mask takes its
  // place.
  await expect(phone).toHaveAttribute('placeholder', 'Ten digits');
  await phone.focus();
  await expect(phone).toHaveAttribute('placeholder', '(___) ___-____');
  // Nine of the ten digits, so leaving the field must bring the message about its length. The 7
  // typed at the end completes the number.
  await phone.pressSequentially('555123456');
  await phone.blur();
  await expect(page.getByText('Length must be at least 10 digits')).toBeVisible();
  await phone.press('End');
  await phone.press('7');
  await page.getByLabel('SSN').pressSequentially('123456789');
  await page.getByLabel('Tax id').pressSequentially('123456789');
  // A code with letters is accepted too, set in capitals and given its blank: k1a0b1 becomes K1A
  // 0B1.
  await page.getByLabel('Zip').pressSequentially('k1a0b1');
  await page.getByLabel('Zip').blur();
  // Reads the four values together, in the order of the list. They hold the punctuation of their
  // masks, so the same nine digits come out as 123-45-6789 for one field and 12-3456789 for the
  // other.
  const kept = () => Promise.all(['phone', 'ssn', 'tax', 'zip'].map((id) => valueOf(page.locator(`#${id}`))));
  await expect.poll(kept).toEqual(['(555) 123-4567', '123-45-6789', '12-3456789', 'K1A 0B1']);
  const longCode = page.locator('#zip');
  // A longer code is set from the code's side, not typed. Merely entering and leaving the field
  // must not cut it down to what the mask has room for.
  await longCode.evaluate((editor) => {
    (editor as HTMLElement & { control: { setValue(value: string): void } }).control.setValue('78701-1234');
  });
  await page.getByLabel('Zip').focus();
  await page.getByLabel('Zip').blur();
  expect(await valueOf(longCode)).toBe('78701-1234');
  // Once the user does type, the mask applies: of 78702-1234 just the first five digits stay, in
  // the field and in the control.
  await page.getByLabel('Zip').fill('');
  await page.getByLabel('Zip').fill('78702-1234');
  await expect(page.getByLabel('Zip')).toHaveValue('78702');
  await expect.poll(() => valueOf(longCode)).toBe('78702');
  await expect(page.getByLabel('State')).toHaveValue('Texas');
  await expect(page.getByLabel('Owed')).toHaveValue('$12.50');
  await expect(page.getByText('Invalid email format')).toBeVisible();
  await expect(page.getByLabel('City')).toHaveValue('Austin');
  await expect(page.getByLabel('Visits')).toHaveValue('12');
  await expect(page.getByRole('region', { name: 'Plan' })).toHaveText('Rest');
  await page.getByRole('button', { name: 'Why' }).click();
  await expect(page.getByRole('dialog', { name: 'Because' })).toContainText('We care.');
  await page.keyboard.press('Escape');
  await look(page, 'data-controls-values');

  // Throws away what was told so far, so that the list compared below holds nothing but the three
  // button presses.
  await takeTold(page);
  await page.getByRole('button', { name: '+ New patient' }).click();
  // The button is shown as loading, yet the expected list still holds its click once.
  await page.getByRole('button', { name: 'Save' }).press('Enter');
  await page.getByRole('button', { name: 'More' }).click();
  await expect(page.getByText('Next week')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByText('Next week')).toBeHidden();
  expect(await takeTold(page)).toEqual(['new onClick {}', 'save clickAction {}', 'more clickEvent {}']);
  // The link opens another page, and the wait for it must begin before the click or the event
  // could be missed.
  const record = page.context().waitForEvent('page');
  await page.getByRole('button', { name: 'Open record' }).click();
  expect((await record).url()).toContain('/records/7');

  // Setting visible opens the dialog. The void keeps the element itself from being the result, as
  // it could not be handed back to the test in a useful form.
  const ask = () => page.locator('#ask').evaluate((dialog) => void Object.assign(dialog, { visible: true }));
  await ask();
  await expect(page.getByRole('dialog', { name: 'Delete it?' })).toContainText('It is gone then.');
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(page.getByRole('dialog')).toBeHidden();
  // What a host hears when the dialog closes without a Yes. After a Yes the same pair follows the
  // true one, so a host that acts on confirmed must look at its value.
  const no = ['ask confirmed false', 'ask visibleChange false'];
  // Reading leaves the list as it is, so the poll can ask repeatedly until the last event is in.
  // The list is emptied on the line after.
  await expect.poll(() => readTold(page)).toEqual(['ask confirmed true', 'ask visibleChange false', ...no]);
  await takeTold(page);
  await ask();
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect.poll(() => readTold(page)).toEqual(no);
  await takeTold(page);

  // The alert has no visible setting: it is open as soon as it is in the page. Inserting it at the
  // end leaves the other elements untouched.
  await page.evaluate(() => {
    document
      .querySelector('main')
      ?.insertAdjacentHTML(
        'beforeend',
        '<tarnel-alert-dialog id="note" title="Saved">All is well.</tarnel-alert-dialog>',
      );
  });
  await page.getByRole('button', { name: 'OK' }).click();
  // At the second Escape the browser closes any dialog.
  for (const key of ['Escape', 'Escape']) await page.keyboard.press(key);
  // The dialog is still open after one OK and two Escapes. It tells its host three times and
  // leaves closing to the host.
  await expect(page.getByRole('dialog', { name: 'Saved' })).toContainText('All is well.');
  expect(await takeTold(page)).toEqual(['note ok null', 'note ok null', 'note ok null']);

  // Replaces the whole body, which also removes the alert that would otherwise stay open.
  await page.evaluate(() => {
    document.body.innerHTML =
      '<tarnel-loading-fullscreen type="progress-bar" message="Nearly there" progress-value="60"></tarnel-loading-fullscreen>';
  });
  // The host gives progress in percent, while the bar counts from 0 to 1, so 60 is expected as
  // 0.6.
  await expect(page.getByRole('status')).toContainText('Nearly there');
  await expect(page.getByRole('progressbar')).toHaveAttribute('aria-valuenow', '0.6');
});

/** Each row: what the host sets, and what that does. */
const settings: [inputs: Record<string, unknown>, check: (editor: Locator, field: Locator) => Promise<void>][] = [
  [{ focusOnInit: true }, (_, field) => expect(field).toBeFocused()],
  [
    { boldLabel: true, tooltip: 'Help' },
    (editor) => expect(editor.locator('.bold-label')).toHaveAttribute('title', 'Help'),
  ],
  [{ renderLabel: false }, (editor) => expect(editor.locator('header > label')).toHaveCount(0)],
  [
    { renderRequiredLabel: true, subLabel: 'legal' },
    (editor) => expect(editor.locator('header > label')).toHaveText(/\* · legal$/),
  ],
  [{ labelMode: 'hidden' }, (editor) => expect(editor.locator('header > label')).toBeHidden()],
  [
    { customClass: 'wide', elementAttr: { 'data-a': 1 } },
    (editor) => expect(editor.locator('.tarnel-form-control.wide')).toHaveAttribute('data-a', '1'),
  ],
  [{ valid: false }, (editor) => expect(editor).toContainText('Invalid')],
  [{ valid: false, showErrorMessage: false }, (editor) => expect(editor.getByText('Invalid')).toBeHidden()],
  [
    {
      infoButtonConfiguration: {
        title: 'Why',
        dialogTitle: 'Your name',
        dialogHtmlText: '<b>So</b> <style>*{}</style>',
        width: 2000,
      },
    },
    async (editor) => {
      await editor.getByRole('button', { name: 'Why' }).click();
      // The host asks for 2000 pixels and gets 1000, so there is an upper limit. The style element
      // in the host's HTML must be gone, or its rule for every element would reach the page.
      const dialog = editor.getByRole('dialog', { name: 'Your name' });
      await expect(dialog).toHaveCSS('width', '1000px');
      await expect(dialog.locator('style')).toHaveCount(0);
      // Left open, the dialog would be in the way of the rows that follow.
      await dialog.getByRole('button', { name: 'OK' }).click();
      await expect(dialog).toBeHidden();
    },
  ],
  [{ hint: 'As on the card' }, (editor) => expect(editor.getByTitle('As on the card')).toBeVisible()],
  [{ placeholder: 'Maya' }, (_, field) => expect(field).toHaveAttribute('placeholder', 'Maya')],
  [{ forceDisabled: true }, (_, field) => expect(field).toBeDisabled()],
  [{ visible: false }, (_, field) => expect(field).toBeHidden()],
  [{ width: 200 }, (editor) => expect(editor.locator('kpt-text-box')).toHaveCSS('width', '200px')],
  [{ stylingMode: 'underlined' }, (editor) => expect(editor.locator('ion-input')).toHaveCSS('border-top-width', '0px')],
  [{ inputAttr: { autocomplete: 'off' } }, (_, field) => expect(field).toHaveAttribute('autocomplete', 'off')],
  [{ mode: 'email' }, (_, field) => expect(field).toHaveAttribute('type', 'email')],
  [
    { valueChangeEvent: 'change', trimTextBox: false },
    async (editor, field) => {
      // With the change event the control stays empty while keys are pressed and gets the text
      // when the field is left. The blank after the a survives, because trimming is off.
      await field.pressSequentially('a ');
      expect(await valueOf(editor)).toBe('');
      await field.blur();
      expect(await valueOf(editor)).toBe('a ');
    },
  ],
  [
    {
      mask: 'H-00',
      maskRules: { H: 'abcdef' },
      maskChar: '.',
      useMaskedValue: false,
      maskInvalidMessage: 'Not a shelf',
    },
    async (editor, field) => {
      // H takes a letter from a to f, so z is refused and b fits. The dash comes by itself, 1
      // fills the first 0, and the place still open shows as a dot: b-1.
      await field.pressSequentially('zb1');
      await expect(field).toHaveValue('b-1.');
      await field.blur();
      // The control gets the typed characters alone, without the dash or the dot. Since a digit is
      // missing, the host's own message appears as well.
      expect(await valueOf(editor)).toBe('b1');
      await expect(editor).toContainText('Not a shelf');
    },
  ],
  [
    { maxLength: 3 },
    async (_, field) => {
      await field.pressSequentially('12345');
      await expect(field).toHaveValue('123');
    },
  ],
  [
    { autoResizeEnabled: true, width: 100, maxWidth: 300 },
    async (editor, field) => {
      // The box starts at 100 pixels and must grow with its text. Sixty wide letters would need
      // far more than the maximum, so the second text has to stop at 300.
      await field.fill('Wide enough for this?');
      await field.blur();
      await expect.poll(async () => (await editor.locator('kpt-text-box').boundingBox())?.width).toBeGreaterThan(150);
      await field.fill('W'.repeat(60));
      await field.blur();
      await expect(editor.locator('kpt-text-box')).toHaveCSS('width', '300px');
    },
  ],
  [
    { editorType: 'dx-text-area', minHeight: 140 },
    (editor) => expect(editor.locator('ion-textarea')).toHaveCSS('min-height', '140px'),
  ],
  [
    { editorType: 'dx-text-area', maxHeight: 100 },
    async (editor, field) => {
      // Thirty lines do not fit into 100 pixels, so the text has to scroll. The pointer must be
      // over it for the wheel to reach it.
      await field.fill('line\n'.repeat(30));
      await field.hover();
      // Gives two scroll positions, that of the page's main part and that of the text, so that it
      // can be told which of them moved.
      const readPlaces = () =>
        editor.evaluate((element) =>
          [element.closest('main'), element.querySelector('textarea')].map((area) => area?.scrollTop),
        );
      const [page, text = 0] = await readPlaces();
      await editor.page().mouse.wheel(0, -200);
      await expect.poll(async () => (await readPlaces())[1]).toBe(text - 200);
      // The first turn takes the text to its end. The second finds nothing left to scroll there,
      // which is when a browser would go on to scroll the page, and the page must stay where it
      // was.
      await editor.page().mouse.wheel(0, 5000);
      await editor.page().mouse.wheel(0, 5000);
      expect((await readPlaces())[0]).toBe(page);
    },
  ],
  [
    { editorType: 'dx-number-box', step: 0.1, showSpinButtons: false, format: { style: 'percent' } },
    async (editor, field) => {
      await expect(editor.locator('.spin')).toHaveCount(0);
      // The arrow keys still step without the spin buttons. Three steps of 0.1 do not add up to
      // exactly 0.3 in floating point, yet the field must read 30%.
      for (const key of ['ArrowUp', 'ArrowUp', 'ArrowUp']) await field.press(key);
      await field.blur();
      await expect(field).toHaveValue('30%');
    },
  ],
  [
    { valid: false, validationMessagePosition: 'right' },
    async (editor, field) => {
      // The message has to begin to the right of the input's right edge, which is its x plus its
      // width.
      const [input, message] = [await field.boundingBox(), await editor.getByText('Invalid').boundingBox()];
      expect(message?.x).toBeGreaterThan((input?.x ?? 0) + (input?.width ?? 0));
    },
  ],
  [
    { validationMessageMode: 'always' },
    async (editor) => {
      // In this mode the room for a message is kept from the start, so the box must measure the
      // same before and after the message appears, and nothing below it jumps.
      const before = await editor.boundingBox();
      await editor.evaluate((element) => void Object.assign(element, { valid: false }));
      await expect(editor).toContainText('Invalid');
      expect(await editor.boundingBox()).toEqual(before);
    },
  ],
  [
    { editorType: 'dx-number-box', defaultValue: 5 },
    async (editor, field) => {
      // The 7 makes sure there is a value to lose. Once the field is emptied and left, the default
      // of 5 comes back, both on the screen and in the control.
      await field.fill('7');
      await field.fill('');
      await field.blur();
      await expect(field).toHaveValue('5');
      await expect.poll(() => valueOf(editor)).toBe(5);
    },
  ],
  [{ editorType: 'dx-switch', switchedOffText: 'Never' }, (editor) => expect(editor).toContainText('Never')],
  [
    { editorType: 'dx-check-box', formatCheckBoxLikeOtherEditors: true },
    (editor) => expect(editor.locator('.label-room')).toHaveCount(1),
  ],
  [
    { editorType: 'dx-date-box', minDate: '2026-01-10', maxDate: '2026-01-20', dateBoxDisplayFormat: 'DD.MM.YYYY' },
    async (editor, field) => {
      // Read day first, this is January 9, one day before the minimum. It is reported and not
      // stored. The 20th is the maximum itself and is accepted, so the limits belong to the range.
      await field.fill('09.01.2026');
      await field.blur();
      await expect(editor).toContainText('Value is out of range');
      expect(await valueOf(editor)).toBeFalsy();
      await field.fill('20.01.2026');
      await field.blur();
      await expect(editor).not.toContainText('Value is out of range');
      expect(await valueOf(editor)).toBeTruthy();
    },
  ],
  [
    { editorType: 'dx-date-box', type: 'datetime', dateOutputFormat: 'YYYY-MM-DD HH:mm' },
    async (editor, field) => {
      // Bare digits are sorted into the format: 530p becomes 05:30 PM, and the control gets 17:30
      // in the output format.
      await field.pressSequentially('12242026 530p');
      await field.blur();
      expect(await valueOf(editor)).toBe('2026-12-24 17:30');
      // The dot before PM stands for whichever blank the browser's time format puts there.
      await expect(field).toHaveValue(/^12\/24\/2026 05:30.PM$/);
    },
  ],
  [
    { editorType: 'dx-date-box', type: 'datetime', dateOutputFormat: 'YYYY-MM-DD HH:mm' },
    async (editor, field) => {
      await field.fill('1/5/2026 5:30 pm'); // as if pasted
      await field.blur();
      expect(await valueOf(editor)).toBe('2026-01-05 17:30');
    },
  ],
  [
    { editorType: 'dx-date-box', dateRange: { min: '2026-01-10', max: '2026-01-20' } },
    async (editor, field) => {
      // A day in January 2026 is entered first so that the calendar opens on that month, where the
      // 9th must be closed and the 10th open.
      await field.fill('01/15/2026');
      await editor.getByRole('button', { name: /^Choose/ }).click();
      const day = (name: RegExp) => editor.locator('.datetime-ready').getByRole('button', { name });
      await expect(day(/January 9$/)).toBeDisabled();
      await expect(day(/January 10$/)).toBeEnabled();
      await editor.getByRole('button', { name: 'Cancel' }).click();
    },
  ],
  [
    { editorType: 'dx-date-box', type: 'time', datePickerType: 'list', openOnFieldClick: true },
    async (editor, field) => {
      await field.click();
      await editor.getByRole('button', { name: '10:30 AM' }).click();
      await expect(field).toHaveValue(/^10:30.AM$/);
    },
  ],
  [
    { editorType: 'dx-date-box', dateBoxApplyValueMode: 'instantly', dateOutputFormat: 'YYYY-MM-DD HH:mm' },
    async (editor, field) => {
      await editor.getByRole('button', { name: /^Choose/ }).click();
      await editor
        .locator('.datetime-ready')
        .getByRole('button', { name: /, \w+ 15$/ })
        .click();
      // The month depends on the day of the run, so just the 15 is fixed. No OK is pressed: the
      // choice is stored and the dialog closes by itself.
      await expect(field).toHaveValue(/^\d\d\/15\/\d{4}$/);
      await expect(editor.getByRole('dialog')).toBeHidden();
      expect(await valueOf(editor)).toMatch(/-15 00:00$/); // as if the day was typed
    },
  ],
  [
    { editorType: 'dx-date-box', dateOutputFormat: 'YYYY-MM-DD HH:mm' },
    async (editor) => {
      // The control starts with a time of 17:30. Choosing another day gives midnight, so the old
      // time is not carried over in an editor for dates alone.
      await editor.evaluate((element) => {
        (element as HTMLElement & { control: FormControl }).control.setValue('2026-01-05 17:30');
      });
      await editor.getByRole('button', { name: /^Choose/ }).click();
      await editor.locator('.datetime-ready').getByRole('button', { name: 'January 15' }).click();
      await editor.getByRole('button', { name: 'OK' }).click();
      expect(await valueOf(editor)).toBe('2026-01-15 00:00');
    },
  ],
  [
    { editorType: 'dx-date-box', datePickerType: 'native' },
    (_, field) => expect(field).toHaveAttribute('type', 'date'),
  ],
  [
    { editorType: 'dx-file-uploader', multiple: true, allowedFileExtensions: ['.txt'], maxFileSize: 3 },
    async (editor) => {
      const file = (name: string, text: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(text) });
      // One file passes and two fail: b.exe for its extension, and c.txt because its four bytes
      // exceed the limit of three. The good file is kept despite the others.
      await editor.locator('input').setInputFiles([file('a.txt', 'a'), file('b.exe', 'b'), file('c.txt', 'long')]);
      await expect(editor).toContainText('b.exe: File type is not allowed c.txt: File is too large');
      expect(await valueOf(editor)).toHaveLength(1);
    },
  ],
  [
    { editorType: 'dx-file-uploader', uploadMode: 'useButtons' },
    async (editor) => {
      await editor.locator('input').setInputFiles({ name: 'a.txt', mimeType: 'text/plain', buffer: Buffer.from('a') });
      await expect(editor).toContainText('a.txt');
      // With the button mode a chosen file is shown but held back: the value is null until Upload
      // is pressed, and then the button goes away.
      expect(await valueOf(editor)).toBeNull();
      await editor.getByRole('button', { name: 'Upload' }).click();
      await expect(editor.getByRole('button', { name: 'Upload' })).toBeHidden();
      expect(await valueOf(editor)).toHaveLength(1);
    },
  ],
  [
    { editorType: 'dx-html-editor' },
    async (editor) => {
      await editor.getByRole('textbox').fill('Hi');
      // The selection has to outlast the click on the toolbar, or Bold would have no text to act
      // on.
      await editor.getByRole('textbox').press('Control+a');
      await editor.getByRole('button', { name: 'Bold' }).click();
      await editor.getByRole('button', { name: 'Numbered list' }).click();
      await expect.poll(() => valueOf(editor)).toBe('<ol><li><p><strong>Hi</strong></p></li></ol>');
    },
  ],
  [
    {
      editorType: 'dx-html-editor',
      marker: '#',
      mentionDataSource: [
        { key: 7, name: 'Maya' },
        { key: 8, name: 'Sam' },
      ],
    },
    async (editor) => {
      // Typed key by key, since the suggestions open while the text after the marker is written.
      // Small letters are enough to find Sam, and his key 8 ends up in the stored HTML.
      await editor.getByRole('textbox').pressSequentially('To #sa');
      await editor.getByRole('option', { name: 'Sam' }).click();
      await editor.getByRole('textbox').blur();
      expect(await valueOf(editor)).toContain('data-id="8"');
    },
  ],
];
/**
 * Declared after the table that uses it, which works because the checks run after the whole module
 * has been loaded.
 */
const valueOf = (editor: Locator) =>
  editor.evaluate((element) => (element as HTMLElement & { control: { value: unknown } }).control.value);

test('each setting of an editor has its effect', async ({ page }) => {
  await place(page, twoColumns);
  // Just the inputs go into the page, since functions cannot be sent there. The checks stay here
  // and are matched to the editors by their row number.
  await page.evaluate(
    (all) => {
      for (const [i, inputs] of all.entries()) {
        const editor = document.createElement('tarnel-editor');
        // The row's inputs come last so that they can replace the defaults, the editor type above
        // all. They are set before the editor enters the page, so it starts out with them.
        Object.assign(editor, {
          id: `row-${String(i)}`,
          editorType: 'dx-text-box',
          label: `Field ${String(i)}`,
          ...inputs,
        });
        document.querySelector('main')?.append(editor);
      }
    },
    settings.map(([inputs]) => inputs),
  );
  // The label is matched exactly, since Field 1 would otherwise also find Field 10. A step is
  // named after its settings, which shows in the report which row failed.
  for (const [i, [inputs, check]] of settings.entries()) {
    await test.step(Object.keys(inputs).join(', '), () =>
      check(
        page.locator(`#row-${String(i)}`),
        page.getByLabel(`Field ${String(i)}`, { exact: true }).and(page.locator('input, textarea')),
      ),
    );
  }
  await look(page, 'data-controls-settings');
});
