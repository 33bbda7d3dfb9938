import { inject, Injectable } from '@angular/core';
import {
  type AudioInputDevice,
  type AudioVideoFacade,
  DefaultDeviceController,
  type DeviceControllerBasedMediaStreamBroker,
  type DeviceControllerFacade,
} from 'amazon-chime-sdk-js';
import { BehaviorSubject, filter, firstValueFrom } from 'rxjs';
import { wait } from '../../../../base/helpers/wait';
import { AppLogger } from '../../../../core/logging/app-logger';
import type { DataMessageTopic } from '../../visits/data-message-topic';
import { defaultMeetingConfiguration } from '../../visits/meeting-configuration';
import { TelehealthActions } from '../../visits/telehealth-actions';
import type { MediaDevice } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { pickDefaultVideoDevice } from '../../visits/video-devices';
import { CameraBackground } from '../effects/camera-background';
import { VoiceFocusService } from '../effects/voice-focus-service';
import { TelehealthEventLog } from '../event-log/telehealth-event-log';
import { filterAudioDevices, pickPreferredAudioInput, pickPreferredAudioOutput } from './audio-devices';
import { DeviceFailures } from './device-failures';

/** Runs microphone, camera and loudspeaker in a visit, and sends data messages to the others. */
@Injectable({ providedIn: 'root' })
export class AudioVideoController {
  private readonly store = inject(TelehealthStore);
  private readonly eventLog = inject(TelehealthEventLog);
  private readonly failures = inject(DeviceFailures);
  private readonly background = inject(CameraBackground);
  private readonly voiceFocus = inject(VoiceFocusService);
  private readonly logger = inject(AppLogger);
  private readonly menu = this.store.selectSignal(TelehealthSelectors.menu);
  private readonly availableInputDevices = this.store.selectSignal(TelehealthSelectors.availableInputDevices);
  private readonly selectedAudioDevice = this.store.selectSignal(TelehealthSelectors.selectedAudioDevice);
  private readonly defaultConfig = defaultMeetingConfiguration();

  /** Data messages must be smaller than this. */
  readonly MAX_BYTES = 2048;
  readonly MSG_LIFE_TIMES = 10_000;

  /** Null while there is no meeting. */
  audioVideo: AudioVideoFacade | null = null;
  /** Runs the devices before the meeting, too. */
  deviceController: DeviceControllerBasedMediaStreamBroker | null = null;

  private readonly selectingAudioInputInProgress$ = new BehaviorSubject(false);
  private selectingAudioOutputInProgress = false;
  /** Whether the meeting is being connected, at first or after a loss. Meanwhile it takes no new microphone. */
  private isConnecting = false;
  /** Whether the microphone was opened or stopped while the meeting was being connected: nobody there hears it. */
  private isMicrophoneMissing = false;
  private localAudioElement: HTMLAudioElement | undefined;

  constructor() {
    // Without a microphone or camera in use, Safari plays sound only after a tap.
    for (const tap of ['click', 'touchend']) document.addEventListener(tap, this.playSound, { capture: true });
  }

  init(audioVideo: AudioVideoFacade): void {
    this.audioVideo = audioVideo;
    this.isConnecting = false;
  }

  /** Called when the meeting begins to connect, also after a loss. */
  markConnecting(): void {
    this.isConnecting = true;
  }

  /** Gives the meeting the microphone that it couldn't take while it connected. */
  async markConnected(): Promise<void> {
    this.isConnecting = false;
    if (this.isMicrophoneMissing) await this.reopenMicrophone();
  }

  /** Switches everything off until the next visit. */
  async release(): Promise<void> {
    const devices = this.deviceController;
    this.audioVideo = null;
    this.deviceController = null;
    this.selectingAudioInputInProgress$.next(false); // the browser's question about a microphone may still stand
    await devices?.destroy();
  }

  /** Opens again what the patient uses: the microphone stays muted if it was, and the camera off. */
  async reopenDevices(): Promise<void> {
    DefaultDeviceController.resumeAudioContext().catch(() => undefined); // noise suppression stands still without it
    await this.reopenMicrophone();
    await this.restartSound();
    if (this.menu().camera) await this.stopCamera();
    await this.restartCamera();
  }

