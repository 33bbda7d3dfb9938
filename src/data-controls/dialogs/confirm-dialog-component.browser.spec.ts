/*
 * Runs the confirm dialog inside a small host in a real browser, and checks which words it shows,
 * what it answers and that it closes.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { page } from 'vitest/browser';
import { ConfirmDialogComponent } from './confirm-dialog-component';

@Component({
  imports: [ConfirmDialogComponent],
  template: `
    <ng-template #words><p>Words of the host</p></ng-template>
    <kpt-confirm-dialog
      title="Sure?"
      textHTML="Not shown"
      yesBtnText="Delete"
      [content]="words"
      [(visible)]="isAsking"
      (confirmed)="answers.push($event)"
    />
  `,
})
class HostComponent {
  readonly isAsking = signal(true);
  /**
   * Keeps the answers in order, so that a repeated one shows up.
   */
  readonly answers: boolean[] = [];
}

it('shows the host’s own words, and says no once more when it has closed', async () => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ mode: 'ios' })] });
  const { componentInstance: host } = TestBed.createComponent(HostComponent);
  const dialog = page.getByRole('dialog', { name: 'Sure?' });
  await expect.element(dialog.getByText('Words of the host')).toBeVisible();
  // The host sets `textHTML` as well, to prove that a `content` template takes its place.
  await expect.element(dialog.getByText('Not shown')).not.toBeInTheDocument();
  await dialog.getByRole('button', { name: 'Delete' }).click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(host.isAsking()).toBe(false);
  // Pressing Delete gives `true` at once. The `false` comes with the dialog's `hidden` event,
  // which may be later than the checks above, hence the polling.
  await expect.poll(() => host.answers).toEqual([true, false]);
});
