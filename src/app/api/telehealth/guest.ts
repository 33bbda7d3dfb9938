import type { SessionStatusEnum } from './session';

/** What a guest link leads to. */
export interface GuestLinkInfo {
  guestLobbyAppointment: GuestLobbyAppointment;
  /** Absent while there is no visit. */
  telehealthSession?: GuestSession | null;
}

export interface GuestLobbyAppointment {
  rid: number;
  providerName: string;
  facilityName: string;
  start: string;
  isTelehealthService: boolean;
}

export interface GuestSession {
  id: string;
  status: SessionStatusEnum;
  providerName: string;
}

export interface GuestJoinRequest {
  guestName: string;
}
