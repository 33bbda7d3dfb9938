/*
 * Keeps what a visit needs from the meeting library and binds video tiles to elements on the page.
 * `init` comes first and lets go of what an earlier visit left; `chimeSession` is filled from
 * outside later, and `attendeeId` is read from it. For the others' pictures,
 * `connectRemoteGuestUser` notes the container and attendee of an identity, and `startVideoStream`
 * finds the matching tile in the store. The device controller is held by `AudioVideoController`,
 * so this service reads and replaces it there.
 */
import { inject, Injectable } from '@angular/core';
import {
  type AudioMixController,
  DefaultAudioMixController,
  DefaultDeviceController,
  type DeviceControllerBasedMediaStreamBroker,
} from 'amazon-chime-sdk-js';
import { BehaviorSubject, defer, type Observable, of } from 'rxjs';
import { AppLogger } from '../../../../core/logging/app-logger';
import { AudioSessionService } from '../../devices/audio-session-service';
import { DataMessageTopic } from '../../visits/data-message-topic';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { statusMeanings, TelehealthSessionStatus } from '../../visits/telehealth-session-status';
import type { MediaDevice } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { getOrCreateVideoElement } from '../../visits/video-element';
import type { VideoPreferenceManager } from '../attendees/video-preference-manager';
import { AudioVideoController } from '../devices/audio-video-controller';
import type { VisitSession } from './create-meeting-session';
import { MeetingLogger } from './meeting-logger';

/**
 * Where one participant's picture goes; `attendeeId` is the link to the tile in the store.
 */
interface VideoPlace {
  readonly id: string;
  readonly attendeeId: string;
  readonly elementRef: HTMLElement;
}

/** Holds the meeting library's objects, and puts its pictures on the screen. */
@Injectable({ providedIn: 'root' })
export class MeetingMediaService {
  private readonly store = inject(TelehealthStore);
  private readonly audioVideoController = inject(AudioVideoController);
  private readonly audioSession = inject(AudioSessionService);
  private readonly meetingLogger = inject(MeetingLogger);
  private readonly logger = inject(AppLogger);
  private readonly menu = this.store.selectSignal(TelehealthSelectors.menu);
  private readonly videoTileStates = this.store.selectSignal(TelehealthSelectors.videoTileStates);
  /**
   * True while the patient's camera is being started. New subscribers get the current value at
   * once.
   */
  private readonly isStartingVideoInputStream$ = new BehaviorSubject(false);

  readonly videoInputUpdating$ = this.isStartingVideoInputStream$.asObservable();
  readonly videoElements = new Map<string, VideoPlace>();
  /** One for each meeting. */
  videoPreferenceManager: VideoPreferenceManager | null = null;
  /**
   * Null until a session is made, and again from the moment it starts to close.
   */
  chimeSession: VisitSession | null = null;
  audioMixController: AudioMixController | null = null;
  /** What the others were last told about how this phone is held. */
  deviceInfo: { readonly attendeeId: string; readonly isPortrait: boolean } | null = null;

  get deviceController(): DeviceControllerBasedMediaStreamBroker | null {
    return this.audioVideoController.deviceController;
  }

  /** The patient's own. Null before the meeting. */
  get attendeeId(): string | null {
    return this.chimeSession?.configuration.credentials?.attendeeId ?? null;
  }

  /** Sets up the devices for a new visit. */
  init(enableWebAudio: boolean): void {
    // Not awaited, but `chimeSession` is already null when this call returns, so `attendeeId` is
    // null for the rest of the setup.
    void this.closeSession();
    // Called while the earlier visit's controller is still in place; the next line replaces it.
    void this.audioVideoController.release();
    this.audioVideoController.deviceController = new DefaultDeviceController(this.meetingLogger, { enableWebAudio });
    // Needs the new controller from above; without one the optional call would skip the trigger
    // silently.
    this.setupDeviceLabelTrigger();
    this.audioMixController = new DefaultAudioMixController(this.meetingLogger);
    // Forgets the last report, so the new visit sends one even if the phone is held as before.
    this.deviceInfo = null;
    void this.audioSession.config();
  }

  /** Ends the meeting library's session, which then reports nothing more. */
  async closeSession(): Promise<void> {
    // Clears the field before waiting, so a second call during `destroy` finds null and doesn't
    // destroy the session twice.
    const session = this.chimeSession;
    this.chimeSession = null;
    await session?.destroy();
  }

  // ---------- devices ----------

  async fetchMediaDeviceInfo(hasMicrophonePermission: boolean, hasCameraPermission: boolean): Promise<void> {
    // A missing permission gives an empty list without asking the library. `list` turns failures
    // into empty lists, so one kind of device can't spoil the result of the other.
    const [video, audio] = await Promise.all([
      hasCameraPermission ? this.fetchVideoInputDevices() : [],
      hasMicrophonePermission ? this.fetchAudioInputDevices() : [],
    ]);
    this.store.dispatch(TelehealthActions.CONNECT_MEDIA_DEVICES({ video, audio }));
  }

  fetchVideoInputDevices(): Promise<MediaDevice[]> {
    return this.list((devices) => devices.listVideoInputDevices());
  }

  fetchAudioInputDevices(): Promise<MediaDevice[]> {
    return this.list((devices) => devices.listAudioInputDevices());
  }

