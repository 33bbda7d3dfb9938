import { Component, signal, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import { page, userEvent } from 'vitest/browser';
import { EditorComponent } from './editor-component';
import type { EditorType } from './editor-type';

@Component({
  imports: [EditorComponent],
  template: `
    <form (submit)="$event.preventDefault(); sent.push(control().value)">
      @if (isThere()) {
        <kpt-editor
          label="Name"
          [editorType]="type()"
          [control]="control()"
          [validatedControl]="validatedControl()"
          [defaultValue]="defaultValue()"
          [nullIfEmpty]="true"
          [max]="max()"
          [items]="['Austin', 'Boston']"
          [checkValidOnInit]="checkValidOnInit()"
          (valueChanged)="values.push($event)"
        />
      }
    </form>
    <button type="button">Next</button>
  `,
})
class HostComponent {
  readonly type = signal<EditorType>('dx-text-box');
  readonly control = signal(new FormControl<unknown>(''));
  readonly validatedControl = signal<FormGroup | undefined>(undefined);
  readonly defaultValue = signal<unknown>(undefined);
  readonly checkValidOnInit = signal(true);
  readonly max = signal<number | undefined>(undefined);
  readonly isThere = signal(true);
  readonly values: unknown[] = [];
  readonly sent: unknown[] = [];
  readonly editor = viewChild(EditorComponent);
}

async function open(prepare: (host: HostComponent) => void = () => undefined) {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ mode: 'ios' })] });
  const fixture = TestBed.createComponent(HostComponent);
  const host = fixture.componentInstance;
  prepare(host);
  await fixture.whenStable();
  return { fixture, host, field: page.getByLabelText('Name', { exact: true }), control: host.control() };
}

