/*
 * Runs the company selector in a real browser, from the click on its button to the value it emits.
 * A host component collects the emitted values in `taken`, and a small fake API delivers the
 * companies or fails, depending on `isOffline`. No translations are provided, so the tests look
 * for buttons by their translation keys.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideTranslateService } from '@ngx-translate/core';
import { defer, of, throwError } from 'rxjs';
import { page, userEvent } from 'vitest/browser';
import type { InsuranceCompany } from '../../../api/portal/insurance';
import { PortalInsuranceCompaniesApi } from '../../../api/portal/portal-insurance-companies-api';
import { AppLogger } from '../../../core/logging/app-logger';
import { fillStorage } from '../../../core/storage/fill-storage.testing';
import { InsuranceSelectorDirective } from './insurance-selector-directive';

@Component({
  imports: [InsuranceSelectorDirective],
  template: `<button [kptInsuranceSelector]="name()" (insuranceSelected)="take($event)">Company</button>`,
})
class HostComponent {
  readonly name = signal('');
  readonly taken: unknown[] = [];

  /**
   * Companies are recorded with a prefix, which tells a company that was found from a text that
   * was merely typed. The name set here makes the next opening offer "no company".
   */
  take(item: InsuranceCompany | string): void {
    this.taken.push(typeof item === 'string' ? item : `company ${String(item.name)}`);
    this.name.set('something');
  }
}

const company = (name: string, address: string | null, more: Partial<InsuranceCompany> = {}): InsuranceCompany => ({
  uid: name,
  name,
  address,
  inactive: false,
  isDisplayInPortal: true,
  ...more,
});
/**
 * All but the first have "Harbor" in their address, so a search for it would also show the
 * inactive and the undisplayed company if they weren't filtered out.
 */
const items = [
  company('Harbor Mutual', null),
  company('Old Oak', '1 Harbor Lane', { inactive: true }),
  company('Staff Benefits', '2 Harbor Lane', { isDisplayInPortal: false }),
  company('Pacific Trust', '3 Harbor Lane'),
];
let isOffline = false;
const api = {
  // `defer` looks at `isOffline` on each subscription, so a new attempt can succeed after a failed
  // one.
  v1PatientsPatientUidInsuranceCompaniesGet: () =>
    defer(() => (isOffline ? throwError(() => new Error('offline')) : of({ items }))),
  v1PatientsPatientUidInsuranceCompaniesIdGet: (id: string) => of(items.find(({ uid }) => uid === id)),
};

async function setUp() {
  isOffline = false;
  fillStorage({ sub: 'p' });
  TestBed.configureTestingModule({
    providers: [
      provideIonicAngular({ mode: 'ios', animated: false, useSetInputAPI: true }),
      provideTranslateService(),
      { provide: PortalInsuranceCompaniesApi, useValue: api },
      { provide: AppLogger, useValue: { error: vi.fn() } },
    ],
  });
  const fixture = TestBed.createComponent(HostComponent);
  await fixture.whenStable();
  const open = async () => {
    await page.getByRole('button', { name: 'Company' }).click();
    const search = page.getByRole('searchbox');
    // Typing before the search field has the focus could get lost while the dialog is still
    // opening.
    await expect.element(search).toHaveFocus();
    return search;
  };
  return { taken: fixture.componentInstance.taken, open };
}
const row = (name: string | RegExp) => page.getByRole('button', { name });
const isClosed = () => expect.element(page.getByRole('searchbox')).not.toBeInTheDocument();

it('finds a company by name or address, takes what is typed, and takes it away', async () => {
  const { taken, open } = await setUp();
  await (await open()).fill('harbor');
  await expect.element(row(/Harbor Mutual/)).toBeVisible();
  // `elements()` doesn't wait. The check means something only because the line before has waited
  // for the filtered list.
  expect(row(/Old Oak|Staff/).elements()).toEqual([]);
  await row(/Pacific Trust/).click();
  await isClosed();

  await (await open()).fill(' Lakeside Fund ');
  await row('app.USE_TEXT').click();
  await isClosed();
  // An inactive company isn't matched by its name either, so the text comes out as typed.
  await (await open()).fill('OLD oak');
  await userEvent.keyboard('{Enter}');
  await isClosed();
  // This company is missing from the list, but typing its full name still finds it, whatever the
  // case.
  await (await open()).fill('staff benefits');
  await userEvent.keyboard('{Enter}');
  await isClosed();
  await open();
  await row('insurance.NO_COMPANY').click();
  await isClosed();
  await open();
  await row('app.BACK').click();
  await isClosed();
  // Six openings, five values: going back emits nothing.
  expect(taken).toEqual(['company Pacific Trust', 'Lakeside Fund', 'OLD oak', 'company Staff Benefits', '']);
});

it('takes what is typed, too, when the companies can’t be loaded', async () => {
  const { taken, open } = await setUp();
  // Must come after `setUp`, which resets it, and before the dialog opens.
  isOffline = true;
  const search = await open();
  await expect.element(page.getByText('app.LIST_FAILED')).toBeVisible();
  await search.fill('Harbor Mutual');
  await row('app.USE_TEXT').click();
  await isClosed();
  // The name belongs to a company, but without the list it can only be passed on as text.
  expect(taken).toEqual(['Harbor Mutual']);

  await open();
  // The dialog stays open here: trying again loads the list into it, and the choice is a company
  // once more.
  isOffline = false;
  await row('app.TRY_AGAIN').click();
  await row(/Pacific Trust/).click();
  await isClosed();
  expect(taken).toEqual(['Harbor Mutual', 'company Pacific Trust']);
});
