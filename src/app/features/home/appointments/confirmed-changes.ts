import type { AppointmentDto } from '../../../api/portal/appointment';
import { minutesToMs } from '../../../base/helpers/date-helpers';
import { appointmentName } from './appointment-name';

const holdMs = minutesToMs(1);

/** What has become of an appointment. */
type Change = Pick<AppointmentDto, 'rid' | 'hasPatientCheckedIn'>;

/**
 * What the practice has just confirmed about appointments. The scheduler cache hears of it later, and its list would take it
 * back. One that was canceled or moved since is another appointment, and shows so at once.
 */
export class ConfirmedChanges {
  /** By the appointment's name and each `rid` that it has had. */
  private readonly changes = new Map<string, Change & { heldUntil: number }>();

  add(appointment: AppointmentDto, change: Change): void {
    const latest = Object.assign(this.changeOf(appointment) ?? {}, change, { heldUntil: Date.now() + holdMs });
    for (const { rid } of [appointment, change]) this.changes.set(keyOf({ ...appointment, rid }), latest);
  }

  clear(): void {
    this.changes.clear();
  }

  /** Whether the list still has an appointment under its former `rid`, which the practice no longer takes. */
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

  private changeOf(appointment: AppointmentDto) {
    const change = this.changes.get(keyOf(appointment));
    return change && Date.now() < change.heldUntil ? change : undefined;
  }
}

function keyOf(appointment: AppointmentDto): string {
  return `${appointmentName(appointment)},${String(appointment.rid)}`;
}