  /** False if it couldn't be sent. */
  sendDataMessage(topic: DataMessageTopic, payload: unknown, lifetimeMs = this.MSG_LIFE_TIMES): boolean {
    const text = JSON.stringify(payload) as string | undefined;
    const size = new TextEncoder().encode(text).length;
    if (size === 0 || size >= this.MAX_BYTES) {
      this.logger.error('Data size has to be less than 2048 bytes and greater than 0.', size, payload);
      return false;
    }
    if (this.audioVideo) this.audioVideo.realtimeSendDataMessage(topic, payload, lifetimeMs);
    else this.logger.warn('There is no meeting to send a message to', topic);
    return this.audioVideo !== null;
  }

  // ---------- microphone ----------

  muteLocalAudio(): void {
    this.store.dispatch(TelehealthActions.ENABLE_MICROPHONE({ enabled: false }));
    this.audioVideo?.realtimeMuteLocalAudio();
  }

  unmuteLocalAudio(): void {
    this.store.dispatch(TelehealthActions.ENABLE_MICROPHONE({ enabled: true }));
    this.audioVideo?.realtimeUnmuteLocalAudio();
    // Tries again if no microphone started before.
    if (!this.selectedAudioDevice()) void this.chooseAudioInputDevice();
  }

  /** Revives a microphone that fell silent when the connection was lost. */
  restartAudioInput(): void {
    if (this.menu().muted) return;
    this.audioVideo?.realtimeMuteLocalAudio();
    this.audioVideo?.realtimeUnmuteLocalAudio();
  }

  /** Whether the meeting has silence in place of a microphone, or is about to get another one. */
  get isChangingMicrophone(): boolean {
    return this.selectingAudioInputInProgress$.value;
  }

  /** Does nothing if no microphone works. */
  private async reopenMicrophone(): Promise<void> {
    if (!this.selectedAudioDevice()) return;
    await this.stopAudioInput(); // another one may have been chosen by then
    const microphone = this.selectedAudioDevice();
    if (microphone) await this.chooseAudioInputDevice(microphone);
  }

  /** Waits while a microphone is being chosen, and until then lets nobody choose the next one. */
  async stopAudioInput(): Promise<void> {
    const isFree$ = this.selectingAudioInputInProgress$.pipe(filter((isSelecting) => !isSelecting));
    while (this.selectingAudioInputInProgress$.value) await firstValueFrom(isFree$);
    this.selectingAudioInputInProgress$.next(true);
    try {
      await this.audioVideo?.stopAudioInput();
      this.isMicrophoneMissing = this.isConnecting;
      await wait(0); // the meeting library now puts silence in its place, which would also replace the next microphone
    } finally {
      this.selectingAudioInputInProgress$.next(false);
    }
  }

  async chooseAudioInputDevice(device?: MediaDevice): Promise<void> {
    if (!this.audioVideo) return;
    if (this.selectingAudioInputInProgress$.value) {
      this.logger.warn('chooseAudioInputDevice | Another choosing audio input device is in progress. Skipped.');
      return;
    }
    this.selectingAudioInputInProgress$.next(true);
    try {
      const availableDevices = filterAudioDevices(await this.audioVideo.listAudioInputDevices(true));
      const chosen = device ?? pickPreferredAudioInput([], availableDevices);
      if (!chosen) throw new DOMException('No audio input device available', 'NotFoundError');
      await this.useMicrophone(chosen, availableDevices, (input) => this.startAudioInputStream(chosen.deviceId, input));
    } catch (error) {
      this.record('chooseAudioInputDeviceFailed', String(error));
      this.giveUpMicrophone(error);
    } finally {
      this.selectingAudioInputInProgress$.next(false);
    }
  }

  /** Fails if this microphone doesn't start: no other takes its place. */
  async switchAudioInputDevice(device: MediaDevice): Promise<void> {
    const { audioVideo } = this;
    if (!audioVideo || this.selectingAudioInputInProgress$.value) throw new Error('No microphone can be chosen now');
    this.selectingAudioInputInProgress$.next(true);
    try {
      const availableDevices = filterAudioDevices(await audioVideo.listAudioInputDevices());
      // This also stops the old microphone. `stopAudioInput` before it would silence the new one a moment later.
      await this.useMicrophone(device, availableDevices, async (input) =>
        this.keepMuted(await audioVideo.startAudioInput(input)),
      );
    } finally {
      this.selectingAudioInputInProgress$.next(false);
    }
  }

