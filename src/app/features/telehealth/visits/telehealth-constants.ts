/** How often the waiting room asks whether the provider has started. */
export const waitRoomRefreshMinutes = 5;

/** The value of `allowedTelehealthProviders` when every provider may give visits. */
export const allTelehealthProvidersAllowed = -1;

export const TelehealthLayouts = {
  Preview: 'preview',
  WaitingRoom: 'waiting-room',
  Speaker: 'speaker',
  Gallery: 'gallery',
  Spotlight: 'spotlight',
  Sharing: 'sharing',
} as const;
export type TelehealthLayouts = (typeof TelehealthLayouts)[keyof typeof TelehealthLayouts];

/** What the provider can allow a participant; the values are sent in the meeting. */
export const PreferencesKeyEnum = {
  ShareScreen: 'Share Screen',
  StartCamera: 'Start Camera',
  UnmuteThemselves: 'Unmute Themselves',
  Chat: 'Chat',
  DrawOnWhiteboard: 'Draw On Whiteboard',
} as const;
export type PreferencesKeyEnum = (typeof PreferencesKeyEnum)[keyof typeof PreferencesKeyEnum];

export type RemotePreferences = Readonly<Record<PreferencesKeyEnum, boolean>>;

/** What participants may do until the provider changes it. */
export const defaultRemotePreferences: RemotePreferences = {
  'Share Screen': false,
  'Start Camera': true,
  'Unmute Themselves': true,
  Chat: true,
  'Draw On Whiteboard': false,
};