describe('EditorComponent', () => {
  it.each<[EditorType, string, unknown]>([
    ['dx-text-box', 'Maya ', 'Maya'],
    ['dx-number-box', '12', 12],
    ['dx-number-box', '1,500.5', 1500.5],
  ])('has written all of it when %s is left', async (type, keys, expected) => {
    const { host, field, control } = await open((host) => {
      host.type.set(type);
    });
    await field.click();
    await userEvent.keyboard(keys);
    await userEvent.tab();
    expect(control.value).toBe(expected);
    expect(host.values.at(-1)).toBe(expected);
    await expect.element(field).toHaveValue(String(expected));
  });

  it.each<[EditorType, string, unknown]>([
    ['dx-text-box', 'Maya ', 'Maya'],
    ['dx-number-box', '1500', 1500],
    ['dx-date-box', '04121990', new Date(1990, 3, 12)],
    ['dx-autocomplete', 'Dallas{Enter}', 'Dallas'],
  ])('has written all of it when Enter in %s sends the form', async (type, keys, expected) => {
    const { host } = await open((host) => {
      host.type.set(type);
    });
    await page.getByRole(type === 'dx-autocomplete' ? 'combobox' : 'textbox', { name: 'Name' }).click();
    await userEvent.keyboard(`${keys}{Enter}`);
    expect(host.sent).toEqual([expected]);
  });

  it.each<[EditorType, unknown]>([
    ['dx-text-box', 0],
    ['dx-text-area', 5],
    ['dx-number-box', '7'],
  ])('leaves the value of %s as it is when nobody changes it', async (type, value) => {
    const { field, control } = await open((host) => {
      host.type.set(type);
      host.control.set(new FormControl(value));
      host.max.set(5);
    });
    await expect.element(field).toHaveValue(String(value));
    const input = field.element() as HTMLInputElement;
    input.focus();
    input.blur();
    expect(control.touched).toBe(true);
    expect(control.value).toBe(value);
    expect(control.dirty).toBe(false);
  });

  it.each<[EditorType, unknown]>([
    ['dx-text-box', '12'],
    ['dx-number-box', 12],
    ['dx-text-area', '12'],
  ])('keeps what is typed in %s faster than the phone draws', async (type, value) => {
    const { fixture, field, control } = await open((host) => {
      host.type.set(type);
      host.control.set(new FormControl(value));
    });
    await expect.element(field).toHaveValue('12');
    const input = field.element() as HTMLInputElement;
    input.focus();
    for (const text of ['1', '12']) {
      input.value = text;
      input.dispatchEvent(new InputEvent('input', { bubbles: true }));
    }
    await fixture.whenStable();
    await expect.element(field).toHaveValue('12');
    input.blur();
    expect(control.value).toBe(value);
  });

  it('counts each tap on an arrow, however late the phone draws', async () => {
    const { field, control } = await open((host) => {
      host.type.set('dx-number-box');
    });
    const up = document.querySelector<HTMLElement>('.spin button');
    up?.click();
    up?.click();
    await expect.element(field).toHaveValue('2');
    await expect.poll(() => control.value).toBe(2);
  });

  it('loses nothing that was typed when it goes', async () => {
    const { fixture, host, field, control } = await open();
    await field.click();
    await userEvent.keyboard('Maya');
    host.isThere.set(false);
    await fixture.whenStable();
    expect(control.value).toBe('Maya');
  });

  it('writes what was typed into the control that it was typed for', async () => {
    const { fixture, host, field, control } = await open();
    await field.click();
    await userEvent.keyboard('Maya');
    host.control.set(new FormControl('Sam'));
    await fixture.whenStable();
    expect(control.value).toBe('Maya');
    expect(host.control().value).toBe('Sam');
    await expect.element(field).toHaveValue('Sam');
  });

  it('shows what the host sets, with an event or without, in place of what is being typed', async () => {
    const { fixture, field, control } = await open();
    await field.click();
    await userEvent.keyboard('Maya');
    control.setValue('Sam', { emitEvent: false });
    await fixture.whenStable();
    await expect.element(field).toHaveValue('Sam');
    await userEvent.tab();
    expect(control.value).toBe('Sam');
    control.disable({ emitEvent: false });
    await expect.element(field).toBeDisabled();
  });

  it('tells an error from the start, or once somebody has been there', async () => {
    const { fixture, host, field } = await open(({ control }) => {
      control.set(new FormControl('', Validators.required));
    });
    const error = page.getByText('This field is required');
    await expect.element(error).toBeVisible();
    host.checkValidOnInit.set(false);
    await fixture.whenStable();
    await expect.element(error).not.toBeInTheDocument();
    await field.click();
    await expect.element(error).toBeVisible();
  });

  it('shows what is wrong with the whole form that it belongs to', async () => {
    const { fixture, host } = await open();
    const group = new FormGroup({ name: host.control() }, () => ({ pair: { message: 'Only one of both' } }));
    host.validatedControl.set(group);
    await fixture.whenStable();
    await expect.element(page.getByText('Only one of both')).toBeVisible();
  });

  it('gives an emptied number no value, and any other emptied field its default', async () => {
    const { fixture, host, field, control } = await open(({ type, control }) => {
      type.set('dx-number-box');
      control.set(new FormControl(7));
    });
    await field.click();
    await userEvent.keyboard('{Backspace}');
    expect(control.value).toBeNull();
    host.type.set('dx-check-box');
    host.defaultValue.set('no');
    host.control.set(new FormControl(true));
    await fixture.whenStable();
    await page.getByRole('checkbox').click();
    expect(host.control().value).toBe('no');
  });

  it('keeps tables and pictures of a formatted text as they came', async () => {
    const table = '<table class="doses"><tbody><tr><td>Morning</td><td>1</td></tr></tbody></table>';
    const picture = '<img src="data:," alt="Pill" width="20">';
    const { control, field } = await open((host) => {
      host.type.set('dx-html-editor');
      host.control.set(new FormControl(`<p>Take ${picture}</p>${table}<p>Bye</p>`));
    });
    await field.getByText('Bye').click();
    await userEvent.keyboard('{End}!');
    await userEvent.tab();
    expect(control.value).toBe(`<p>Take ${picture}</p>${table}<p>Bye!</p>`);
    await field.getByText('Morning').click();
    await userEvent.keyboard('{Delete}');
    await userEvent.tab();
    expect(control.value).toBe(`<p>Take ${picture}</p><p>Bye!</p>`);
  });

  it('says which editor has no control', async () => {
    const { fixture, host } = await open();
    host.control.set(null as never);
    expect(() => {
      fixture.detectChanges();
    }).toThrow('Control not defined. Maybe you have a typo in your template: Name,dx-text-box');
  });
});