  /**
   * Lets the meeting library open camera and microphone to learn the devices' names, but not if the patient has refused
   * one of them: a phone would ask again for each list.
   */
  private setupDeviceLabelTrigger(): void {
    // The menu is read each time the library asks, so a permission that changes later counts. The
    // empty stream lets the library go on without opening a device.
    this.deviceController?.setDeviceLabelTrigger(async () =>
      this.menu().audioValid && this.menu().videoValid
        ? navigator.mediaDevices.getUserMedia({ audio: true, video: true })
        : new MediaStream(),
    );
  }

  /** Tells the others when the phone has been turned. */
  syncDeviceInfo(): void {
    const { width, height } = document.body.getBoundingClientRect();
    // A body of 390 by 844 is portrait; a square one counts as landscape.
    const isPortrait = height > width;
    const { attendeeId } = this;
    // Before the meeting nothing is stored, so the first call with an attendee id still goes out.
    // After that only a change of orientation does.
    if (!attendeeId || this.deviceInfo?.isPortrait === isPortrait) return;
    this.deviceInfo = { attendeeId, isPortrait };
    this.audioVideoController.sendDataMessage(DataMessageTopic.deviceInfo, this.deviceInfo);
    this.store.dispatch(TelehealthActions.UPDATE_PARTICIPANT({ participant: this.deviceInfo }));
  }

  // ---------- the patient's own picture ----------

  /** Fails if the camera doesn't start, after telling the patient. */
  async startVideoInputPreviewStream(
    device: MediaDevice | null,
    container: HTMLElement,
    status: TelehealthSessionStatus,
    identity: string,
  ): Promise<HTMLVideoElement | null> {
    // A visit that is over must not switch the camera on again.
    if (statusMeanings[status].endsVisit) return null;
    const element = getOrCreateVideoElement(container, identity) ?? null;
    this.isStartingVideoInputStream$.next(true);
    try {
      // The camera comes first, since the preview and the tile show the chosen input. If it fails,
      // both are skipped, `finally` lowers the flag, and the caller gets the error.
      await this.audioVideoController.chooseVideoDevice(device);
      if (element) this.deviceController?.startVideoPreviewForVideoInput(element);
      // Before the visit has started there is only the local preview, with no tile in the meeting.
      if (status === TelehealthSessionStatus.Started) this.audioVideoController.startLocalVideoTile();
      return element;
    } finally {
      this.isStartingVideoInputStream$.next(false);
    }
  }

  // ---------- the others' pictures ----------

  connectRemoteGuestUser(identity: string, attendeeId: string, container: HTMLElement): void {
    // A second call for the same identity replaces the container and the attendee id.
    this.videoElements.set(identity, { id: identity, attendeeId, elementRef: container });
  }

  /** Gives the element with the picture, or null when there is none to show. */
  startVideoStream(identity: string, rebind = false): Observable<HTMLVideoElement | null> {
    // Looks everything up on subscription, so a late or repeated subscriber gets the tile and
    // container of that moment, and nothing is bound without one.
    return defer(() => {
      const tileId = this.tileOf(identity);
      const { audioVideo } = this.audioVideoController;
      // Compares with undefined because 0 is a valid tile id.
      if (tileId === undefined || !audioVideo) return of(null);
      const element = getOrCreateVideoElement(this.videoElements.get(identity)?.elementRef, identity);
      if (!element) return of(null);
      // The `false` leaves the old picture in the element until the new binding takes over.
      if (rebind) audioVideo.unbindVideoElement(tileId, false);
      audioVideo.bindVideoElement(tileId, element);
      return of(element);
    });
  }

  /** @uncalled */
  unbindVideoStream(identity: string): void {
    const tileId = this.tileOf(identity);
    // Without the second argument the library also clears the element, unlike in
    // `keepLastPictures`.
    if (tileId !== undefined) this.audioVideoController.audioVideo?.unbindVideoElement(tileId);
  }

  /** Freezes the others' pictures while the connection is lost, and keeps the library from clearing them. */
  keepLastPictures(): void {
    const { audioVideo } = this.audioVideoController;
    for (const tile of audioVideo?.getAllRemoteVideoTiles() ?? []) {
      // Pauses before unbinding, because an unbound tile no longer knows its element.
      tile.state().boundVideoElement?.pause();
      audioVideo?.unbindVideoElement(tile.id(), false);
    }
  }

  unbindAllVideoTiles(): void {
    const { audioVideo } = this.audioVideoController;
    for (const tile of audioVideo?.getAllVideoTiles() ?? []) {
      // Catches for each tile, so one that fails doesn't keep the rest from being removed.
      try {
        audioVideo?.removeVideoTile(tile.id());
      } catch (error) {
        this.logger.warn('Unbind video error', error);
      }
    }
  }

  /**
   * Goes from identity to attendee id to tile: with 'x' placed for attendee 'a1' and a tile 2
   * bound to 'a1', 'x' gives 2. Undefined when no tile matches.
   */
  private tileOf(identity: string): number | undefined {
    const attendeeId = this.videoElements.get(identity)?.attendeeId;
    return this.videoTileStates().data.find(({ boundAttendeeId }) => boundAttendeeId === attendeeId)?.tileId;
  }

  /** Empty if listing fails. */
  private async list(
    read: (devices: DeviceControllerBasedMediaStreamBroker) => Promise<MediaDevice[]>,
  ): Promise<MediaDevice[]> {
    try {
      // The `await` matters: a promise returned bare would reject outside this `try`. The list is
      // also empty while there is no device controller.
      return this.deviceController ? await read(this.deviceController) : [];
    } catch (error) {
      this.logger.error('Failed to list the devices', error);
      return [];
    }
  }
}