  private async useMicrophone(
    device: MediaDevice,
    availableDevices: readonly MediaDevice[],
    start: (input: AudioInputDevice) => Promise<MediaStream | undefined>,
  ): Promise<void> {
    const { audioVideo } = this;
    if (!audioVideo) return; // the patient has left meanwhile
    const { deviceId } = device;
    const input = await this.voiceFocus.transformToVoiceFocusDevice(deviceId, audioVideo);
    if (audioVideo !== this.audioVideo) return; // the same: noise suppression may take its time
    const track = (await start(input))?.getAudioTracks()[0];
    this.isMicrophoneMissing = this.isConnecting;
    this.store.dispatch(TelehealthActions.SELECT_AUDIO_DEVICE({ device }));
    const vfEnabled = input !== deviceId;
    this.record('chooseAudioInputDevice', { deviceId: track?.id, label: track?.label, vfEnabled, availableDevices });
  }

  async startAudioInputStream(deviceId: string, input: AudioInputDevice): Promise<MediaStream> {
    const stream = await this.startAudioInput(input);
    if (!stream) throw new Error(`Cannot start audio input device: ${deviceId}`);
    return this.keepMuted(stream);
  }

  /** Mutes a new microphone, too, which the meeting library doesn't. */
  private keepMuted<T extends MediaStream | undefined>(stream: T): T {
    if (this.audioVideo?.realtimeIsLocalAudioMuted())
      for (const track of stream?.getAudioTracks() ?? []) track.enabled = false;
    return stream;
  }

  private async startAudioInput(input: AudioInputDevice): Promise<MediaStream | undefined> {
    try {
      return await this.audioVideo?.startAudioInput(input);
    } catch (error) {
      this.logger.warn('First attempt to start audio input failed, retrying with default device', error);
      return this.audioVideo?.startAudioInput({}); // `{}` is the system's default, null would be silence
    }
  }

  /** Shows the patient as muted when no microphone works, and says what to do. */
  giveUpMicrophone(error: unknown): void {
    if (!this.audioVideo) return; // the patient has left meanwhile
    this.store.dispatch(TelehealthActions.SELECT_AUDIO_DEVICE({ device: null }));
    this.muteLocalAudio();
    this.failures.tell('MICROPHONE', error);
  }

  // ---------- camera ----------

  /** Does nothing before the meeting, where the preview starts the camera. */
  async startCamera(device?: MediaDevice): Promise<void> {
    if (!this.audioVideo) return;
    try {
      await this.chooseVideoDevice(device);
      this.startLocalVideoTile();
    } catch (error) {
      this.logger.error('failed to start video input', error);
    }
  }

  async stopCamera(): Promise<void> {
    try {
      await this.deviceController?.stopVideoInput();
    } catch (error) {
      this.logger.error('failed to stop video input', error);
    }
  }

  /** Fails if the camera doesn't start, after telling the patient. */
  async chooseVideoDevice(device?: MediaDevice | null): Promise<void> {
    const devices = this.audioVideo ?? this.deviceController;
    if (!devices) return;
    try {
      const camera = device ?? (await this.findCamera(devices));
      if (!camera) throw noCamera();
      const { deviceController } = this;
      const input = (await this.background.handleBackgroundEffect(camera.deviceId)) ?? camera.deviceId;
      if (!this.menu().camera || deviceController !== this.deviceController) return; // switched off, or left meanwhile
      const { width, height, frameRate } = this.defaultConfig.defaultIdealVideoQuality;
      devices.chooseVideoInputQuality(width, height, frameRate);
      await devices.startVideoInput(input);
      this.store.dispatch(TelehealthActions.SELECT_VIDEO_DEVICE({ device: camera }));
    } catch (error) {
      await this.stopCamera();
      this.giveUpCamera(error);
      throw error;
    }
  }

  /** Called when the camera has stopped by itself. */
  async restartCamera(): Promise<void> {
    if (!this.menu().camera) return;
    this.forgetCameras();
    await this.startCamera();
  }

  /** Called when the camera was unplugged and there is no other. */
  async loseCamera(): Promise<void> {
    await this.stopCamera();
    this.giveUpCamera(noCamera());
  }

  /** Shows the patient's picture to the others. */
  startLocalVideoTile(): void {
    if (this.audioVideo?.hasStartedLocalVideoTile() === false) this.audioVideo.startLocalVideoTile();
  }

