/*
 * Holds the data shapes of telehealth sessions: list rows and details as they are read, and the
 * body that creates a session for an appointment. The two constant objects double as string enums,
 * with their types derived from the objects themselves.
 */
import type { AppointmentRecord } from '../portal/appointment';

/** Where a visit stands on the server. */
export const SessionStatusEnum = {
  Created: 'Created',
  Connected: 'Connected',
  Started: 'Started',
  Ended: 'Ended',
} as const;
/**
 * Resolves to the union of the four status strings, so a new status needs adding only in the
 * object.
 */
export type SessionStatusEnum = (typeof SessionStatusEnum)[keyof typeof SessionStatusEnum];

export interface SessionListPage {
  /** Null instead of an empty list. */
  items: SessionSummary[] | null;
}

export interface SessionSummary {
  id: string;
  appointmentRid: number;
  providerName: string;
}

export interface PatientSessionInfo {
  id: string;
  status: SessionStatusEnum;
  roomName: string;
  providerName: string;
  appointmentUid: string;
  appointmentCheckInInfo?: AppointmentRecord;
  /**
   * Unlike `appointmentCheckInInfo`, which may be left out, this field is present but can be null.
   */
  telehealthPatients: TelehealthPatient[] | null;
  startTime: string;
}

/** Some answers hold the names in `name`, others directly. */
export interface TelehealthPatient extends PatientNames {
  patientRid: number;
  name?: PatientNames;
}

/**
 * Both names may be missing or null, so readers need a fallback.
 */
export interface PatientNames {
  preferredName?: string | null;
  fullNamePreferred?: string | null;
}

export const SchedulerAppointmentType = {
  OneTime: 'OneTime',
  Recurring: 'Recurring',
  Exception: 'Exception',
} as const;
export type SchedulerAppointmentType = (typeof SchedulerAppointmentType)[keyof typeof SchedulerAppointmentType];

export interface CreateTelehealthSessionBody {
  /**
   * The rid here and the one in `appointmentIdentifier` are separate fields, and both must be
   * filled.
   */
  createSessionRequest: { appointmentRid: number; isGroup: boolean; closeOpenSessions: boolean };
  appointmentIdentifier: AppointmentIdentifier;
}

/** Which appointment, and for a recurring one which of its occurrences. */
export interface AppointmentIdentifier {
  rid: number;
  schedulerAppointmentType: SchedulerAppointmentType;
  /**
   * The explicit `undefined` lets callers assign it outright, even under
   * `exactOptionalPropertyTypes`.
   */
  parentId?: number | undefined;
  exceptionDate?: string | undefined;
  version?: number | undefined;
  parentVersion?: number | undefined;
}
