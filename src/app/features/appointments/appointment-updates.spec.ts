/*
 * Checks how an appointment on screen is recognized in a list that was loaded again. The fixtures
 * are variations of one appointment that starts at 10:00, and each row gives the one to look for,
 * the new list, the expected answer and the number of toasts. The single test body fakes the date
 * and the list, asks twice as two pages would, and expects the same answer both times.
 */
import { TestBed } from '@angular/core/testing';
import { addDays } from 'date-fns/addDays';
import { of } from 'rxjs';
import type { AppointmentDto } from '../../api/portal/appointment';
import { Overlays } from '../../base/feedback/overlays';
import { addMinutes } from '../../base/helpers/date-helpers';
import { AppointmentUpdates } from './appointment-updates';
import { AppointmentService } from './list/appointment-service';
import { JoinTimingService } from './list/join-timing-service';

const now = new Date(2026, 2, 10, 10);
const at = (start: Date) => ({
  start: start.toISOString().slice(0, 19), // the practice's own time, here the same as UTC
  startUtc: start.toISOString(),
  endUtc: addMinutes(start, 50).toISOString(),
});
const shown = { ...at(now), rid: 5, appointmentCustomId: 'id', providerUid: 'lee' } as AppointmentDto;
const nextWeek = { ...shown, ...at(addDays(now, 7)) };
const sameTime = { ...shown, providerUid: 'kim' };
const beside = { ...shown, rid: 4 };
const canceled = { ...shown, availability: 'Free', isFreeAvailability: true };
const checkedIn = { ...shown, rid: 6, hasPatientCheckedIn: true };
const outOfSeries = { ...checkedIn, parentId: 5 };
/**
 * The same moment in other notations, with a fraction in start and without fraction and Z in
 * startUtc, so comparing the strings would miss it.
 */
const inOtherWords = { ...shown, start: `${shown.start}.000`, startUtc: shown.startUtc.replace('.000Z', '') };
/**
 * Began at 09:09 and lasted 50 minutes, so it ended at 09:59, a minute before now. It began today,
 * so its end alone keeps it from counting as canceled.
 */
const justOver = { ...shown, ...at(addMinutes(now, -51)) };
/**
 * Began 605 minutes before 10:00, at 23:55 the day before, and ends at 10:05. It is not over yet,
 * so its start before today is what keeps it.
 */
const overMidnight = { ...shown, ...at(addMinutes(now, -605)), endUtc: addMinutes(now, 5).toISOString() };

afterEach(() => vi.useRealTimers());

it.each([
  ['one of a series under its new number', shown, [nextWeek, checkedIn], checkedIn, 0],
  ['the one of two at the same time that was meant', shown, [beside, shown], shown, 0],
  ['the one of two at the same time that has left its series', shown, [beside, outOfSeries], outOfSeries, 0],
  ['the one of two at the same time that a late list has in its series', outOfSeries, [beside, shown], shown, 0],
  ['the one that took the place of a canceled one', shown, [canceled, checkedIn], checkedIn, 0],
  ['one whose start another service writes in another way', shown, [inOtherWords], inOtherWords, 0],
  ['none that was moved', shown, [nextWeek, sameTime], undefined, 1],
  ['none that was canceled', shown, [canceled], undefined, 1],
  ['one that began yesterday, which the list leaves out', overMidnight, [], overMidnight, 0],
  ['one that has just ended, where the practice has yesterday', justOver, [], justOver, 0],
])('finds %s', (_, appointment, listed, found, timesTold) => {
  vi.useFakeTimers({ toFake: ['Date'], now });
  const showDismissToast = vi.fn();
  // Hands out copies, because findAgain writes into the entry it finds and the rows share these
  // objects. The id 'new' proves that the answer gets the old id back: the expected objects still
  // have 'id'.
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
  // Both lookups go to one service, which remembers what it has reported, so two undefined answers
  // still make one toast.
  for (const time of ['the check-in', 'the page below it'])
    updates.findAgain(appointment).subscribe((answer) => answers.push([time, answer]));
  expect(answers).toEqual([
    ['the check-in', found],
    ['the page below it', found],
  ]);
  expect(showDismissToast).toHaveBeenCalledTimes(timesTold);
});
