import { inject, Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { DataMessageTopic } from '../../visits/data-message-topic';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import type { WhiteboardShape } from '../../visits/whiteboard-shape';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { AudioVideoController } from '../devices/audio-video-controller';

const lifetimeMs = 10_000;

/** Carries drawings between the participants, and keeps those that come while no board is open. */
@Injectable({ providedIn: 'root' })
export class WhiteboardTelehealthService {
  private readonly controller = inject(AudioVideoController);
  private readonly chimeService = inject(MeetingMediaService);

  readonly whiteboardData$ = new BehaviorSubject<readonly WhiteboardShape[]>([]);
  /** Whether a board is open. */
  isActive = false;

  constructor() {
    inject(TelehealthStore)
      .select(TelehealthSelectors.whiteboardData)
      .subscribe(({ data }) => {
        this.receive(data);
      });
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

  sendWhiteboardData(shapes: readonly WhiteboardShape[]): void {
    this.controller.sendDataMessage(DataMessageTopic.whiteboardData, shapes, lifetimeMs);
  }

  /** What others send may be anything. */
  private receive(data: unknown): void {
    if (!Array.isArray(data)) return;
    const shapes = structuredClone(data) as WhiteboardShape[]; // the store's own must not change
    this.whiteboardData$.next(this.isActive ? shapes : [...this.whiteboardData$.value, ...shapes]);
  }
}
