import type { AppointmentRecord } from '../../../api/portal/appointment';
import { type AppointmentIdentifier, SchedulerAppointmentType } from '../../../api/telehealth/session';

/** Identifies one occurrence: a recurring appointment by its day, a moved one also by the series it came from. */
export function buildAppointmentIdentifier({
  rid,
  version,
  parentId,
  parentVersion,
  exceptionDate,
}: AppointmentRecord): AppointmentIdentifier {
  const always = { rid, version: version ?? undefined };
  if (!exceptionDate) return { ...always, schedulerAppointmentType: SchedulerAppointmentType.OneTime };
  if (!parentId) return { ...always, exceptionDate, schedulerAppointmentType: SchedulerAppointmentType.Recurring };
  return {
    ...always,
    exceptionDate,
    parentId,
    parentVersion: parentVersion ?? undefined,
    schedulerAppointmentType: SchedulerAppointmentType.Exception,
  };
}
