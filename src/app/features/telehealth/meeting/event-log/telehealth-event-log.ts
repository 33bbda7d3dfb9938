/*
 * Collects the events of a visit in two lists in `localStorage` and uploads them on a timer.
 * `belongTo` comes first, as it decides whether stored events are kept;
 * `setDefaultChimeEventAttributes` then supplies what `record` adds to each event. Every tick of
 * `sendLogsPeriodically` that finds a good signal and no lock runs one `upload`, which either
 * refills the queue or sends one batch from it. Events leave the queue only after the server has
 * answered, so a failed batch is still there for the next attempt.
 */
import { inject, Injectable } from '@angular/core';
import type { DevicePlugin } from '@capacitor/device';
import type { MeetingSessionConfiguration } from 'amazon-chime-sdk-js';
import {
  defer,
  EMPTY,
  filter,
  finalize,
  interval,
  map,
  type Observable,
  of,
  Subscription,
  switchMap,
  throwIfEmpty,
} from 'rxjs';
import { UAParser } from 'ua-parser-js';
import { TokenType } from '../../../../api/portal/sign-in';
import type { TelehealthEventRecord } from '../../../../api/telehealth/event-log';
import { EventManagementService } from '../../../../api/telehealth/event-management-service';
import type { MeetingRoom } from '../../../../api/telehealth/join';
import { minutesToMs, readDate, secondsToMs } from '../../../../base/helpers/date-helpers';
import { nativePort } from '../../../../base/native/native-port';
import { AppLogger } from '../../../../core/logging/app-logger';
import { PageLockService } from '../../../../core/requests/page-lock-service';
import { ExistingConnections } from '../../../../core/session/existing-connections';
import { TokenRefresh } from '../../../../core/session/token-refresh';
import { UserContextService } from '../../../../core/session/user-context-service';
import { isNamedEventArray, MeetingEventName } from '../../visits/meeting-events';
import { SignalStrengthMonitoringService } from '../../visits/signal-strength-monitoring-service';
import { TelehealthGuestService } from '../../visits/telehealth-guest-service';
import type { TelehealthActiveSession } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { LocalStorageService } from './local-storage-service';
import { MediaRegionService } from './media-region-service';

export const CHIME_MEETING_EVENTS_KEY = 'CHIME_MEETING_EVENTS_KEY';
export const CHIME_EVENTS_LOCAL_QUEUE = 'CHIME_EVENTS_LOCAL_QUEUE';
/**
 * Holds the person whose events the two lists contain, so that the check in `belongTo` outlasts a
 * restart of the app.
 */
const CHIME_EVENTS_OWNER = 'CHIME_EVENTS_OWNER';

const batchSize = 100;
const uploadInterval = secondsToMs(5);
const cloudWatchHistoryTimeMs = minutesToMs(5);
const lockName = 'TelehealthEventLog';

/** Failures that are sent with the meeting's recent history. */
const eventsWithHistory: readonly string[] = [
  MeetingEventName.audioInputFailed,
  MeetingEventName.videoInputFailed,
  MeetingEventName.meetingStartFailed,
  MeetingEventName.meetingFailed,
];

type EventAttributes = TelehealthEventRecord['attributes'];
type SendEvents = (logs: TelehealthEventRecord[]) => Observable<unknown>;

/**
 * 'Page' and 'opened' give 'tarnel:Page:opened'.
 */
export function telehealthEventName(component: string, operation: string): string {
  return `tarnel:${component}:${operation}`;
}

/**
 * Sends the practice what happened in a visit. New events wait on the device, move into a queue when that is empty, and
 * leave it in batches while the connection is good.
 */
@Injectable({ providedIn: 'root' })
export class TelehealthEventLog {
  private readonly store = inject(TelehealthStore);
  private readonly storage = inject(LocalStorageService);
  private readonly mediaRegion = inject(MediaRegionService);
  private readonly eventManagement = inject(EventManagementService);
  private readonly guestService = inject(TelehealthGuestService);
  private readonly userContext = inject(UserContextService);
  private readonly tokenRefresh = inject(TokenRefresh);
  private readonly signalStrength = inject(SignalStrengthMonitoringService);
  private readonly pageLock = inject(PageLockService);
  private readonly logger = inject(AppLogger);
  private readonly device = nativePort<Pick<DevicePlugin, 'getInfo'> | null>('Device', null);
  private readonly activeSession = this.store.selectSignal(TelehealthSelectors.activeSession);
  private initialChimeEventAttributes: EventAttributes | null = null;
  private nearestMediaRegion: string | null = null;
  /**
   * A closed subscription to begin with, so `stop` can be called before any upload has started.
   */
  private uploading = Subscription.EMPTY;

