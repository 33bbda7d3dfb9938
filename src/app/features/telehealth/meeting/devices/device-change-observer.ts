import { inject, Injectable } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import type { DeviceChangeObserver as MeetingDeviceObserver } from 'amazon-chime-sdk-js';
import { BehaviorSubject, debounce, debounceTime, defer, filter, merge, startWith, Subject, timer } from 'rxjs';
import { appReturns$ } from '../../../../base/helpers/app-returns';
import { AppLogger } from '../../../../core/logging/app-logger';
import { TaskQueueService } from '../../../../core/requests/task-queue-service';
import {
  type AudioInterruption,
  type AudioRouteChangeReason,
  type AudioSessionObserver,
  AudioSessionService,
} from '../../devices/audio-session-service';
import { BackgroundModeEvent, BackgroundModeService } from '../../devices/background-mode-service';
import { DataMessageTopic } from '../../visits/data-message-topic';
import type { MediaDevice } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { switchVideoDeviceIfNeeded } from '../../visits/video-devices';
import { TelehealthEventLog } from '../event-log/telehealth-event-log';
import { filterAudioDevices, pickPreferredAudioInput } from './audio-devices';
import { AudioVideoController } from './audio-video-controller';

/** The changes after which the phone has taken the microphone from the visit. */
const lostRoutes: readonly AudioRouteChangeReason[] = [
  'old-device-unavailable',
  'no-suitable-route-for-category',
  'route-config-change',
];

/** How long to wait, at least, for further reports of the same phone call: several come at once. */
const reportsMs = 300;
/** How long a lost route waits for further reports: the meeting library can't change microphone and camera at once. */
const quietMs = 1000;
/** Doubles with each opening that soon follows another: the fifth lost headset in a row waits for two seconds. */
const firstPauseMs = 125;
/** How long a phone may take to open the devices again. */
const openingMs = 30_000;
/** How long after that it may still report them as another call, or as a lost route: wireless headsets are slow. */
const echoMs = 3000;

const isSame = (one: MediaDevice | null, other: MediaDevice) =>
  one?.deviceId === other.deviceId && one.label === other.label;

/** Keeps sound and picture going when headsets and cameras come and go during a visit. */
@Injectable({ providedIn: 'root' })
export class DeviceChangeObserver implements MeetingDeviceObserver, AudioSessionObserver {
  private readonly store = inject(TelehealthStore);
  private readonly controller = inject(AudioVideoController);
  private readonly backgroundMode = inject(BackgroundModeService);
  private readonly audioSession = inject(AudioSessionService);
  private readonly platform = inject(Platform);
  private readonly eventLog = inject(TelehealthEventLog);
  private readonly logger = inject(AppLogger);
  private readonly state = this.store.selectSignal(TelehealthSelectors.state);
  private readonly audioInputListQueue = new TaskQueueService();

  /** As `filterAudioDevices` lists them. */
  readonly audioInputsChanged$ = new BehaviorSubject<readonly MediaDevice[]>([]);
  readonly audioOutputsChanged$ = new BehaviorSubject<readonly MediaDevice[]>([]);
  private isAudioVideoStarted = false;
  /** Whether a phone call or another app has taken the devices since they were last opened. */
  private areDevicesLost = false;
  /** Emits when they may be free again. */
  private readonly devicesFreed$ = new Subject<void>();
  private readonly routeLost$ = new Subject<void>();
  private pauseMs = firstPauseMs;
  /** Until when reports may be about what the app itself has opened, in milliseconds since 1970. */
  private echoEnd = 0;

  constructor() {
    this.audioInputListQueue.initialize();
    this.reopenAfterInterruptions();
    const isQuiet = () => this.devicesFreed$.pipe(startWith(undefined), debounceTime(Math.max(quietMs, this.pauseMs)));
    this.routeLost$.pipe(debounce(isQuiet)).subscribe(() => void this.reopen(() => this.reopenAudio()));
  }

  markAudioVideoStarted(): void {
    this.isAudioVideoStarted = true;
    this.refreshAudioInputList();
  }

  markAudioVideoStopped(): void {
    this.isAudioVideoStarted = this.areDevicesLost = false;
  }

  // ---------- reports of the meeting library ----------

  audioInputsChanged(deviceList: readonly MediaDevice[] = []): void {
    this.logger.log('ChimeService | audioInputsChanged | freshAudioInputDeviceList', deviceList);
    const filteredDeviceList = filterAudioDevices(deviceList);
    if (filteredDeviceList.length === 0) {
      this.logger.warn('ChimeService | audioInputsChanged | No audio devices available after filtering');
      return;
    }
    const selectedDevice = pickPreferredAudioInput(this.audioInputsChanged$.value, filteredDeviceList);
    this.audioInputsChanged$.next(filteredDeviceList);
    // Choosing the microphone in use again would interrupt the sound.
    if (selectedDevice && !isSame(this.state().selectedAudioDevice, selectedDevice))
      void this.controller.chooseAudioInputDevice(selectedDevice);
    this.record('audioInputsChanged', { deviceList, filteredDeviceList, selectedDevice });
  }

  audioOutputsChanged(deviceList: readonly MediaDevice[] = []): void {
    this.logger.log('ChimeService | audioOutputsChanged | freshAudioOutputDeviceList', deviceList);
    const filteredDeviceList = filterAudioDevices(deviceList);
    // As with microphones, a device that was just plugged in comes first.
    const selectedDevice = pickPreferredAudioInput(this.audioOutputsChanged$.value, filteredDeviceList);
    this.audioOutputsChanged$.next(filteredDeviceList);
    if (selectedDevice && !isSame(this.state().selectedAudioOutputDevice, selectedDevice))
      void this.controller.chooseAudioOutput(selectedDevice);
    this.record('audioOutputsChanged', { deviceList, filteredDeviceList, selectedDevice });
  }

