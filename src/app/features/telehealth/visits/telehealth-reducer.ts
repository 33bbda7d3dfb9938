/*
 * Computes the next state of a visit from the current one and an action, copying what changes and
 * leaving the old objects untouched. Preparing, connecting and starting merge the action's fields
 * into `activeSession` and set the status that goes with the step. Actions that end the visit
 * build on the initial state instead, so just the final status and a possible status code outlast
 * it. Resuming ignores the current state too: the saved one arrives as the action's own fields.
 */
import { type Action, createReducer, on } from '@ngrx/store';
import { TelehealthActions as TH } from './telehealth-actions';
import { TelehealthSessionStatus } from './telehealth-session-status';
import { initialTelehealthState, type TelehealthActiveSession, type TelehealthState } from './telehealth-state';

/** The visit's status after each action that ends it. */
const endStatuses = {
  [TH.LEAVE_MEETING.type]: TelehealthSessionStatus.Ended,
  [TH.FORCED_LEAVE_MEETING.type]: TelehealthSessionStatus.ForcedEnded,
  [TH.KICKED_BY_HOST.type]: TelehealthSessionStatus.Kicked,
  [TH.MEETING_TIME_OUT.type]: TelehealthSessionStatus.Timeout,
};

/**
 * Takes off the action's `type`, which would otherwise end up in the state and be saved with it.
 * START_MEETING with a `startTime` gives `{ startTime }`; RESUME_MEETING gives the whole saved
 * state. The copy is shallow, so nested objects are still those of the action and must not be
 * changed in place.
 */
function fieldsOf<A extends Action>({ type, ...fields }: A): Omit<A, 'type'> {
  return fields;
}

/**
 * Fields left out keep their values: `sessionId` from PREPARE_MEETING is still there after
 * START_MEETING has added `startTime`. A field that is present but undefined does overwrite the
 * old value. Callers that pass on an action's fields put `status` after them, so a status within
 * the action can't replace the one chosen here.
 */
function withSession(state: TelehealthState, fields: Partial<TelehealthActiveSession>): TelehealthState {
  return { ...state, activeSession: { ...state.activeSession, ...fields } };
}

/**
 * Makes a new menu and a new state but keeps the other parts as the same objects, so memoized
 * selectors on those parts don't recompute. Note that `muted` is the opposite of what
 * ENABLE_MICROPHONE carries: `enabled: true` stores `muted: false`, whereas `camera` takes the
 * value as it is.
 */
function withMenu(state: TelehealthState, fields: Partial<TelehealthState['menu']>): TelehealthState {
  return { ...state, menu: { ...state.menu, ...fields } };
}

/**
 * Changes just the fields it is given. After START_SHARING with 800 by 600, STOP_SHARING clears
 * `isActive` and `attendeeId` but leaves 800 and 600 in place, so the size means something only
 * while `isActive` is true.
 */
function withSharing(state: TelehealthState, fields: Partial<TelehealthState['sharingAttribute']>): TelehealthState {
  return { ...state, sharingAttribute: { ...state.sharingAttribute, ...fields } };
}

/**
 * Participants are unique by `attendeeId`: adding a known one drops the old entry and appends the
 * new one, while updating keeps the position and ignores strangers. Video tiles are replaced by
 * attendee but removed by `tileId`. If tile 3 has taken the place of tile 1 for the same attendee,
 * a late removal of tile 1 therefore leaves tile 3 alone. When a visit ends, `endStatuses` is
 * looked up by the action's type, so an action added to that handler needs an entry there too.
 * Without a `chimeStatusCode` the spread gets `false` and adds no field.
 */