  constructor() {
    // There is nothing to wait for: only the timer ends, and a batch on its way finishes by
    // itself.
    inject(ExistingConnections).register(() => {
      this.stop();
      return Promise.resolve();
    });
  }

  /** Called before each visit. Drops the events of somebody else's visits. */
  belongTo(person: string): void {
    // The same person's next visit keeps the events that haven't been sent yet.
    if (this.storage.get(CHIME_EVENTS_OWNER) === person) return;
    this.stop();
    this.storage.remove(CHIME_MEETING_EVENTS_KEY);
    this.storage.remove(CHIME_EVENTS_LOCAL_QUEUE);
    this.initialChimeEventAttributes = null;
    this.storage.set(CHIME_EVENTS_OWNER, person);
  }

  /** Adds what a part of the app did in the meeting, or what happened to it. */
  record(component: string, operation: string, ...values: unknown[]): void {
    const name = telehealthEventName(component, operation);
    this.addTelehealthEventLogs(name, this.defaultChimeEventAttributes(), ...values);
  }

  addTelehealthEventLogs(name: string, attributes: EventAttributes, ...additional: unknown[]): void {
    // The history is taken out of every event and put back, shortened, only for the failures
    // listed above.
    const { meetingHistory, ...others } = attributes;
    const event: TelehealthEventRecord = {
      name,
      attributes: eventsWithHistory.includes(name)
        ? { ...others, meetingHistory: recentHistory(meetingHistory) }
        : others,
      additional,
    };
    // Reads and rewrites the whole list without waiting in between, so two events recorded one
    // after the other on this page can't overwrite each other.
    this.storage.set(CHIME_MEETING_EVENTS_KEY, [...this.stored(CHIME_MEETING_EVENTS_KEY), event]);
  }

  /** What all events share: the person, the meeting and the device. Before the first meeting, only the time. */
  defaultChimeEventAttributes(): EventAttributes {
    const { initialChimeEventAttributes: known, nearestMediaRegion } = this;
    // Spreading null adds nothing, which leaves just the time before the first meeting. The region
    // is read at each call, so an answer that comes late still reaches all later events.
    return { ...(known && { ...known, nearestMediaRegion }), timestampMs: Date.now() };
  }

  async setDefaultChimeEventAttributes(
    { meeting, attendee }: MeetingRoom,
    { meetingId, externalMeetingId }: Pick<MeetingSessionConfiguration, 'meetingId' | 'externalMeetingId'>,
  ): Promise<void> {
    // Without the native plugin `info` is undefined, and version and model come from the browser's
    // user agent. Events recorded during this wait still carry the former attributes.
    const info = await this.device?.getInfo();
    const { browser, device, os } = new UAParser().getResult();
    // A missing vendor or model leaves no stray space in `deviceName`: undefined and 'X1' are
    // joined to ' X1' and trimmed to 'X1'.
    this.initialChimeEventAttributes = {
      attendeeId: attendee.attendeeId,
      browserName: browser.name,
      browserVersion: browser.version,
      deviceName: [device.vendor, device.model].join(' ').trim(),
      osName: os.name,
      externalMeetingId,
      meetingId,
      externalUserId: attendee.externalUserId,
      meetingHistory: [],
      osVersion: info?.osVersion ?? os.version,
      deviceModel: info?.model ?? device.model,
      mediaRegion: meeting.mediaRegion,
      scheduledDuration: scheduledMinutes(this.activeSession()),
    };
  }

  /** Called before the meeting, which doesn't wait for the answer. */
  lookUpNearestRegion(): void {
    // Needs no error handler, since a failed request arrives as null.
    this.mediaRegion.findNearestAwsRegion().subscribe((region) => {
      this.nearestMediaRegion = region;
    });
  }

