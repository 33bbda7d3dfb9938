import type { JoinSessionResponse } from '../../../api/telehealth/join';
import type { ParticipantSummary } from '../../../api/telehealth/participant';
import type { PatientSessionInfo } from '../../../api/telehealth/session';
import { defaultRemotePreferences, TelehealthLayouts, type RemotePreferences } from './telehealth-constants';
import { TelehealthSessionStatus } from './telehealth-session-status';
import type { WhiteboardShape } from './whiteboard-shape';

/** Everything a visit shows. It is saved whole, so it holds plain data only. */
export interface TelehealthState {
  readonly activeSession: TelehealthActiveSession;
  readonly participants: { readonly data: readonly TelehealthParticipant[] };
  /** The most active speaker comes first. */
  readonly activeSpeaker: { readonly attendeeIds: readonly string[] };
  readonly availableInputDevices: InputDevices;
  readonly mySessionData: MySessionData;
  readonly spotlight: { readonly attendeeId: string; readonly isSpotlight: boolean };
  readonly selectedAudioDevice: MediaDevice | null;
  readonly selectedVideoDevice: MediaDevice | null;
  readonly selectedAudioOutputDevice: MediaDevice | null;
  readonly menu: MeetingMenu;
  readonly sharingAttribute: SharingAttribute;
  readonly videoTileStates: { readonly data: readonly VideoTileState[] };
  readonly lastChimeEvent: { readonly eventName: string; readonly eventAttributes: object } | null;
  readonly whiteboardData: { readonly data: readonly WhiteboardShape[] };
  /** No action changes it. */
  readonly connectivity: { readonly status: string | null };
  readonly chatMessages: { readonly data: readonly TelehealthChatMessage[]; readonly haveNewMessages: boolean };
  readonly remotePreferences: RemotePreferences;
  readonly waitRoom: { readonly chatEnabled: boolean; readonly providerStarted: boolean };
  /** The participants as the server lists them. */
  readonly externalParticipants: { readonly data: readonly ParticipantSummary[] };
}

/** The session's record and the data to enter its meeting, as far as they are known. */
export interface TelehealthActiveSession
  extends Partial<Omit<PatientSessionInfo, 'status'>>, Partial<Omit<JoinSessionResponse, keyof PatientSessionInfo>> {
  readonly sessionId: string;
  readonly status: TelehealthSessionStatus;
  /** Why the meeting last stopped, in the meeting library's numbers. */
  readonly chimeStatus?: number | undefined;
  readonly sessionStartTime?: string | undefined;
  readonly sessionEndTime?: string | undefined;
  /** Only set for guests, as are the next three. */
  readonly guestId?: string;
  readonly guestName?: string;
  readonly practiceRoute?: string;
  readonly linkId?: string;
}

export interface TelehealthParticipant {
  readonly attendeeId: string;
  readonly name: string | null;
  readonly externalId: string | null;
  /** "Provider", "Patient" or "Guest". */
  readonly type: string | null;
  readonly isConnected: boolean;
  readonly isLocal: boolean;
  readonly isMuted: boolean;
  readonly isReconnecting?: boolean;
  readonly isPortrait?: boolean;
  readonly isAudioValid?: boolean;
}

export type MediaDevice = Pick<MediaDeviceInfo, 'deviceId' | 'kind' | 'label'>;

export interface InputDevices {
  readonly audio: readonly MediaDevice[];
  readonly video: readonly MediaDevice[];
}

export interface MySessionData {
  readonly attendeeId: string;
  readonly externalUserId: string;
  readonly joinToken: string | null;
  readonly initPresence: boolean;
  readonly isHost: boolean;
  /** The tile with the patient's own video, once it is known. */
  readonly tileId?: number;
}

export interface MeetingMenu {
  readonly muted: boolean;
  readonly camera: boolean;
  readonly layoutMode: TelehealthLayouts;
  readonly hideSelf: boolean;
  /** Whether the phone allows the app to use the microphone. */
  readonly audioValid: boolean;
  /** Whether the phone allows the app to use the camera. */
  readonly videoValid: boolean;
  /** Sound and picture are connected. */
  readonly sessionReady: boolean;
  readonly backgroundEffect: BackgroundEffect;
}

export interface BackgroundEffect {
  readonly effectType: 'None' | 'Blur' | 'Image';
  /** Only set if `effectType` is "Image". */
  readonly background?: BackgroundImage;
}

/** The paths are complete addresses. */
export interface BackgroundImage {
  readonly name: string;
  readonly fileName: string;
  readonly thumbPath: string;
  readonly path: string;
  /** For a phone that is held upright. */
  readonly portraitPath: string;
}

export interface SharingAttribute {
  readonly isActive: boolean;
  readonly isActiveShareScreen: boolean;
  readonly width: number;
  readonly height: number;
  readonly attendeeId: string;
}

export interface VideoTileState {
  readonly tileId: number;
  readonly boundAttendeeId: string;
  readonly boundExternalUserId: string;
  readonly active: boolean;
  readonly paused: boolean;
}

export interface TelehealthChatMessage {
  readonly id: string;
  readonly content: string;
  readonly sender: TelehealthParticipant;
  /** `emptyGuid` as attendee means everyone. */
  readonly receiver: { readonly attendeeId: string; readonly name: string | null; readonly externalId?: string | null };
  /** Nobody received the message: only the phone that wrote it shows it. */
  readonly isUnsent?: boolean;
}

export const initialTelehealthState: TelehealthState = {
  activeSession: { sessionId: '', status: TelehealthSessionStatus.Init },
  participants: { data: [] },
  activeSpeaker: { attendeeIds: [] },
  availableInputDevices: { audio: [], video: [] },
  mySessionData: { attendeeId: '', externalUserId: '', joinToken: null, initPresence: false, isHost: false },
  spotlight: { attendeeId: '', isSpotlight: false },
  selectedAudioDevice: null,
  selectedVideoDevice: null,
  selectedAudioOutputDevice: null,
  menu: {
    muted: true,
    camera: false,
    layoutMode: TelehealthLayouts.Speaker,
    hideSelf: false,
    audioValid: false,
    videoValid: false,
    sessionReady: false,
    backgroundEffect: { effectType: 'None' },
  },
  sharingAttribute: { isActive: false, isActiveShareScreen: false, width: 0, height: 0, attendeeId: '' },
  videoTileStates: { data: [] },
  lastChimeEvent: null,
  whiteboardData: { data: [] },
  connectivity: { status: null },
  chatMessages: { data: [], haveNewMessages: false },
  remotePreferences: defaultRemotePreferences,
  waitRoom: { chatEnabled: false, providerStarted: false },
  externalParticipants: { data: [] },
};
