import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import { page } from 'vitest/browser';
import { TimeZoneSelectComponent } from './time-zone-select-component';

it('shows its host the control that it writes into', async () => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ mode: 'ios' })] });
  const { componentRef, componentInstance: select } = TestBed.createComponent(TimeZoneSelectComponent);
  const own = new FormControl<unknown>(null);
  componentRef.setInput('control', own);
  expect(select.control).toBe(own);
  componentRef.setInput('initialValue', 'America/Denver');
  const control = select.control;
  expect(control.value).toBe('America/Denver');
  await page.getByRole('combobox').click();
  await page.getByRole('option', { name: /^US Pacific/ }).click();
  expect(control.value).toBe('America/Los_Angeles');
  expect(select.control).toBe(control);
});