  /** Lists the cameras if none is known: the patient may have allowed them only now. */
  private async findCamera(devices: DeviceControllerFacade): Promise<MediaDevice | null> {
    const known = pickDefaultVideoDevice(this.availableInputDevices());
    if (known) return known;
    const video = await devices.listVideoInputDevices(true);
    this.store.dispatch(TelehealthActions.CONNECT_MEDIA_DEVICES({ ...this.availableInputDevices(), video }));
    return pickDefaultVideoDevice(this.availableInputDevices());
  }

  /** Shows the camera as off when it doesn't work, and tells the patient what to do. */
  private giveUpCamera(error: unknown): void {
    // Tells only once: the preview and the meeting start the same camera, and the first failure switches it off.
    if (!this.menu().camera) return;
    this.store.dispatch(TelehealthActions.ENABLE_CAMERA({ enabled: false }));
    this.forgetCameras();
    this.failures.tell('CAMERA', error);
  }

  /** Makes the next start list the cameras again. */
  private forgetCameras(): void {
    this.store.dispatch(TelehealthActions.CONNECT_MEDIA_DEVICES({ ...this.availableInputDevices(), video: [] }));
  }

  // ---------- loudspeaker ----------

  /** Lets the patient hear the others. */
  async bindAudioElement(): Promise<void> {
    if (!this.audioVideo) return;
    this.localAudioElement ??= createAudioElement();
    document.body.append(this.localAudioElement);
    try {
      this.audioVideo.unbindAudioElement();
      await this.audioVideo.bindAudioElement(this.localAudioElement);
    } catch (error) {
      this.logger.error('failed to bind the audio element', error);
    }
  }

  /** Plays the others' sound if the browser has held it back. */
  private readonly playSound = (): void => {
    const sound = this.localAudioElement;
    if (sound?.isConnected && sound.paused) sound.play().catch(() => undefined); // the next tap tries again
  };

  /** Restarts the others' sound, which on some phones stops with the microphone. */
  async restartSound(): Promise<void> {
    if (this.isAudioElementBound) await this.bindAudioElement();
  }

  unbindAudioElement(): void {
    this.audioVideo?.unbindAudioElement();
    this.localAudioElement?.remove();
  }

  /** Whether the patient hears the others. In the waiting room they mustn't. */
  get isAudioElementBound(): boolean {
    return !!this.localAudioElement?.isConnected;
  }

  supportChoosingDevice(): boolean {
    return 'setSinkId' in HTMLAudioElement.prototype;
  }

  validateAudioOutput(): boolean {
    const obstacle = this.findOutputObstacle();
    if (obstacle) this.logger.warn(obstacle);
    return !obstacle;
  }

  async chooseAudioOutput(device: MediaDevice | null = null): Promise<void> {
    if (!this.validateAudioOutput() || !this.audioVideo) return;
    this.selectingAudioOutputInProgress = true;
    try {
      const devices = await this.audioVideo.listAudioOutputDevices();
      const chosen =
        devices.find(({ deviceId }) => deviceId === device?.deviceId) ?? pickPreferredAudioOutput(devices) ?? null;
      const deviceId = chosen?.deviceId ?? null;
      // Asks the browser first: with a loudspeaker that it refuses, the meeting library would lose the sound.
      await new Audio().setSinkId(deviceId ?? '');
      await this.audioVideo.chooseAudioOutput(deviceId);
      this.store.dispatch(TelehealthActions.SELECT_AUDIO_OUTPUT_DEVICE({ device: chosen }));
      this.record('chooseAudioOutput', { deviceId });
    } catch (error) {
      this.record('chooseAudioOutputFailed', String(error));
    } finally {
      this.selectingAudioOutputInProgress = false;
    }
  }

  private findOutputObstacle(): string | null {
    if (this.selectingAudioOutputInProgress)
      return 'chooseAudioOutputDevice | Another choosing audio output device is in progress. Skipped.';
    if (!this.audioVideo) return 'AudioVideoController has not been initialized yet. ';
    if (!this.supportChoosingDevice())
      return 'chooseAudioOutputDevice | No permission to change output device. Skipped.';
    return null;
  }

  private record(operation: string, value: unknown): void {
    this.eventLog.record('AudioVideoController', operation, value);
  }
}

const noCamera = () => new DOMException('No video device found', 'NotFoundError');

function createAudioElement(): HTMLAudioElement {
  const element = document.createElement('audio');
  element.id = `th-audio-${crypto.randomUUID()}`;
  return element;
}
