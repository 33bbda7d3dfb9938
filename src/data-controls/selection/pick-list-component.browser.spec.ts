/*
 * Drives the pick list with real clicks in a browser, with a stub in place of the config service.
 * One test covers lists that arrive late; the other two run the same clicks with the Shift feature
 * on and off and compare the keys that come out.
 */
import { TestBed } from '@angular/core/testing';
import { page } from 'vitest/browser';
import { ConfigService } from '../../app/core/config/config-service';
import { PickListComponent } from './pick-list-component';

/**
 * Selects A, then E, then C with Shift, presses "Choose" and returns the keys from the last
 * `dataFieldChanged`.
 */
async function chosenAfterShift(showShiftSelectionInListPicker: boolean): Promise<unknown[]> {
  const config = { featureFlags: { showShiftSelectionInListPicker } };
  // Must come before the component is created, which fixes the providers.
  TestBed.configureTestingModule({ providers: [{ provide: ConfigService, useValue: config }] });
  const fixture = TestBed.createComponent(PickListComponent);
  const source = ['A', 'B', 'C', 'D', 'E'].map((name) => ({ key: name, displayName: name }));
  fixture.componentRef.setInput('source', source);
  await fixture.whenStable();
  let chosen: unknown[] = [];
  fixture.componentInstance.dataFieldChanged.subscribe((keys) => (chosen = keys));
  const option = (name: string) => page.getByRole('option', { name });
  await option('A').click();
  await option('E').click();
  await option('C').click({ modifiers: ['Shift'] });
  // The DOM's own click runs its handlers before returning, so the result can be read on the next
  // line. `exact` keeps "Choose all" from matching.
  (page.getByRole('button', { name: 'Choose', exact: true }).element() as HTMLElement).click();
  return chosen;
}

describe('PickListComponent', () => {
  it('is empty while its lists are still to come, and then takes what is chosen', async () => {
    TestBed.configureTestingModule({ providers: [{ provide: ConfigService, useValue: { featureFlags: {} } }] });
    const fixture = TestBed.createComponent(PickListComponent);
    // Undefined stands for lists that the host hasn't loaded yet.
    for (const name of ['source', 'target']) fixture.componentRef.setInput(name, undefined);
    await fixture.whenStable();
    fixture.componentRef.setInput('source', [{ key: 1, displayName: 'Maya' }]);
    await page.getByRole('button', { name: 'Choose all' }).click();
    await expect.element(page.getByRole('listbox', { name: 'Chosen' })).toHaveTextContent('Maya');
    // The host never supplied a target, so the one item was put there by the component itself.
    expect(fixture.componentInstance.target()).toHaveLength(1);
  });

  it('selects with Shift just what lies between two items, where that is switched on', async () => {
    // The range runs from E, the last item clicked, back to C, and A is dropped.
    expect(await chosenAfterShift(true)).toEqual(['C', 'D', 'E']);
  });

  it('adds them to what is selected, where it is off', async () => {
    // The same range is added here, so A stays selected.
    expect(await chosenAfterShift(false)).toEqual(['A', 'C', 'D', 'E']);
  });
});
