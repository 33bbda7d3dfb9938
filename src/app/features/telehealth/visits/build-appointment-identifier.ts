import type { AppointmentRecord } from '../../../api/portal/appointment';
import { type AppointmentIdentifier, SchedulerAppointmentType } from '../../../api/telehealth/session';

/** Names one occurrence: a recurring appointment by its day, one that was moved also by the series it came from. */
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
