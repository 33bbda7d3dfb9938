import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateService } from '@ngx-translate/core';
import { page } from 'vitest/browser';
import { ListOption } from '../../base/helpers/list-option';
import { FieldComponent } from './field-component';
import { SelectComponent } from './select-component';

@Component({
  imports: [FieldComponent, SelectComponent],
  template: `
    <kpt-field label="To"><kpt-select selectMultiple filter [control]="control" [dataSource]="people" /></kpt-field>
  `,
})
class HostComponent {
  readonly control = new FormControl<number[]>([1]);
  readonly people = [new ListOption(1, 'Elena Ruiz'), new ListOption(2, 'Minh Đặng'), new ListOption(3, 'Jo', true)];
}

it('finds and takes several entries, or leaves all as it was', async () => {
  TestBed.configureTestingModule({
    providers: [provideIonicAngular({ mode: 'ios', animated: false, useSetInputAPI: true }), provideTranslateService()],
  });
  const fixture = TestBed.createComponent(HostComponent);
  await fixture.whenStable();
  const { control } = fixture.componentInstance;
  const field = page.getByRole('button', { name: /^To/ });

  await expect.element(field).toHaveTextContent('Elena Ruiz');
  await field.click();
  await expect.element(page.getByRole('checkbox', { name: 'Jo' })).toHaveAttribute('aria-disabled', 'true');
  expect(control.touched).toBe(false); // nothing is missing yet
  await page.getByRole('searchbox').fill('dang');
  await page.getByRole('checkbox').click();
  await page.getByRole('button', { name: 'app.DONE' }).click();
  await expect.element(field).toHaveTextContent('Elena Ruiz, Minh Đặng');
  expect([control.value, control.touched]).toEqual([[1, 2], true]);

  await field.click();
  await page.getByRole('checkbox', { name: 'Elena Ruiz' }).click();
  await page.getByRole('button', { name: 'app.CLOSE' }).click();
  await expect.element(page.getByRole('searchbox')).not.toBeInTheDocument();
  expect(control.value).toEqual([1, 2]);

  control.setValue([2], { emitEvent: false });
  await expect.element(field).toHaveTextContent('Minh Đặng');
});
