import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateService } from '@ngx-translate/core';
import { page, userEvent } from 'vitest/browser';
import { FieldComponent } from './field-component';
import { SelectableTextEditorComponent } from './selectable-text-editor-component';

@Component({
  imports: [FieldComponent, ReactiveFormsModule, SelectableTextEditorComponent],
  template: `<kpt-field label="Pronouns"><kpt-selectable-text-editor [formControl]="control" /></kpt-field>`,
})
class HostComponent {
  readonly control = new FormControl('');
}

it('offers its answers until the person asks to type', async () => {
  TestBed.configureTestingModule({
    providers: [provideIonicAngular({ mode: 'ios', animated: false, useSetInputAPI: true }), provideTranslateService()],
  });
  const fixture = TestBed.createComponent(HostComponent);
  await fixture.whenStable();
  const { control } = fixture.componentInstance;
  const field = page.getByRole('textbox', { name: 'Pronouns' });
  const answer = page.getByRole('button', { name: /^None/ });

  await field.click();
  await answer.click();
  await expect.element(answer).not.toBeInTheDocument();
  expect(control.value).toBe('None');

  await field.click();
  await page.getByText('app.ENTER_TEXT').click();
  await expect.element(answer).not.toBeInTheDocument();
  await vi.waitFor(() => {
    expect(document.activeElement).toBe(field.element());
  });
  await userEvent.keyboard(' of these');
  await field.click();
  await expect.element(answer).not.toBeInTheDocument();
  expect(control.value).toBe('None of these');

  control.disable();
  await expect.element(field).toBeDisabled();
  await expect.element(page.getByRole('button', { name: 'app.SELECT_ONE' })).toBeDisabled();
});
