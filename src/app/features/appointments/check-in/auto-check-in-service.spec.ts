/*
 * Checks when a payment leads straight to the check-in and when it must not. Each row changes one
 * condition of a case that would open it: the rid, the availability, the current page or a form in
 * use. The test goes to the page first, then calls the service and compares the appointments that
 * were opened.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
import { of } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { EmbeddedBrowserService } from '../../../base/native/embedded-browser-service';
import { PatientTelehealthSessionService } from '../../telehealth/visits/patient-telehealth-session-service';
import { AppointmentActions } from '../appointment-actions';
import { AppointmentService } from '../list/appointment-service';
import { AutoCheckInService } from './auto-check-in-service';

/**
 * The rows ask for rid 6, the second one, or for 7, which is in neither.
 */
const today = [{ rid: 5 }, { rid: 6 }] as AppointmentDto[];

it.each([
  ['opens', 6, {}, 'dashboard', [today[1]]],
  ['opens for nobody who has checked in', 6, { visible: false }, 'dashboard', []],
  ['opens for nobody with limited access', 6, { allowCheckIn: false }, 'dashboard', []],
  ['opens for no appointment of another day', 7, {}, 'dashboard', []],
  ['doesn’t open over the check-in page, which goes on by itself', 6, {}, 'appointments/checkin/id', []],
  ['doesn’t open over a form that the patient has begun meanwhile', 6, { isPageInUse: true }, 'dashboard', []],
])('%s', async (_, rid, more, page, opened) => {
  const openCheckIn = vi.fn((appointment: AppointmentDto) => Promise.resolve(appointment));
  // Both conditions hold unless a row overrides one. A row with isPageInUse leaves them alone and
  // is noticed by its key in the fake browser service below.
  const availability = { visible: true, allowCheckIn: true, ...more };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      { provide: AppointmentActions, useValue: { openCheckIn } },
      { provide: EmbeddedBrowserService, useValue: { isPageInUse: 'isPageInUse' in more } },
      { provide: AppointmentService, useValue: { getCheckInAvailability: () => of(availability) } },
      { provide: PatientTelehealthSessionService, useValue: { checkinFullRoute: 'app/pages/appointments/checkin' } },
    ],
  });
  // The service reads the router's address, so the navigation must be finished before the call.
  await TestBed.inject(Router).navigateByUrl(`/app/pages/${page}`);
  await TestBed.inject(AutoCheckInService).autoCheckInIfNeeded(today, rid);
  // Flattening the calls leaves the bare arguments: one opening gives [today[1]], none gives [].
  expect(openCheckIn.mock.calls.flat()).toEqual(opened);
});
