import type { AppointmentDto, AppointmentRecord } from '../../api/portal/appointment';
import { minutesToMs } from '../../base/helpers/date-helpers';
import { appointmentName } from './appointment-name';

const holdMs = minutesToMs(1);

type Change = Pick<AppointmentDto, 'rid' | 'hasPatientCheckedIn'> & {
  /** What the patient owed for the appointment before a payment and after it, in US dollars. */
  readonly due?: { readonly before: number; readonly after: number };
};

/**
 * Payments and check-ins that the practice has just confirmed: its next answers may still lack them. An appointment that
 * was canceled or moved since has another `appointmentName`, and is shown as listed.
 */
export class ConfirmedChanges {
  /** By `keyOf`: a change stands here under the appointment's old `rid` and under its new one. */
  private readonly changes = new Map<string, Change & { heldUntil: number }>();

  add(appointment: AppointmentDto, change: Change): void {
    const latest = Object.assign(this.changeOf(appointment) ?? {}, change, { heldUntil: Date.now() + holdMs });
    for (const { rid } of [appointment, change]) this.changes.set(keyOf({ ...appointment, rid }), latest);
  }

  clear(): void {
    this.changes.clear();
  }

  /** Whether the list still shows an appointment with a former `rid`. The practice refuses requests with that `rid`. */
  areMissingIn(list: readonly AppointmentDto[]): boolean {
    return list.some((appointment) => {
      const change = this.changeOf(appointment);
      return change && change.rid !== appointment.rid;
    });
  }

  applyTo(appointment: AppointmentDto): AppointmentDto {
    return this.changeOf(appointment)?.hasPatientCheckedIn
      ? { ...appointment, hasPatientCheckedIn: true }
      : appointment;
  }

  /** What is due, if the practice answers `amount`: that may be what was due before a payment. */
  dueFor(appointment: AppointmentRecord, amount: number | null): number | null {
    const due = this.changeOf(appointment)?.due;
    return due?.before === amount ? due.after : amount;
  }

  private changeOf(appointment: AppointmentRecord) {
    const change = this.changes.get(keyOf(appointment));
    return change && Date.now() < change.heldUntil ? change : undefined;
  }
}

function keyOf(appointment: AppointmentRecord): string {
  return `${appointmentName(appointment)},${String(appointment.rid)}`;
}
