/*
 * Types, pastes, fills in and sets phone numbers in a masked `ion-input`, and compares what the
 * field shows with what its control keeps. US numbers must take the form (408) 555-0142 without
 * the country code 1, while numbers from abroad must stay whole. `open` renders the host, whose
 * signals let a test change the mask and its options.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonInput } from '@ionic/angular/ion-input';
import { provideIonicAngular } from '@ionic/angular/provide';
import { page, userEvent } from 'vitest/browser';
import { validationPatterns } from '../forms/validation-patterns';
import { type InputMask, InputMaskDirective } from './input-mask-directive';

@Component({
  imports: [InputMaskDirective, IonInput, ReactiveFormsModule],
  template: `
    <ion-input
      aria-label="Phone"
      [formControl]="control"
      [kptInputMask]="mask()"
      [useMaskValue]="useMaskValue()"
      [guide]="guide()"
    />
  `,
})
class HostComponent {
  readonly control = new FormControl('');
  readonly mask = signal<InputMask | null>(validationPatterns.phoneMask);
  readonly useMaskValue = signal(true);
  readonly guide = signal(true);
}

async function open(prepare: (host: HostComponent) => void = () => undefined) {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ mode: 'ios' })] });
  const fixture = TestBed.createComponent(HostComponent);
  // Runs before the first rendering, so the directive starts with the test's options.
  prepare(fixture.componentInstance);
  await fixture.whenStable();
  const field = page.getByLabelText('Phone');
  return { fixture, field, control: fixture.componentInstance.control };
}

describe('InputMaskDirective', () => {
  // Each row has the keys, the text shown and the value kept. "12{Backspace}{Backspace}" must end
  // empty, not with a mask of placeholders. In "+84901234567{Home}{Delete}" the plus goes, and the
  // eleven remaining digits still mark the number as foreign.
  it.each([
    ['a', '', ''],
    ['12', '(12_) ___-____', '(12_) ___-____'],
    ['1a2b3', '(123) ___-____', '(123) ___-____'],
    ['1234567890', '(123) 456-7890', '(123) 456-7890'],
    ['12{Backspace}{Backspace}', '', ''],
    ['14085550142', '(408) 555-0142', '(408) 555-0142'],
    ['4085550142{Home}1', '(408) 555-0142', '(408) 555-0142'],
    ['40855501421', '(408) 555-0142', '(408) 555-0142'],
    ['+1', '+1', '+1'],
    ['+1 408 555', '(408) 555-____', '(408) 555-____'],
    ['+14085550142', '(408) 555-0142', '(408) 555-0142'],
    ['+84 90 123 4567', '+84 90 123 4567', '+84 90 123 4567'],
    ['011 84 90 123 4567', '01184901234567', '01184901234567'],
    ['0084901234567{Backspace}{Backspace}{Backspace}', '0084901234', '0084901234'],
    ['+84901234567{Home}{Delete}', '84901234567', '84901234567'],
    ['+84901234567{Control>}a{/Control}4085550142', '(408) 555-0142', '(408) 555-0142'],
    ['849012{Home}+', '+849012', '+849012'],
  ])('after the keys "%s" shows and keeps "%s"', async (keys, shown, kept) => {
    const { field, control } = await open();
    await field.click();
    await userEvent.keyboard(keys);
    await expect.element(field).toHaveValue(shown);
    expect(control.value).toBe(kept);
  });

  it.each([true, false])('takes only the country code 1 off what is pasted or filled in, guide %s', async (guide) => {
    const { field, control } = await open((host) => {
      host.guide.set(guide);
    });
    // A plain input without a mask, from which each number is copied exactly as written.
    const contact = document.body.appendChild(document.createElement('input'));
    // All of these must end as the same ten digits; the extension is dropped too.
    const atHome = ['+1 408 555 0142', '1-408-555-0142', '1 (408) 555-0142 ext. 21', '14085550142'];
    // The last one has neither a plus nor a prefix for calls abroad: its eleven digits, not
    // beginning with 1, have to be enough.
    const fromAbroad = ['+84 90 123 4567', '+65 6123 4567', '(+65) 6123-4567', '011 84 90 123 4567', '84 90 123 4567'];
    for (const number of [...atHome, ...fromAbroad]) {
      const expected = fromAbroad.includes(number) ? number : '(408) 555-0142';
      // Empties the field so that nothing remembered from the number before decides about this
      // one.
      await field.fill('');
      contact.value = number;
      contact.select();
      await userEvent.copy();
      // Brings the focus back from `contact`, as the paste goes to the focused field.
      await field.click();
      await userEvent.paste();
      await expect.element(field).toHaveValue(expected);
      expect(control.value).toBe(expected);

      await field.fill('');
      await field.fill(number); // as autofill does, without a key
      await expect.element(field).toHaveValue(expected);
      expect(control.value).toBe(expected);
    }
    // It was added to the body outside the fixture, so it has to be removed by hand.
    contact.remove();
  });

  it('gives the control the bare digits when asked to', async () => {
    const { field, control } = await open((host) => {
      host.useMaskValue.set(false);
    });
    await field.click();
    await userEvent.keyboard('123');
    await expect.element(field).toHaveValue('(123) ___-____');
    // Brackets, space, hyphen and placeholders are all taken out of "(123) ___-____".
    expect(control.value).toBe('123');
  });

  // Three Backspaces leave "84 90 123 4", just eight digits, which still count as foreign because
  // they begin with the remembered "84". In the last row the first key leaves "8", which no longer
  // begins so; the memory is cleared, and 8455550142 is formatted as a US number.
  it.each([
    ['{Backspace}8', '84 90 123 4568'],
    ['{Backspace}{Backspace}{Backspace}589', '84 90 123 4589'],
    ['{Control>}a{/Control}8455550142', '(845) 555-0142'],
  ])('leaves a number from abroad whole while it is corrected by the keys "%s"', async (keys, expected) => {
    const { field, control } = await open();
    control.setValue('84 90 123 4567'); // only its length shows that it is from abroad
    await field.click();
    await userEvent.keyboard(`{End}${keys}`);
    await expect.element(field).toHaveValue(expected);
    expect(control.value).toBe(expected);
  });

  it('shows a record that arrives later in its form, and follows another mask', async () => {
    const { field, fixture, control } = await open();
    control.setValue('5551234567');
    await expect.element(field).toHaveValue('(555) 123-4567');
    // A value set by code is formatted for display alone; the control keeps what it was given.
    expect(control.value).toBe('5551234567');
    control.setValue('+1 408 555 0142');
    await expect.element(field).toHaveValue('(408) 555-0142');
    // "+65 6123 4567" has just ten digits, so there the plus must decide; the last has twelve
    // digits and no plus.
    for (const fromAbroad of ['+84 28 3829 2288', '+65 6123 4567', '84 28 3829 2288']) {
      control.setValue(fromAbroad); // cut to ten digits, it would be another number
      await expect.element(field).toHaveValue(fromAbroad);
    }
    // A US number after foreign ones is formatted again, so nothing of them may linger.
    control.setValue('4085550142');
    await expect.element(field).toHaveValue('(408) 555-0142');

    fixture.componentInstance.mask.set([/\d/, /\d/, /\d/, '-', /\d/, /\d/]);
    // The text already shown is fitted to the new mask: five digits of 4085550142 remain.
    await expect.element(field).toHaveValue('408-55');
  });
});