export const telehealthReducer = createReducer(
  initialTelehealthState,

  // ---------- the visit ----------
  on(TH.INIT_MEETING, () => initialTelehealthState),
  on(TH.RESUME_MEETING, (_, saved) => ({
    ...withSession(fieldsOf(saved), { status: TelehealthSessionStatus.Resuming }),
    // Nobody is seen or heard again without knowing it.
    menu: { ...saved.menu, muted: true, camera: false },
    // The provider may have changed these since.
    sharingAttribute: initialTelehealthState.sharingAttribute,
    spotlight: initialTelehealthState.spotlight,
    remotePreferences: initialTelehealthState.remotePreferences,
  })),
  on(TH.PREPARE_MEETING, (state, session) =>
    withSession(state, { ...fieldsOf(session), status: TelehealthSessionStatus.Standby }),
  ),
  on(TH.WAITING, (state) => withSession(state, { status: TelehealthSessionStatus.WaitingForApproval })),
  on(TH.ADMITTED_OR_DENIED, (state, { admitted }) =>
    withSession(state, { status: admitted ? TelehealthSessionStatus.Admitted : TelehealthSessionStatus.Denied }),
  ),
  on(TH.CONNECTING, (state, session) =>
    withSession(state, { ...fieldsOf(session), status: TelehealthSessionStatus.Connecting }),
  ),
  on(TH.START_MEETING, (state, answer) =>
    withSession(state, { ...fieldsOf(answer), status: TelehealthSessionStatus.Started }),
  ),
  on(TH.LEAVE_MEETING, TH.FORCED_LEAVE_MEETING, TH.KICKED_BY_HOST, TH.MEETING_TIME_OUT, (_, action) => ({
    ...initialTelehealthState,
    activeSession: {
      sessionId: '',
      status: endStatuses[action.type],
      ...('chimeStatusCode' in action && { chimeStatus: action.chimeStatusCode }),
    },
  })),
  on(TH.CHIME_STATUS_RECEIVED, (state, { status }) => withSession(state, { chimeStatus: status })),
  on(TH.UPDATE_GUEST_NAME, (state, { guestName }) => withSession(state, { guestName })),
  on(TH.EVENT_ATTRIBUTES_RECEIVED, (state, { name, attributes }) => ({
    ...state,
    lastChimeEvent: { eventName: name, eventAttributes: attributes },
  })),

  // ---------- the waiting room ----------
  on(TH.ENABLE_WAIT_ROOM_CHAT, (state, { chatEnabled }) => ({
    ...state,
    waitRoom: { ...state.waitRoom, chatEnabled },
  })),
  on(TH.PROVIDER_STARTED_SESSION, (state, { providerStarted }) => ({
    ...state,
    waitRoom: { ...state.waitRoom, providerStarted },
  })),
  on(TH.UPDATE_EXTERNAL_PARTICIPANTS, (state, { participants }) => ({
    ...state,
    externalParticipants: { data: participants },
  })),

  // ---------- the people in the visit ----------
  on(TH.NEW_PARTICIPANT, ({ participants: { data }, ...state }, { participant }) => ({
    ...state,
    participants: { data: [...data.filter(({ attendeeId }) => attendeeId !== participant.attendeeId), participant] },
  })),
  on(TH.UPDATE_PARTICIPANT, ({ participants: { data }, ...state }, { participant }) => ({
    ...state,
    participants: {
      data: data.map((one) => (one.attendeeId === participant.attendeeId ? { ...one, ...participant } : one)),
    },
  })),
  on(TH.REMOVE_PATICIPANT, ({ participants: { data }, ...state }, { attendeeId }) => ({
    ...state,
    participants: { data: data.filter((one) => one.attendeeId !== attendeeId) },
  })),
  on(TH.MY_SESSION_MODIFIED, (state, mine) => ({
    ...state,
    mySessionData: { ...state.mySessionData, ...fieldsOf(mine) },
  })),
  on(TH.ACTIVE_SPEAKERS_CHANGED, (state, { attendeeIds }) => ({ ...state, activeSpeaker: { attendeeIds } })),
  on(TH.SPOTLIGHT_MODIFIED, (state, spotlight) => ({
    ...state,
    spotlight: { ...state.spotlight, ...fieldsOf(spotlight) },
  })),
  on(TH.UPDATE_REMOTE_PREFERENCES, (state, { preferences }) => ({
    ...state,
    remotePreferences: { ...state.remotePreferences, ...preferences },
  })),

  // ---------- devices and the patient's own controls ----------
  on(TH.CONNECT_MEDIA_DEVICES, (state, { audio, video }) => ({ ...state, availableInputDevices: { audio, video } })),
  on(TH.SELECT_AUDIO_DEVICE, (state, { device }) => ({ ...state, selectedAudioDevice: device })),
  on(TH.SELECT_AUDIO_OUTPUT_DEVICE, (state, { device }) => ({ ...state, selectedAudioOutputDevice: device })),
  on(TH.SELECT_VIDEO_DEVICE, (state, { device }) => ({ ...state, selectedVideoDevice: device })),
  on(TH.ENABLE_MICROPHONE, (state, { enabled }) => withMenu(state, { muted: !enabled })),
  on(TH.ENABLE_CAMERA, (state, { enabled }) => withMenu(state, { camera: enabled })),
  on(TH.UPDATE_AUDIO_STATUS, (state, { audioValid }) => withMenu(state, { audioValid })),
  on(TH.UPDATE_VIDEO_STATUS, (state, { videoValid }) => withMenu(state, { videoValid })),
  on(TH.UPDATE_SESSION_READY, (state, { ready }) => withMenu(state, { sessionReady: ready })),
  on(TH.UPDATE_HIDE_SELF, (state, { hideSelf }) => withMenu(state, { hideSelf })),
  on(TH.UPDATE_LAYOUT_MODE, (state, { layoutMode }) => withMenu(state, { layoutMode })),
  on(TH.BACKGROUND_EFFECTS, (state, { backgroundEffect }) => withMenu(state, { backgroundEffect })),

  // ---------- pictures, sharing, whiteboard ----------
  on(TH.ADD_VIDEO_STATE, ({ videoTileStates: { data }, ...state }, action) => ({
    ...state,
    videoTileStates: {
      data: [...data.filter((tile) => tile.boundAttendeeId !== action.boundAttendeeId), fieldsOf(action)],
    },
  })),
  on(TH.REMOVE_VIDEO_STATE, ({ videoTileStates: { data }, ...state }, { tileId }) => ({
    ...state,
    videoTileStates: { data: data.filter((tile) => tile.tileId !== tileId) },
  })),
  on(TH.START_SHARING, (state, { width, height }) => withSharing(state, { isActive: true, width, height })),
  on(TH.STOP_SHARING, (state) => withSharing(state, { isActive: false, attendeeId: '' })),
  on(TH.UPDATE_SHARING_ATTRIBUTE, (state, sharing) => withSharing(state, fieldsOf(sharing))),
  on(TH.UPDATE_WHITEBOARD_DATA, (state, { data }) => ({ ...state, whiteboardData: { data } })),

  // ---------- chat ----------
  on(TH.NEW_CHAT_MESSAGE, (state, { message }) => ({
    ...state,
    chatMessages: { data: [...state.chatMessages.data, message], haveNewMessages: true },
  })),
  on(TH.INIT_CHAT_MESSAGES, (state, { messages }) => ({
    ...state,
    chatMessages: { data: [...messages], haveNewMessages: false },
  })),
  on(TH.UPDATE_CHAT_STATUS, (state, { unRead }) => ({
    ...state,
    chatMessages: { ...state.chatMessages, haveNewMessages: unRead },
  })),
);
