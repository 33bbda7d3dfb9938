import type { TelehealthPatient } from '../../../api/telehealth/session';
import type { TelehealthActiveSession, TelehealthParticipant } from './telehealth-state';

/** Role, id and, for guests, the name: "Guest|an id|Ann". What isn't a person has fewer parts. */
type ExternalUserId = string | null | undefined;

const partsOf = (externalUserId: ExternalUserId): string[] => {
  const parts = externalUserId?.split('|') ?? [];
  return parts.length > 2 ? parts : [];
};

export function getAttendeeRole(externalUserId: ExternalUserId): string | null {
  return partsOf(externalUserId)[0] ?? null;
}

export function getAttendeeExternalId(externalUserId: ExternalUserId): string | null {
  return partsOf(externalUserId)[1] ?? null;
}

/** A shared screen is an attendee too, named after the one who shares it. */
export function isContentAttendee(attendeeId: string): boolean {
  return attendeeId.endsWith('#content');
}

/** Whether this is a person whom the visit doesn't show yet. */
export function isNewAttendee(
  attendeeId: string,
  externalUserId: ExternalUserId,
  participants: { readonly data: readonly Pick<TelehealthParticipant, 'attendeeId'>[] },
): boolean {
  const isRecorder = externalUserId?.startsWith('aws:MediaPipeline') ?? false;
  const isKnown = participants.data.some((participant) => participant.attendeeId === attendeeId);
  return !isContentAttendee(attendeeId) && !isRecorder && !isKnown;
}

export function getParticipantDisplayName(
  externalUserId: ExternalUserId,
  session: Pick<TelehealthActiveSession, 'providerName' | 'telehealthPatients'>,
): string | null {
  const [role, id, ...name] = partsOf(externalUserId);
  if (role === 'Provider') return session.providerName ?? null;
  if (role === 'Guest') return name.join('|');
  if (role !== 'Patient') return null;
  const patient = session.telehealthPatients?.find(({ patientRid }) => String(patientRid) === id);
  return patient ? getPatientDisplayName(patient) : null;
}

export function getPatientDisplayName(patient: TelehealthPatient): string | null {
  const { preferredName, fullNamePreferred } = { ...patient, ...patient.name };
  return preferredName || (fullNamePreferred ?? null);
}
