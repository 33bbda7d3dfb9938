/*
 * Takes a visit from opening the page to the point where the patient can join or rejoin. `prepare`
 * runs its steps strictly one after another: feature flags, notification permission, saved state,
 * background effect, devices, and then the visit itself. Whether the store's status is `Resuming`
 * after the restore decides the last step: `startResumingProcess` checks that the saved visit
 * still runs, `initializeTelehealth` reads a fresh one. Results go to the store as actions rather
 * than to the caller. Flags, saved state and devices have fallbacks, so that trouble with them
 * doesn't keep the patient out.
 */
import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  catchError,
  defer,
  delayWhen,
  filter,
  forkJoin,
  fromEvent,
  map,
  type Observable,
  of,
  startWith,
  switchMap,
  tap,
  timeout,
} from 'rxjs';
import { SessionStatusEnum } from '../../../../api/telehealth/session';
import { AppLogger } from '../../../../core/logging/app-logger';
import { StorageHelper } from '../../../../core/storage/storage-helper';
import { BackgroundModeService } from '../../devices/background-mode-service';
import { DevicePermissionService, type DevicePermissions } from '../../devices/device-permission-service';
import { readyInTime } from '../../devices/ready-in-time';
import { TelehealthFeatureFlagService } from '../../flags/telehealth-feature-flag-service';
import { retryQuestion } from '../../visits/lost-answers';
import { MeetingEventName, meetingEventSubject } from '../../visits/meeting-events';
import { SignalStrengthMonitoringService } from '../../visits/signal-strength-monitoring-service';
import { StatePersistService } from '../../visits/state-persist-service';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { statusMeanings, TelehealthSessionStatus } from '../../visits/telehealth-session-status';
import type { BackgroundEffect } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { untilVisitEnds } from '../../visits/until-visit-ends';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { VideoCodecManager } from '../connection/video-codec-manager';
import { VideoFilterService } from '../effects/video-filter-service';
import { VoiceFocusService } from '../effects/voice-focus-service';
import { TelehealthEventLog } from '../event-log/telehealth-event-log';
import { Visitor } from '../visitor/visitor';

/**
 * A saved visit is offered for rejoining only in one of these states; with any other the patient
 * leaves.
 */
const runningStatuses: readonly SessionStatusEnum[] = [SessionStatusEnum.Connected, SessionStatusEnum.Started];
/** How long a patient on the way in waits for the feature flags. */
const timeoutMs = 5000;
/**
 * Used when the permission check itself fails: the visit then goes on as if both had been denied.
 */
const noPermissions: DevicePermissions = { hasMicrophonePermission: false, hasCameraPermission: false };

/** Everything that a visit needs before the patient can go in. */
@Injectable()
export class VisitPreparation {
  private readonly visitor = inject(Visitor);
  private readonly flags = inject(TelehealthFeatureFlagService);
  private readonly permissions = inject(DevicePermissionService);
  private readonly backgroundMode = inject(BackgroundModeService);
  private readonly statePersist = inject(StatePersistService);
  private readonly signalStrength = inject(SignalStrengthMonitoringService);
  private readonly codecs = inject(VideoCodecManager);
  private readonly media = inject(MeetingMediaService);
  private readonly videoFilter = inject(VideoFilterService);
  private readonly voiceFocus = inject(VoiceFocusService);
  private readonly storage = inject(StorageHelper);
  private readonly eventLog = inject(TelehealthEventLog);
  private readonly logger = inject(AppLogger);
  private readonly destroyRef = inject(DestroyRef);
  private readonly store = inject(TelehealthStore);
  private readonly activeSession = this.store.selectSignal(TelehealthSelectors.activeSession);

  /** Fails only if the visit can't be read. Whatever else is missing, the visit goes on without it. */
  prepare(sessionId: string): Observable<unknown> {
    // `defer` makes each subscription start from the beginning, with the event log assigned to
    // this visitor before any step can fail. If the patient may not stay, the filter calls
    // `leave`, whose `false` lets nothing through: the stream completes without a value and no
    // later step runs.
    return defer(() => {
      this.eventLog.belongTo(this.visitor.id);
      return this.useFlags();
    }).pipe(
      switchMap(() => this.permissions.requestNotificationPermissionIfNeeded()),
      filter((mayStay) => mayStay || this.leave()),
      switchMap(() => this.restoreVisit()),
      tap(() => {
        // Has to follow `restoreVisit`, which may still dispatch `INIT_MEETING`; this way the
        // saved background is set after that action.
        this.restoreBackground();
      }),
      switchMap((isResumed) =>
        this.prepareDevices().pipe(
          switchMap(() =>
            isResumed
              ? this.startResumingProcess(sessionId)
              : this.initializeTelehealth(sessionId).pipe(retryQuestion()),
          ),
        ),
      ),
    );
  }

  /** Reads the visit, so that the meeting page can join, unless the provider has let the patient in already. */
  initializeTelehealth(sessionId: string): Observable<unknown> {
    // The status is checked when the answer arrives, not when the question is sent, so a patient
    // let in meanwhile isn't prepared a second time. In that case the stream completes without a
    // value.
    return this.visitor.readSession(sessionId).pipe(
      filter(() => statusMeanings[this.activeSession().status].isAtDoor),
      tap(({ status, ...session }) => {
        // `status` is split off above because the practice's status and the store's are different
        // sets of values; it must not get into the payload of `PREPARE_MEETING`.
        if (status === SessionStatusEnum.Ended) {
          this.store.dispatch(TelehealthActions.FORCED_LEAVE_MEETING());
          return;
        }
        this.store.dispatch(TelehealthActions.PREPARE_MEETING({ ...session, sessionId: session.id }));
        this.visitor.sendEvents(session.id);
      }),
    );
  }

