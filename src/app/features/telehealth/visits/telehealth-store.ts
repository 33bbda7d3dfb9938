/*
 * Builds the NgRx store that holds the visit's state, and the selectors that read it. The token's
 * factory makes the store with `telehealthReducer` as its one reducer. Callers inject the token
 * and pass an entry of `TelehealthSelectors` to `select` or `selectSignal`, so they needn't know
 * how the state is nested.
 */
import { createEnvironmentInjector, EnvironmentInjector, inject, InjectionToken } from '@angular/core';
import { provideStore, Store } from '@ngrx/store';
import { telehealthReducer } from './telehealth-reducer';
import type { TelehealthState } from './telehealth-state';

/**
 * The key `telehealth` must match the one given to `provideStore`: every selector below starts by
 * reading it.
 */
export interface TelehealthStoreState {
  readonly telehealth: TelehealthState;
}

/**
 * The app's only store: the state of the visit on this device. Created when first asked for: signing in doesn't need
 * its library.
 */
export const TelehealthStore = new InjectionToken<Store<TelehealthStoreState>>('TelehealthStore', {
  providedIn: 'root',
  // The store's providers live in a child injector of the current one, so code gets this store
  // through the token.
  factory: () =>
    createEnvironmentInjector([provideStore({ telehealth: telehealthReducer })], inject(EnvironmentInjector)).get(
      Store<TelehealthStoreState>,
    ),
});

const slice =
  <Key extends keyof TelehealthState>(key: Key) =>
  ({ telehealth }: TelehealthStoreState): TelehealthState[Key] =>
    telehealth[key];

/**
 * Plain functions without a cache. `select` emits only when the result is a different value or
 * reference, so a selector that built a new object would emit after every change of the state.
 */
export const TelehealthSelectors = {
  state: ({ telehealth }: TelehealthStoreState) => telehealth,
  activeSession: slice('activeSession'),
  status: ({ telehealth }: TelehealthStoreState) => telehealth.activeSession.status,
  chimeStatus: ({ telehealth }: TelehealthStoreState) => telehealth.activeSession.chimeStatus,
  participants: slice('participants'),
  activeSpeaker: slice('activeSpeaker'),
  availableInputDevices: slice('availableInputDevices'),
  mySessionData: slice('mySessionData'),
  spotlight: slice('spotlight'),
  /** Whether the spotlight, if there is one, is on this patient. */
  isSpotlightMine: ({ telehealth: { spotlight, mySessionData } }: TelehealthStoreState) =>
    spotlight.attendeeId === mySessionData.attendeeId,
  selectedAudioDevice: slice('selectedAudioDevice'),
  selectedVideoDevice: slice('selectedVideoDevice'),
  menu: slice('menu'),
  camera: ({ telehealth }: TelehealthStoreState) => telehealth.menu.camera,
  layoutMode: ({ telehealth }: TelehealthStoreState) => telehealth.menu.layoutMode,
  hideSelf: ({ telehealth }: TelehealthStoreState) => telehealth.menu.hideSelf,
  backgroundEffect: ({ telehealth }: TelehealthStoreState) => telehealth.menu.backgroundEffect,
  sharingAttribute: slice('sharingAttribute'),
  videoTileStates: slice('videoTileStates'),
  whiteboardData: slice('whiteboardData'),
  chatMessages: slice('chatMessages'),
  remotePreferences: slice('remotePreferences'),
  waitRoom: slice('waitRoom'),
  externalParticipants: slice('externalParticipants'),
};
