/*
 * Drives a date picker with the format "MM/YY" inside a labelled field, in a real browser, from
 * the closed button through the calendar dialog and back. The host's control starts with a day of
 * March 2026. The test picks another year, confirms, and compares the button's text, the control's
 * value and its touched state.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateService } from '@ngx-translate/core';
import { page } from 'vitest/browser';
import { DatePickerComponent } from './date-picker-component';
import { FieldComponent } from './field-component';

@Component({
  imports: [DatePickerComponent, FieldComponent],
  template: `
    <kpt-field label="Expires">
      <kpt-date-picker dateFormat="MM/YY" returnFormat="iso8601" [control]="control" />
    </kpt-field>
  `,
})
class HostComponent {
  readonly control = new FormControl('2026-03-01');
}

it('takes a month of any later year', async () => {
  TestBed.configureTestingModule({
    providers: [provideIonicAngular({ mode: 'ios', animated: false, useSetInputAPI: true }), provideTranslateService()],
  });
  const fixture = TestBed.createComponent(HostComponent);
  await fixture.whenStable();
  const { control } = fixture.componentInstance;
  // The field names the button by its label followed by the chosen value, so the pattern fixes
  // just the beginning.
  const field = page.getByRole('button', { name: /^Expires/ });
  await expect.element(field).toHaveTextContent('03/26');

  // Counted from today, so the year stays ahead whenever the test runs.
  const year = new Date().getFullYear() + 3;
  await field.click();
  await page.getByRole('button', { name: String(year) }).click();
  expect(control.touched).toBe(false); // nothing is missing yet
  // The wheel turns until the year is in its middle.
  await expect.poll(() => String(document.querySelector('ion-datetime')?.value)).toContain(String(year));
  await page.getByRole('button', { name: 'app.DONE' }).click();
  await expect.element(field).toHaveTextContent(`03/${String(year).slice(2)}`);
  // Just the year was turned, so month and day stay "03-01". The control counts as touched once
  // the dialog has closed.
  expect([control.value, control.touched]).toEqual([`${String(year)}-03-01`, true]);
});
