/*
 * Brings together what may switch the devices: taps, the provider's preferences, events of the
 * meeting and the app going to the background. The store's `menu` holds the current state, from
 * which the signals derive what the buttons and the hint show. Switching goes through small
 * methods that first compare with that state, so a repeated request does nothing. For the camera
 * this class updates the store itself; for the microphone it only calls the controller.
 */
import { computed, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { micOffOutline, micOutline, videocamOffOutline, videocamOutline } from 'ionicons/icons';
import { combineLatest, EMPTY, fromEvent, map, merge, startWith, switchMap } from 'rxjs';
import { exclusive } from '../../../../base/helpers/exclusive';
import { BackgroundModeService } from '../../devices/background-mode-service';
import { DevicePermissionService } from '../../devices/device-permission-service';
import { MeetingEventName, meetingEventSubject } from '../../visits/meeting-events';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { PreferencesKeyEnum, type RemotePreferences } from '../../visits/telehealth-constants';
import { TelehealthSessionStatus } from '../../visits/telehealth-session-status';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { AudioVideoController } from '../devices/audio-video-controller';

/** `text` says what a tap does. */
const microphoneOn = { icon: micOutline, text: 'telehealth.MUTE' };
const microphoneOff = { icon: micOffOutline, text: 'telehealth.UNMUTE' };
const cameraOn = { icon: videocamOutline, text: 'telehealth.STOP_CAMERA' };
const cameraOff = { icon: videocamOffOutline, text: 'telehealth.START_CAMERA' };

/**
 * Leaving the app switches the devices off only in these states of the session.
 */
const inFrontOfOthers: readonly TelehealthSessionStatus[] = [
  TelehealthSessionStatus.Started,
  TelehealthSessionStatus.Standby,
];

/** Switches microphone and camera for the patient and the provider, and off when the app is left. */
@Injectable()
export class MeetingControls {
  private readonly controller = inject(AudioVideoController);
  private readonly permissions = inject(DevicePermissionService);
  private readonly backgroundMode = inject(BackgroundModeService);
  private readonly platform = inject(Platform);
  private readonly store = inject(TelehealthStore);
  private readonly menu = this.store.selectSignal(TelehealthSelectors.menu);
  private readonly sessionStatus = this.store.selectSignal(TelehealthSelectors.status);

  /** What the provider allows. Switching off is always allowed. */
  readonly remotePreference = this.store.selectSignal(TelehealthSelectors.remotePreferences);
  /**
   * While muted, `isAllowed` follows the provider's preference; while unmuted it is true, so that
   * the patient can still mute.
   */
  readonly audioMedia = computed(() => ({
    button: this.menu().muted ? microphoneOff : microphoneOn,
    isOff: this.menu().muted,
    isAllowed: !this.menu().muted || this.remotePreference()[PreferencesKeyEnum.UnmuteThemselves],
  }));
  readonly videoMedia = computed(() => ({
    button: this.menu().camera ? cameraOn : cameraOff,
    isOff: !this.menu().camera,
    isAllowed: this.menu().camera || this.remotePreference()[PreferencesKeyEnum.StartCamera],
  }));
  /** The key of what to tap to be heard and seen, or null if there is nothing to tap. */
  readonly hint = computed(() => {
    // A device that is off but not allowed doesn't count. Muted and allowed with the camera
    // running gives true and false, hence 'TURN_ON_MICROPHONE'.
    const [isUnheard, isUnseen] = [this.audioMedia(), this.videoMedia()].map((one) => one.isOff && one.isAllowed);
    if (isUnheard) return isUnseen ? 'TURN_ON_BOTH' : 'TURN_ON_MICROPHONE';
    return isUnseen ? 'TURN_ON_CAMERA' : null;
  });

  constructor() {
    // The store emits the current preferences on subscribing, so they apply from the start and not
    // only after a change.
    this.store
      .select(TelehealthSelectors.remotePreferences)
      .pipe(takeUntilDestroyed())
      .subscribe((preferences) => {
        this.onPreferenceChanged(preferences);
      });
    // Has no first value, so the `combineLatest` below stays silent until the app is paused or
    // resumed for the first time.
    const isPaused$ = merge(this.platform.pause.pipe(map(() => true)), this.platform.resume.pipe(map(() => false)));
    // Android also pauses the page behind its questions, but hides it only when the patient leaves the app.
    const isHidden$ = fromEvent(document, 'visibilitychange').pipe(
      startWith(null),
      map(() => document.hidden),
    );
    // Works in whichever order the two arrive. A pause with the page still visible leads to EMPTY;
    // once the page is hidden as well, the status is emitted at once and again with each change.
    // Coming back ends that subscription.
    combineLatest([isPaused$, isHidden$])
      .pipe(
        // Watches the status, too: the provider may let the patient in while the app is in the background.
        switchMap(([isPaused, isHidden]) =>
          isPaused && isHidden ? this.store.select(TelehealthSelectors.status) : EMPTY,
        ),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.controlCameraAndMicrophoneOnStateChange();
      });
    meetingEventSubject.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (event) this.followMeeting(event.eventName);
    });
  }

  /**
   * Muting needs no permission. For unmuting, `isAllowed` is read after the wait, because the
   * provider may have changed the preference while the patient was being asked.
   */
  readonly onToggleAudio = exclusive(async () => {
    if (!this.menu().muted) this.mute();
    else if ((await this.permissions.requestMicrophonePermissionIfNeeded()) && this.audioMedia().isAllowed)
      this.unmute();
  });

  readonly onToggleVideo = exclusive(async () => {
    if (this.menu().camera) {
      this.stopCamera();
    } else if ((await this.permissions.requestCameraPermissionIfNeeded()) && this.videoMedia().isAllowed) {
      // Stored before the camera has started, so the button changes without waiting for the
      // device.
      this.store.dispatch(TelehealthActions.ENABLE_CAMERA({ enabled: true }));
      void this.controller.startCamera(); // tells the patient itself when it fails
    }
  });

  /**
   * Only takes away: a preference that is granted switches nothing on, but leaves that to the
   * patient.
   */
  private onPreferenceChanged(preferences: RemotePreferences): void {
    if (!preferences[PreferencesKeyEnum.StartCamera]) this.stopCamera();
    if (!preferences[PreferencesKeyEnum.UnmuteThemselves]) this.mute();
  }

  /** Switches camera and microphone off when the patient leaves the app. Only the patient switches them on again. */
  private controlCameraAndMicrophoneOnStateChange(): void {
    // Runs for each status that arrives in the background, so a session that becomes Started there
    // still gets its devices switched off.
    if (!inFrontOfOthers.includes(this.sessionStatus())) return;
    this.stopCamera();
    // The microphone stays on if the visit may go on in the background; the camera goes off in
    // either case.
    if (!this.backgroundMode.enableRunInBackground) this.mute();
  }

  private followMeeting(eventName: string): void {
    // Other events of the meeting change nothing here.
    switch (eventName) {
      case MeetingEventName.videoSendDidBecomeUnavailable:
        this.stopCamera();
        break;
      case MeetingEventName.providerMuteLocalAudio:
        this.mute();
        break;
      case MeetingEventName.providerUnmuteLocalAudio:
        this.unmute();
        break;
    }
  }

  private mute(): void {
    if (!this.menu().muted) this.controller.muteLocalAudio();
  }

  private unmute(): void {
    if (this.menu().muted) this.controller.unmuteLocalAudio();
  }

  private stopCamera(): void {
    // Without this check, each new status in the background would dispatch and stop the camera
    // again.
    if (!this.menu().camera) return;
    this.store.dispatch(TelehealthActions.ENABLE_CAMERA({ enabled: false }));
    void this.controller.stopCamera();
  }
}
