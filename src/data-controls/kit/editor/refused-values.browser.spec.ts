/*
 * Checks in a real browser that input which an editor refuses makes the host's form control
 * invalid, and that the refusal ends at the right time. Each text case goes through wrong, mended
 * and wrong again, and then has the host set a value. The file case shows that accepted files stay
 * in the value beside a refused one.
 */
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import { page, userEvent } from 'vitest/browser';
import { EditorComponent } from './editor-component';

const newYear = new Date(2026, 0, 1);
const lastYear = new Date(2025, 0, 1);
const tooEarly = { dateMinToday: { message: 'Choose a day to come' } };

async function open(editorType: string, settings: object, value: unknown) {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ mode: 'ios' })] });
  const fixture = TestBed.createComponent(EditorComponent);
  // Compares by identity, so only the very object `lastYear` fails, and a date typed into the
  // field never does.
  const control = new FormControl<unknown>(value, (one) => (one.value === lastYear ? tooEarly : null));
  for (const [name, setting] of Object.entries({ editorType, control, label: 'Field', ...settings }))
    fixture.componentRef.setInput(name, setting);
  await fixture.whenStable();
  return { control, field: page.getByRole('textbox', { name: 'Field' }) };
}

describe('EditorComponent', () => {
  // After the name come the kind, its settings, the starting value, the keys typed, the text then
  // shown, the message, and the keys that mend it. "1/2/2026" is January 2, one day past
  // `maxDate`.
  it.each<[string, string, object, unknown, string, string, string, string]>([
    [
      'a day that doesn’t exist',
      'dx-date-box',
      {},
      null,
      '02302026',
      '02/30/2026',
      'Value must be a date or time',
      '02282026',
    ],
    [
      'a month that doesn’t exist',
      'dx-date-box',
      {},
      newYear,
      '13/13/2026',
      '13/13/2026',
      'Value must be a date or time',
      '01012026',
    ],
    [
      'a day too late',
      'dx-date-box',
      { maxDate: newYear },
      null,
      '1/2/2026',
      '01/02/2026',
      'Value is out of range',
      '01012026',
    ],
    [
      'a day too late, in the words that the host has for it',
      'dx-date-box',
      { maxDate: newYear },
      lastYear,
      '1/2/2026',
      '01/02/2026',
      'Choose a day to come',
      '01012026',
    ],
    ['half a number', 'dx-text-box', { mask: '000-000' }, '', '12', '12', 'Invalid', '123456'],
    [
      'a phone number from abroad',
      'dx-text-box',
      { mask: '(000) 000-0000' },
      '',
      '+84 90 123 4567',
      '+84 90 123 4567',
      'Invalid',
      '4085550142',
    ],
  ])(
    'tells its host of %s, until it is mended or another value is set',
    async (_, kind, settings, value, typed, shown, words, right) => {
      const { control, field } = await open(kind, settings, value);
      const type = async (keys: string) => {
        await field.click();
        // Selects the old text first, so that the keys replace it; Tab then leaves the field,
        // which completes the input.
        await userEvent.keyboard(`{Control>}a{/Control}${keys}`);
        await userEvent.tab();
      };
      await type(typed);
      expect(control.valid).toBe(false);
      await expect.element(field).toHaveValue(shown);
      await expect.element(page.getByText(words)).toBeVisible();
      await type(right);
      expect(control.valid).toBe(true);
      await expect.element(page.getByText(words)).not.toBeInTheDocument();
      await type(typed);
      // Takes the host's own validator away and validates again. The control must stay invalid,
      // which shows that the refusal doesn't depend on that validator. It also lets the reset to
      // `lastYear` below end as valid.
      control.setValidators(() => null);
      control.updateValueAndValidity();
      expect(control.valid).toBe(false);
      control.reset(value);
      expect(control.valid).toBe(true);
      await expect.element(page.getByText(words)).not.toBeInTheDocument();
    },
  );

  it('tells its host of a refused file until somebody takes it away', async () => {
    const { control } = await open('dx-file-uploader', { allowedFileExtensions: ['.pdf'], multiple: true }, null);
    // Both files have the same content, so the extension alone decides.
    const files = ['card.pdf', 'card.exe'].map((name) => new File(['%PDF'], name));
    await userEvent.upload(page.elementLocator(document.querySelector('input[type=file]') ?? document.body), files);
    expect(control.value).toEqual([files[0]]);
    expect(control.valid).toBe(false);
    await expect.element(page.getByText('card.exe: File type is not allowed')).toBeVisible();
    await page.getByRole('button', { name: 'Remove card.exe' }).click();
    expect(control.valid).toBe(true);
    // Removing the refused file changes the validity, not the value, which never held it.
    expect(control.value).toEqual([files[0]]);
  });
});
