/*
 * Asks `findAgain` twice about one appointment, as the check-in and the page below it would, and
 * compares both answers and the number of toasts. The list comes from a stub that answers
 * synchronously, so nothing has to be awaited.
 */
import { TestBed } from '@angular/core/testing';
import { addDays } from 'date-fns/addDays';
import { of } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import { Overlays } from '../../../base/feedback/overlays';
import { AppointmentService } from './appointment-service';
import { AppointmentUpdates } from './appointment-updates';
import { JoinTimingService } from './join-timing-service';

const shown = {
  rid: 5,
  appointmentCustomId: 'id',
  start: 'monday',
  startUtc: new Date().toISOString(),
  providerUid: 'lee',
} as AppointmentDto;
const nextWeek = { ...shown, start: 'next monday' };
/**
 * Same time with another provider, which makes another name.
 */
const sameTime = { ...shown, providerUid: 'kim' };
const canceled = { ...shown, isFreeAvailability: true };
/**
 * Only the `rid` and the check-in differ, and neither is part of the name.
 */
const checkedIn = { ...shown, rid: 6, hasPatientCheckedIn: true };
const yesterday = { ...shown, startUtc: addDays(new Date(), -1).toISOString() };

// Columns: what is asked for, what the list holds, the expected answer, and how many toasts both
// askings cause together.
it.each([
  ['one of a series under its new number', shown, [nextWeek, checkedIn], checkedIn, 0],
  ['the one that took the place of a canceled one', shown, [canceled, checkedIn], checkedIn, 0],
  ['none that was moved', shown, [nextWeek, sameTime], undefined, 1],
  ['none that was canceled', shown, [canceled], undefined, 1],
  ['one that began yesterday, which the list leaves out', yesterday, [], yesterday, 0],
])('finds %s', (_, appointment, listed, found, timesTold) => {
  const showDismissToast = vi.fn();
  // Fresh copies, as `findAgain` writes into what it finds. Their id 'new' has to give way to the
  // 'id' of the appointment asked about.
  const getAppointments = () => of(listed.map((one) => ({ ...one, appointmentCustomId: 'new' })));
  TestBed.configureTestingModule({
    providers: [
      { provide: AppointmentService, useValue: { getAppointments } },
      { provide: JoinTimingService, useValue: {} },
      { provide: Overlays, useValue: { showDismissToast } },
    ],
  });
  const updates = TestBed.inject(AppointmentUpdates);
  const answers: unknown[] = [];
  for (const time of ['the check-in', 'the page below it'])
    updates.findAgain(appointment).subscribe((answer) => answers.push([time, answer]));
  expect(answers).toEqual([
    ['the check-in', found],
    ['the page below it', found],
  ]);
  // Two askings about a lost appointment make one toast.
  expect(showDismissToast).toHaveBeenCalledTimes(timesTold);
});