  /**
   * Sets up the services that depend on flags, which therefore has to happen before the devices
   * are prepared.
   */
  private useFlags(): Observable<unknown> {
    // `forkJoin` answers only when all four flags are there, so one slow flag costs all of them:
    // with three answers after 200 ms and the fourth after 6 seconds, the timeout at 5000 ms
    // switches all four off, and the late answer is dropped.
    return forkJoin([
      this.flags.hasUseNoiseSuppression(),
      this.flags.hasEnableEchoReduction(),
      this.flags.hasEnableRunInBackground(),
      this.flags.hasUseVP9(),
    ]).pipe(
      timeout({ first: timeoutMs, with: () => of([false, false, false, false]) }),
      tap(([useNoiseSuppression, enableEchoReduction, enableRunInBackground, useVP9]) => {
        this.media.init(useNoiseSuppression);
        this.voiceFocus.initialize(useNoiseSuppression, enableEchoReduction);
        void this.videoFilter.initialize(); // the visit doesn't wait for it
        // May be only the fallback `false`; `runInBackground` asks for this flag again and
        // corrects it.
        this.backgroundMode.initialize(enableRunInBackground);
        this.codecs.initialize(useVP9);
      }),
    );
  }

  /**
   * Returns `false` so that it can stand directly in the filter of `prepare`.
   */
  private leave(): false {
    this.store.dispatch(TelehealthActions.LEAVE_MEETING());
    return false;
  }

  /** True when the app was closed in the middle of this visit. */
  private restoreVisit(): Observable<boolean> {
    // The result of the restore isn't used: what counts is the status that the store has
    // afterwards. So even if one of the two promises fails, a state that was already restored is
    // still resumed.
    return defer(() => {
      this.statePersist.init();
      return Promise.all([this.statePersist.restoreStateDataIfAny(), this.signalStrength.init()]);
    }).pipe(
      catchError((failure: unknown) => {
        this.logger.error('Error restoring the visit', failure);
        return of(undefined);
      }),
      map(() => this.activeSession().status === TelehealthSessionStatus.Resuming),
      tap((isResumed) => {
        // A resumed visit must skip this, since its state has just been brought back.
        if (!isResumed) this.store.dispatch(TelehealthActions.INIT_MEETING());
      }),
    );
  }

  /** Brings back the background of the last visit. */
  private restoreBackground(): void {
    // Null when nothing has been saved; the store is then left as it is.
    const backgroundEffect = this.storage.read(StorageHelper.BackgroundEffectKey) as BackgroundEffect | null;
    if (backgroundEffect) this.store.dispatch(TelehealthActions.BACKGROUND_EFFECTS({ backgroundEffect }));
  }

  private prepareDevices(): Observable<unknown> {
    // Inside `defer` an error thrown at once and a rejected promise both end in the catch below.
    return defer(() => this.permissions.checkAllPermissions()).pipe(
      catchError((failure: unknown) => {
        this.logger.error('Error asking for camera and microphone', failure);
        return of(noPermissions);
      }),
      switchMap(({ hasMicrophonePermission, hasCameraPermission }) => {
        // Not awaited, because it may last until the app is visible again or the flag arrives,
        // while the devices are needed now.
        this.runInBackground(hasMicrophonePermission);
        return readyInTime(this.media.fetchMediaDeviceInfo(hasMicrophonePermission, hasCameraPermission));
      }),
    );
  }

  /**
   * Lets the visit run in the background if the practice wants that, even when its answer comes only during the visit.
   * Waits until the patient is back in the app: Android would refuse before.
   */
  private runInBackground(hasMicrophonePermission: boolean): void {
    // `startWith` lets a page that is visible already pass at once; otherwise the first
    // `visibilitychange` that finds it visible does.
    const isInFront$ = fromEvent(document, 'visibilitychange').pipe(
      startWith(null),
      filter(() => !document.hidden),
    );
    // Unlike `useFlags` this has no timeout, so an answer after 20 seconds still counts, as long
    // as neither the visit nor the page has ended.
    this.flags
      .hasEnableRunInBackground()
      .pipe(
        delayWhen(() => isInFront$),
        untilVisitEnds(this.store),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((isOn) => {
        // Has to be repeated before `enable`, since `useFlags` may have initialized the service
        // with its fallback.
        this.backgroundMode.initialize(isOn);
        if (hasMicrophonePermission) this.backgroundMode.enable().subscribe();
      });
  }

  /** Lets the meeting page ask whether to rejoin, if the visit still runs. */
  private startResumingProcess(sessionId: string): Observable<unknown> {
    // Taken before the cleanup and the request, so that the comparison below uses the visit as it
    // was restored.
    const saved = this.activeSession();
    // Only the reading is retried, not the cleanup. The id must match as well as the status: if
    // the saved visit was A and the answer is about a running visit B, the patient leaves.
    return this.statePersist.cleanupStorage().pipe(
      switchMap(() => this.visitor.readSession(sessionId).pipe(retryQuestion())),
      map(({ id, status }) => id === saved.sessionId && runningStatuses.includes(status)),
      tap((isRunning) => {
        if (!isRunning) {
          this.leave();
          return;
        }
        // `PREPARE_MEETING` isn't dispatched on this path: the store already holds the restored
        // visit.
        meetingEventSubject.next({ eventName: MeetingEventName.resumeSession });
        this.visitor.sendEvents(sessionId);
      }),
    );
  }
}