  /** Goes on until the patient signs out, the next visit starts or an upload fails. The next visit sends the rest. */
  sendLogsPeriodically(sessionId: string, isGuest = false, intervalMs = uploadInterval): void {
    // Bound to this visit: events left over from an earlier one go out under the new `sessionId`.
    const send: SendEvents = (logs) =>
      isGuest
        ? this.renewGuestToken().pipe(switchMap(() => this.guestService.sendEvents(sessionId, logs)))
        : this.eventManagement.v1SessionsSessionIdLogsPost(sessionId, { logs });
    // Without this the former visit's timer would go on beside the new one.
    this.stop();
    // Lock and signal are looked at again on each tick. A skipped tick isn't made up for; the next
    // one simply tries again.
    const uploading = interval(intervalMs)
      .pipe(filter(() => !this.pageLock.isLocked(lockName) && this.signalStrength.isCurrentSignalGood()))
      .subscribe(() => {
        // Passes on its own timer, so an old upload that fails late ends that one and not the next
        // visit's.
        this.upload(send, uploading);
      });
    this.uploading = uploading;
  }

  stop(): void {
    this.uploading.unsubscribe();
  }

  /** Fails once the guest has gone: a new token would replace somebody else's. */
  private renewGuestToken(): Observable<unknown> {
    // `defer` asks at each batch, not once at the start, whether the guest is still signed in. No
    // guest and a refused renewal both end as an empty stream, which becomes an error and so stops
    // the timer.
    return defer(() => (this.userContext.isGuest ? this.tokenRefresh.runAhead(TokenType.Refresh) : EMPTY)).pipe(
      filter((isRenewed) => isRenewed),
      throwIfEmpty(() => new Error('The guest has gone')),
    );
  }

  /** Runs to its end even if the periodic upload is stopped meanwhile: a batch cut short would be sent twice. */
  private upload(send: SendEvents, uploading: Subscription): void {
    // Locked before the request starts and released by `finalize` after success and failure alike;
    // otherwise no later tick could send.
    this.pageLock.lock(lockName);
    this.sliceAndSend(send)
      .pipe(finalize(() => this.pageLock.unlock(lockName)))
      .subscribe({
        next: (count) => {
          if (count > 0) this.logger.info(`Sent ${String(count)} Telehealth event logs sucessfully`);
        },
        error: (error: unknown) => {
          this.logger.error('Sending telehealth event logs unsuccessfully', error);
          // The batch is still in the queue, as it is cut off only after an answer.
          uploading.unsubscribe();
        },
      });
  }

  /** Emits how many events were sent. */
  private sliceAndSend(send: SendEvents): Observable<number> {
    return defer(() => {
      // A queue of 250 leaves in batches of 100, 100 and 50.
      const batch = this.stored(CHIME_EVENTS_LOCAL_QUEUE).slice(0, batchSize);
      if (batch.length === 0) {
        // Reached only with an empty queue, so no waiting event is overwritten. If there is
        // nothing new, the queue stays empty and the next tick comes here again.
        this.storage.set(CHIME_EVENTS_LOCAL_QUEUE, this.storage.get(CHIME_MEETING_EVENTS_KEY));
        this.storage.set(CHIME_MEETING_EVENTS_KEY, []);
        return of(0);
      }
      return send(batch).pipe(
        map(() => {
          // Relies on `send` emitting exactly once: a second value would cut off events that were
          // never sent, and none would leave the batch to be sent again. It cuts by
          // `batch.length`, and new events can't get in between, as they wait in the other list.
          this.storage.set(CHIME_EVENTS_LOCAL_QUEUE, this.stored(CHIME_EVENTS_LOCAL_QUEUE).slice(batch.length));
          return batch.length;
        }),
      );
    });
  }

  /**
   * Missing or unreadable lists count as empty, so bad data never blocks the log.
   */
  private stored(key: string): TelehealthEventRecord[] {
    return (this.storage.getObject(key, isNamedEventArray) as TelehealthEventRecord[] | undefined) ?? [];
  }
}

/**
 * Entries exactly five minutes old or without a time are dropped, and a history that is no list
 * becomes an empty one.
 */
function recentHistory(history: unknown): unknown[] {
  const since = Date.now() - cloudWatchHistoryTimeMs;
  return Array.isArray(history) ? history.filter((entry: { timestampMs: number }) => entry.timestampMs > since) : [];
}

/**
 * From 10:00 to 10:30 gives '30', and 90 seconds are rounded from 1.5 to '2'. If the times yield
 * no number, the text is empty instead of 'NaN'.
 */
function scheduledMinutes({ sessionStartTime, sessionEndTime }: TelehealthActiveSession): string {
  const minutes = (readDate(sessionEndTime).getTime() - readDate(sessionStartTime).getTime()) / minutesToMs(1);
  return isNaN(minutes) ? '' : String(Math.round(minutes));
}