  videoInputsChanged(deviceList: readonly MediaDevice[] = []): void {
    this.logger.log('ChimeService | videoInputsChanged | freshVideoInputDeviceList', deviceList);
    const { menu, selectedVideoDevice } = this.state();
    // A camera that is off stays off.
    const inUse = menu.camera ? selectedVideoDevice : null;
    const switchDevice = switchVideoDeviceIfNeeded(inUse, deviceList, (camera) => {
      void this.controller.startCamera(camera);
    });
    if (inUse && deviceList.length === 0) void this.controller.loseCamera();
    this.record('videoInputsChanged', { deviceList, switchDevice });
  }

  audioInputMuteStateChanged(device: string | MediaStream, isMuted: boolean): void {
    this.logger.log('ChimeService | audioInputMuteStateChanged | device | muteState', device, isMuted);
    this.record('audioInputMuteStateChanged', device, isMuted);
    if (isMuted) this.loseDevices();
    // While the microphone changes, the meeting library reports the silence in its place: no phone call has ended then.
    else if (!this.controller.isChangingMicrophone) this.devicesFreed$.next();
    if (!isMuted || !this.backgroundMode.enableRunInBackground) return;
    const { attendeeId } = this.state().mySessionData;
    this.controller.muteLocalAudio();
    this.controller.sendDataMessage(DataMessageTopic.audioInputMuteStateExternalChange, { attendeeId });
  }

  audioInputStreamEnded(deviceId?: string): void {
    this.logger.log('ChimeService | audioInputStreamEnded | deviceId', deviceId);
    this.record('audioInputStreamEnded', deviceId);
    this.audioSession.errorMessage$.next('Audio input stream has ended unexpectedly.');
    void this.controller.chooseAudioInputDevice();
  }

  videoInputStreamEnded(deviceId?: string): void {
    this.logger.log('ChimeService | videoInputStreamEnded | deviceId', deviceId);
    this.record('videoInputStreamEnded', deviceId);
    void this.controller.restartCamera();
  }

  // ---------- reports of the phone ----------

  audioRouteChanged(reason: AudioRouteChangeReason): void {
    this.logger.log('AudioSession | audioRouteChanged | reason', reason);
    this.record('audioRouteChanged', reason);
    this.refreshAudioInputList();
    if (!lostRoutes.includes(reason)) return;
    this.forgetOldReports();
    this.routeLost$.next();
  }

  audioInterrupted(type: AudioInterruption): void {
    this.logger.log('AudioSession | audioInterupted | type', type);
    this.record('audioInterupted', type);
    this.loseDevices();
    if (type === 'ended') this.devicesFreed$.next();
  }

  headphoneConnectionChanged(): void {
    this.logger.log('AudioSession | headphoneConnectionChanged | Android headset connection changed');
    this.record('headphoneConnectionChanged');
    this.backgroundMode.setForegroundTask(BackgroundModeEvent.HeadphoneConnectionChange, () =>
      this.handleHeadphoneConnectionChange(),
    );
  }

  async handleHeadphoneConnectionChange(): Promise<void> {
    if (!this.controller.audioVideo || !this.isAudioVideoStarted) return;
    try {
      await this.controller.stopAudioInput();
      await this.controller.chooseAudioInputDevice();
      await this.controller.restartSound();
      this.refreshAudioInputList();
      this.logger.log('AudioSession | headphoneConnectionChanged | Device switch completed successfully');
    } catch (error) {
      this.logger.error('AudioSession | headphoneConnectionChanged | Error during device switch', error);
      this.record('headphoneConnectionChangedError', String(error));
    }
  }

  refreshAudioInputList(): void {
    const { audioVideo } = this.controller;
    if (!audioVideo) return;
    this.audioInputListQueue.enqueue(() =>
      defer(async () => {
        this.audioInputsChanged$.next(filterAudioDevices(await audioVideo.listAudioInputDevices()));
      }),
    );
  }

  private loseDevices(): void {
    this.forgetOldReports();
    this.areDevicesLost = true;
  }

  private forgetOldReports(): void {
    if (Date.now() > this.echoEnd) this.pauseMs = firstPauseMs;
  }

  /** The next time waits longer: a phone may report each microphone that the app opens as another loss. */
  private async reopen(open: () => Promise<void>): Promise<void> {
    this.pauseMs *= 2;
    const latestEnd = (this.echoEnd = Date.now() + openingMs);
    await open();
    if (this.echoEnd === latestEnd) this.echoEnd = Date.now() + echoMs; // unless the next opening has begun
  }

  /** iOS gives nobody the devices back by itself. Other systems do. */
  private reopenAfterInterruptions(): void {
    // A page that was put aside may never hear of the end.
    merge(this.devicesFreed$, appReturns$)
      .pipe(
        debounce(() => timer(Math.max(reportsMs, this.pauseMs))),
        filter(() => this.areDevicesLost && this.platform.is('ios')),
      )
      .subscribe(() => {
        this.areDevicesLost = false;
        void this.reopen(() => this.controller.reopenDevices());
      });
  }

  private async reopenAudio(): Promise<void> {
    await this.controller.stopAudioInput();
    await Promise.all([this.controller.chooseAudioInputDevice(), this.controller.chooseAudioOutput()]);
  }

  private record(operation: string, ...values: unknown[]): void {
    this.eventLog.record('DeviceChangeObserver', operation, ...values);
  }
}
