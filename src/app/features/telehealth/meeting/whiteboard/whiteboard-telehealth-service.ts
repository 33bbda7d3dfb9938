import { inject, Injectable } from '@angular/core';
import {
  BehaviorSubject,
  concatMap,
  distinctUntilChanged,
  EMPTY,
  map,
  type Observable,
  Subject,
  switchMap,
  timer,
} from 'rxjs';
import { DataMessageTopic } from '../../visits/data-message-topic';
import { defaultMeetingConfiguration } from '../../visits/meeting-configuration';
import { statusMeanings } from '../../visits/telehealth-session-status';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import type { WhiteboardShape } from '../../visits/whiteboard-shape';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { AudioVideoController } from '../devices/audio-video-controller';

const lifetimeMs = 10_000;
/** The pause between two messages: the meeting service drops those that come faster. */
const betweenMessagesMs = 1000 / defaultMeetingConfiguration().messagePerSecond;

/** Carries drawings between the participants, and keeps those that come while no board is open. */
@Injectable({ providedIn: 'root' })
export class WhiteboardTelehealthService {
  private readonly controller = inject(AudioVideoController);
  private readonly chimeService = inject(MeetingMediaService);

  private readonly outgoing$ = new Subject<readonly WhiteboardShape[]>();

  readonly whiteboardData$ = new BehaviorSubject<readonly WhiteboardShape[]>([]);
  /** Whether a board is open. */
  isActive = false;

  constructor() {
    const store = inject(TelehealthStore);
    store.select(TelehealthSelectors.whiteboardData).subscribe(({ data }) => {
      this.receive(data);
    });
    // Drops what still waits to be sent when the visit ends.
    store
      .select(TelehealthSelectors.status)
      .pipe(
        map((status) => statusMeanings[status].endsVisit),
        distinctUntilChanged(),
        switchMap((isOver) => (isOver ? EMPTY : this.outgoing$.pipe(concatMap((shapes) => this.send(shapes))))),
      )
      .subscribe();
  }

  /** The patient's own. */
  get attendeeId(): string {
    return this.chimeService.attendeeId ?? '';
  }

  init(): void {
    this.isActive = false;
  }

  activate(): void {
    this.isActive = true;
  }

  /** Forgets the drawings, too: the next board is a new one. */
  deactivate(): void {
    this.whiteboardData$.next([]);
    this.isActive = false;
  }

  /** Sends shapes in order, and no faster than the meeting takes them. */
  sendWhiteboardData(shapes: readonly WhiteboardShape[]): void {
    this.outgoing$.next(shapes);
  }

  /** Completes when the next message may follow. */
  private send(shapes: readonly WhiteboardShape[]): Observable<unknown> {
    this.controller.sendDataMessage(DataMessageTopic.whiteboardData, shapes, lifetimeMs);
    return timer(betweenMessagesMs);
  }

  /** Skips what is no list: others may send anything. */
  private receive(data: unknown): void {
    if (!Array.isArray(data)) return;
    const shapes = structuredClone(data) as WhiteboardShape[]; // a copy: the store's own must not change
    this.whiteboardData$.next(this.isActive ? shapes : [...this.whiteboardData$.value, ...shapes]);
  }
}
