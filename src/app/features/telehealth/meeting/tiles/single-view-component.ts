/*
 * Keeps one video container in step with the visit's state. Two effects share the container, and
 * `isLocal` decides which of them acts: one follows the meeting's video tile for `attendeeId`, the
 * other the patient's camera. Both get a video element from `MeetingMediaService` under this
 * tile's `identity` and end in `show`, which plays it or empties the container. Signals read
 * directly in the effects restart them, while the work inside `untracked` does not add further
 * triggers.
 */
import {
  booleanAttribute,
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { micOffOutline } from 'ionicons/icons';
import { EnvironmentToken } from '../../../../core/config/environment';
import { statusMeanings } from '../../visits/telehealth-session-status';
import type { MediaDevice, TelehealthParticipant } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { pickDefaultVideoDevice } from '../../visits/video-devices';
import { playVideoElement } from '../../visits/video-element';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { settled } from './settled';
import { SignalStrengthComponent } from './signal-strength-component';

/** One person's picture, name and state: a participant of the meeting, or with "self-preview" the patient's own camera. */
@Component({
  selector: 'kpt-single-view',
  imports: [IonIcon, IonSpinner, SignalStrengthComponent, TranslatePipe],
  templateUrl: './single-view-component.html',
  host: {
    class: 'tile',
    '[class.rounded]': 'rounded()',
    '[class.speaking]': 'highlighted()',
  },
})
export class SingleViewComponent {
  readonly attendeeId = input<string | null>(null);
  readonly paused = input(false, { transform: booleanAttribute });
  readonly highlighted = input(false, { transform: booleanAttribute });
  readonly rounded = input(false, { transform: booleanAttribute });
  readonly smallText = input(false, { transform: booleanAttribute });
  /** A class for the name below the picture. */
  // eslint-disable-next-line @angular-eslint/no-input-rename -- stands in templates like the class that it is
  readonly textPosition = input('', { alias: 'text-position' });
  /** Keeps the word "reconnecting" clear of the top of the screen. */
  readonly paddingTop = input(false, { transform: booleanAttribute });

  private readonly media = inject(MeetingMediaService);
  private readonly translate = inject(TranslateService);
  private readonly isDebugging = inject(EnvironmentToken).featureFlags.TELEHEALTH_IN_APP_DEBUGGER;
  private readonly store = inject(TelehealthStore);
  private readonly sessionStatus = this.store.selectSignal(TelehealthSelectors.status);
  private readonly videoTileStates = this.store.selectSignal(TelehealthSelectors.videoTileStates);
  private readonly participants = settled(TelehealthSelectors.participants);
  private readonly availableDevices = settled(TelehealthSelectors.availableInputDevices);
  private readonly backgroundEffect = settled(TelehealthSelectors.backgroundEffect);
  /** Also tells that the camera was off for a moment: its old picture has ended then. */
  private readonly isCameraOn = toSignal(this.store.select(TelehealthSelectors.camera), {
    requireSync: true,
    // Makes every emission count as a change. If the camera goes off and on again before the
    // effects run, the value is true both times, and the usual comparison would leave the ended
    // picture in place.
    equal: () => false,
  });

  /** Names this tile's video element. */
  private readonly identity = crypto.randomUUID();
  private readonly container = viewChild<ElementRef<HTMLElement>>('container');
  /**
   * A plain field, not a signal, so that writing it inside the effect does not trigger anything.
   * It tells a new person from a new tile of the same person.
   */
  private shownAttendeeId: string | null = null;

  protected readonly muted = micOffOutline;
  protected readonly isLocal = computed(() => this.attendeeId() === 'self-preview');
  protected readonly participant = computed(() => (this.isLocal() ? this.findMe() : this.findParticipant()));
  protected readonly hasPicture = signal(false);
  /** Whether the picture has arrived. Followed only for debugging. */
  protected readonly status = signal<'unknown' | 'ready' | 'notready'>('unknown');

  /**
   * True while the parent pauses the tile or once the session's status ends the visit. Both
   * effects then empty the container.
   */
  private readonly isOff = computed(() => this.paused() || statusMeanings[this.sessionStatus()].endsVisit);
  private readonly tile = computed(() =>
    this.videoTileStates().data.find(({ boundAttendeeId }) => boundAttendeeId === this.attendeeId()),
  );
  /**
   * Narrowed to the number, so that a new tile object with the same id does not run the effect
   * again. The paused flag below is narrowed for the same reason.
   */
  private readonly tileId = computed(() => this.tile()?.tileId);
  private readonly isPausedByMeeting = computed(() => this.tile()?.paused);
  private readonly camera = computed(() => pickDefaultVideoDevice(this.availableDevices()));

  constructor() {
    effect(() => {
      // Undefined until the template has rendered the container. Since `viewChild` is a signal,
      // the effect runs again when it appears.
      const container = this.container()?.nativeElement;
      if (container && !this.isLocal()) this.showParticipant(container);
    });
    effect(() => {
      const container = this.container()?.nativeElement;
      if (container && this.isLocal()) this.showOwnCamera(container);
    });
  }

  private findParticipant(): TelehealthParticipant | undefined {
    return this.participants().data.find(({ attendeeId }) => attendeeId === this.attendeeId());
  }

  /** The list of participants is empty before the meeting. */
  private findMe(): Pick<TelehealthParticipant, 'name' | 'isLocal' | 'isMuted' | 'isReconnecting'> {
    const name = this.translate.instant('telehealth.ME') as string;
    return this.participants().data.find(({ isLocal }) => isLocal) ?? { name, isLocal: true, isMuted: false };
  }

  private showParticipant(container: HTMLElement): void {
    const attendeeId = this.attendeeId();
    const isSomebodyElse = attendeeId !== this.shownAttendeeId;
    this.shownAttendeeId = attendeeId;
    // Somebody else's old picture has to go before the checks below return, or it would stand
    // above the new name while their video is missing or paused.
    if (isSomebodyElse || this.isOff() || this.tileId() === undefined) this.show(null, container);
    if (!attendeeId || this.isOff() || this.tileId() === undefined) return;
    if (this.isPausedByMeeting()) return; // the last picture stays until the connection is better
    untracked(() => {
      // Goes before `startVideoStream`, which receives only the identity and not the container.
      this.media.connectRemoteGuestUser(this.identity, attendeeId, container);
      this.media.startVideoStream(this.identity, isSomebodyElse).subscribe((video) => {
        this.show(video, container);
      });
    });
  }

  private showOwnCamera(container: HTMLElement): void {
    this.backgroundEffect(); // read, so that a change runs this again
    // Read here and not inside `untracked`, so that choosing another camera starts the preview
    // again.
    const camera = this.camera();
    if (!this.isCameraOn() || this.isOff()) {
      this.show(null, container);
      return;
    }
    void untracked(() => this.startOwnCamera(camera, container));
  }

  /**
   * Runs inside `untracked` up to the `await`, so reading the session's status here does not make
   * the effect depend on it. The effect still stops the picture at the end of the visit, through
   * `isOff`.
   */
  private async startOwnCamera(camera: MediaDevice | null, container: HTMLElement): Promise<void> {
    // Ignores failures: `AudioVideoController` has told the patient of them.
    const video = await this.media
      .startVideoInputPreviewStream(camera, container, this.sessionStatus(), this.identity)
      .catch(() => null);
    // Asks again because the state may have changed during the `await`. If the patient turns the
    // camera off while it is starting, the effect has already emptied the container, and the late
    // video must not count as a picture. A failed start arrives here as null and empties it, too.
    this.show(this.isCameraOn() && !this.isOff() ? video : null, container);
  }

  /**
   * Does not insert the video itself: the media service was given the container for that. Null
   * removes whatever the container holds.
   */
  private show(video: HTMLVideoElement | null, container: HTMLElement): void {
    this.hasPicture.set(!!video);
    this.status.set('unknown');
    if (video) void playVideoElement(video);
    else container.replaceChildren();
    if (video && this.isDebugging) this.watchReadiness(video);
  }

  private watchReadiness(video: HTMLVideoElement): void {
    this.status.set(video.readyState === HTMLMediaElement.HAVE_ENOUGH_DATA ? 'ready' : 'notready');
    // Assigned as a property, so that showing the same element again replaces the handler instead
    // of adding a second one.
    video.oncanplay = () => {
      this.status.set('ready');
    };
  }
}
