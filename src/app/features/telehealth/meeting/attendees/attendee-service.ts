import { inject, Injectable } from '@angular/core';
import {
  getAttendeeExternalId,
  getAttendeeRole,
  getParticipantDisplayName,
  isNewAttendee,
} from '../../visits/attendee-identity';
import { DataMessageTopic } from '../../visits/data-message-topic';
import { TelehealthActions } from '../../visits/telehealth-actions';
import type { TelehealthActiveSession, TelehealthParticipant } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { AudioVideoController } from '../devices/audio-video-controller';

type SessionNames = Pick<TelehealthActiveSession, 'providerName' | 'telehealthPatients'>;

@Injectable({ providedIn: 'root' })
export class AttendeeService {
  private readonly store = inject(TelehealthStore);
  private readonly audioVideoController = inject(AudioVideoController);
  private readonly menu = this.store.selectSignal(TelehealthSelectors.menu);
  private readonly participants = this.store.selectSignal(TelehealthSelectors.participants);

  private readonly left = new Set<string>();
  /** The visit as the patient has joined it. */
  private session: SessionNames = {};

  /** Whether somebody has left. Their picture may still arrive after that. */
  hasLeft(attendeeId: string): boolean {
    return this.left.has(attendeeId);
  }

  removeAttendee(attendeeId: string): void {
    this.left.add(attendeeId);
    this.store.dispatch(TelehealthActions.REMOVE_PATICIPANT({ attendeeId }));
  }

  addAttendee(attendeeId: string, externalUserId: string, session: SessionNames, isLocal = false): void {
    if (isLocal) this.session = session;
    if (!isNewAttendee(attendeeId, externalUserId, this.participants())) return;
    this.left.delete(attendeeId);
    const participant: TelehealthParticipant = {
      attendeeId,
      name: getParticipantDisplayName(externalUserId, session),
      externalId: getAttendeeExternalId(externalUserId),
      type: getAttendeeRole(externalUserId),
      isConnected: true,
      isLocal,
      isMuted: isLocal && this.menu().muted,
    };
    this.store.dispatch(TelehealthActions.NEW_PARTICIPANT({ participant }));
    if (isLocal) return;
    this.sendDeviceInfo();
    this.followMuteState(attendeeId);
  }

  /** The name of somebody who is or was in the visit. */
  nameOf(externalUserId: string): string | null {
    return getParticipantDisplayName(externalUserId, this.session);
  }

  /** Does nothing for people who have left. */
  patchParticipant(attendeeId: string, patch: Partial<Omit<TelehealthParticipant, 'attendeeId'>>): void {
    this.store.dispatch(TelehealthActions.UPDATE_PARTICIPANT({ participant: { ...patch, attendeeId } }));
  }

  /** Tells newcomers whether this phone is held upright. */
  private sendDeviceInfo(): void {
    const me = this.participants().data.find(({ isLocal }) => isLocal);
    if (me?.isPortrait === undefined) return;
    const { attendeeId, isPortrait } = me;
    this.audioVideoController.sendDataMessage(DataMessageTopic.deviceInfo, { attendeeId, isPortrait });
  }

  private followMuteState(attendeeId: string): void {
    this.audioVideoController.audioVideo?.realtimeSubscribeToVolumeIndicator(attendeeId, (_id, _volume, isMuted) => {
      if (isMuted !== null) this.patchParticipant(attendeeId, { isMuted });
    });
  }
}
