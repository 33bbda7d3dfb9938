/*
 * Runs the search page with a mocked service and option picker, and checks what the lists offer
 * and what is sent to the search. A test opens the page with the facilities of each provider,
 * chooses from the lists by position and then clicks the search button. The picker's answers are
 * set by the test, so a choice isn't limited to the offered options.
 */
import { TestBed } from '@angular/core/testing';
import { NavController } from '@ionic/angular/nav-controller';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, of } from 'rxjs';
import type { ProviderFacilityDto } from '../../../api/portal/appointment-request';
import { OptionPicker, type OptionRequest } from '../../../shared/widgets/option-picker';
import { AppointmentService } from '../list/appointment-service';
import type { SlotSearch } from '../list/slot-search';
import { RequestAppointmentPage } from './request-appointment-page';

const hill: ProviderFacilityDto = { rid: 1, uid: 'hill', name: 'Hill Street' };
const lane: ProviderFacilityDto = { rid: 2, uid: 'lane', name: 'Harbor Lane' };

/** Opens the page for a patient of Ann, Ben and Cleo, who work at these places. */
async function open(facilities: Record<string, ProviderFacilityDto[] | null>) {
  const searches: SlotSearch[] = [];
  const pickOptions = vi.fn<(request: OptionRequest) => Promise<unknown>>();
  const appointments = {
    appointmentRequesterSubject: new BehaviorSubject(''),
    getAssignedProviders: () =>
      of(['Ann', 'Ben', 'Cleo'].map((name, at) => ({ providerUid: name, providerRid: at, providerDisplayName: name }))),
    // A provider with null, or with no entry at all, works nowhere and mustn't be offered.
    getProvidersFacilities: () => of(facilities),
    getAppointmentTypes: () => of([{ rid: 7, name: 'Therapy' }]),
    // Records the search and emits at once, so the page goes on to navigate within the same click.
    searchAvailableSlots: (search: SlotSearch) => of(searches.push(search)),
  };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService({ lang: 'en' }),
      { provide: AppointmentService, useValue: appointments },
      { provide: NavController, useValue: { navigateForward: vi.fn() } },
      { provide: OptionPicker, useValue: { pickOptions } },
    ],
  });
  TestBed.inject(TranslateService).setTranslation('en', { requestAppointment: { DATE_FORMAT: 'MM/DD/YYYY' } });
  const fixture = TestBed.createComponent(RequestAppointmentPage);
  // Ionic's router outlet would call this hook; the fixture has none, so the test does it.
  fixture.componentInstance.ionViewWillEnter();
  await fixture.whenStable();
  const page = fixture.nativeElement as HTMLElement;

  /** Opens one of the lists, counted from the top, and chooses from it. Returns the offered texts. */
  const choose = async (list: number, ...values: unknown[]) => {
    // The answer has to be ready before the click that opens the picker.
    pickOptions.mockResolvedValue({ role: 'set', values });
    page.querySelectorAll<HTMLElement>('kpt-select button')[list]?.click();
    await fixture.whenStable();
    return pickOptions.mock.lastCall?.[0].options.map(({ text }) => text);
  };
  // Returns the latest recorded search. When the form blocks the click, that is an earlier one, or
  // undefined if there was none.
  const search = () => {
    page.querySelector<HTMLElement>('kpt-bottom-nav ion-button:last-of-type')?.click();
    return searches.at(-1);
  };
  return { page, choose, search };
}

it('offers everybody who works somewhere, and each of their places once', async () => {
  const { page, choose, search } = await open({ Ann: null, Ben: [hill, lane], Cleo: [lane] });
  // Ann has no facility and is left out, so Ben is first in the list and preselected.
  expect(page.querySelector('kpt-select')?.textContent).toContain('Ben');
  expect(await choose(0, 'Ben', 'Cleo')).toEqual(['Ben', 'Cleo']);
  // Harbor Lane belongs to both Ben and Cleo but is offered once.
  expect(await choose(1, 'hill')).toEqual(['Hill Street', 'Harbor Lane']);
  expect(search()).toBeUndefined(); // no appointment type is chosen yet
  await choose(2, 7);
  expect(search()).toMatchObject({ providerUids: ['Ben', 'Cleo'], facilityUids: ['hill'], appointmentTypeId: 7 });
  // Hill Street is dropped with Ben, which leaves no facility chosen. The search then takes all
  // that are offered, here just Harbor Lane.
  await choose(0, 'Cleo'); // Cleo doesn't work at Hill Street
  expect(search()).toMatchObject({ providerUids: ['Cleo'], facilityUids: ['lane'] });
});

it('asks nothing when nobody works anywhere', async () => {
  // The three providers exist, but none has an entry, so the list is empty and the whole form is
  // disabled.
  const { page, search } = await open({});
  expect(page.querySelectorAll('form button:disabled')).toHaveLength(5);
  expect(page.textContent).toContain('requestAppointment.NO_PROVIDERS');
  expect(search()).toBeUndefined();
});
