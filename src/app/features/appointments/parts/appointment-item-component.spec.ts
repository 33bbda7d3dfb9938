/*
 * Checks when a card asks for the amount due: not while its buttons are hidden, once when they
 * appear, and again when `isCheckInAvailable` changes although the appointment is the same object.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { PatientTelehealthSessionService } from '../../telehealth/visits/patient-telehealth-session-service';
import { AppointmentActions } from '../appointment-actions';
import { JoinAvailabilityService } from '../join-availability-service';
import { AppointmentService } from '../list/appointment-service';
import { AppointmentItemComponent } from './appointment-item-component';

it('asks once what is due, and again when it may have changed', () => {
  const getPatientResponsibility = vi.fn(() => of({ patientResponsbility: 40 }));
  const getCheckInAvailability = () => of({ visible: true });
  TestBed.configureTestingModule({
    providers: [
      { provide: AppointmentActions, useValue: {} },
      { provide: AppointmentService, useValue: { getCheckInAvailability, getPatientResponsibility } },
      { provide: JoinAvailabilityService, useValue: { getJoinAvailability: () => of(null) } },
      { provide: PatientTelehealthSessionService, useValue: {} },
    ],
  });
  // With an empty template only the class and its effects run, so the row's pipes and icons need
  // no providers.
  TestBed.overrideComponent(AppointmentItemComponent, { set: { template: '' } });
  const card = TestBed.createComponent(AppointmentItemComponent);
  // The 25 differs from the 40 of the service, so an overwritten amount shows.
  const item = { countdown: 0, patientResponsibility: 25 } as AppointmentDto;
  card.componentRef.setInput('item', item);
  card.detectChanges();
  expect(item.patientResponsibility).toBe(25); // the card leaves the amount that the page around it has set

  card.componentRef.setInput('showButtons', true);
  card.detectChanges();
  // The new amount is written to the very object that was passed in, which is why `item` can be
  // read here.
  expect([item.patientResponsibility, getPatientResponsibility.mock.calls.length]).toEqual([40, 1]);
  card.componentRef.setInput('isCheckInAvailable', true);
  card.detectChanges();
  expect(getPatientResponsibility).toHaveBeenCalledTimes(2);
});
