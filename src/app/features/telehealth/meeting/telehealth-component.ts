import { Component, DestroyRef, inject, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, RouterOutlet } from '@angular/router';
import type { ScreenOrientationPlugin } from '@capacitor/screen-orientation';
import type { KeepAwakePlugin } from '@capacitor-community/keep-awake';
import { Platform } from '@ionic/angular/platform';
import {
  defer,
  exhaustAll,
  filter,
  fromEvent,
  map,
  merge,
  type Observable,
  pairwise,
  startWith,
  switchMap,
  take,
  tap,
  timer,
} from 'rxjs';
import { appReturns$ } from '../../../base/helpers/app-returns';
import { nativePort } from '../../../base/native/native-port';
import { IdleService } from '../../../core/idle/idle-service';
import { AppLogger } from '../../../core/logging/app-logger';
import { BackgroundModeService } from '../devices/background-mode-service';
import { reopenConnection, retryForAMinute } from '../realtime/reconnect-policy';
import { clearMeetingEvents } from '../visits/meeting-events';
import { PatientTelehealthSessionService } from '../visits/patient-telehealth-session-service';
import { TelehealthActions } from '../visits/telehealth-actions';
import { TelehealthRealtimeNotificationService } from '../visits/telehealth-realtime-notification-service';
import { statusMeanings, TelehealthSessionStatus } from '../visits/telehealth-session-status';
import { TelehealthSelectors, TelehealthStore } from '../visits/telehealth-store';
import { untilVisitEnds } from '../visits/until-visit-ends';
import { VisitNews } from '../visits/visit-news';
import { VisitEnd } from './end/visit-end';
import { TelehealthEventLog } from './event-log/telehealth-event-log';
import { MobileStatusMessagesService } from './messages/mobile-status-messages-service';
import { GuestVisitor } from './visitor/guest-visitor';
import { PatientVisitor } from './visitor/patient-visitor';
import { Visitor } from './visitor/visitor';
import { VisitPreparation } from './way-in/visit-preparation';
import { WaitingRoomRefresh } from './way-in/waiting-room-refresh';
import { WhiteboardTelehealthService } from './whiteboard/whiteboard-telehealth-service';

function whoVisits(): Visitor {
  const { isGuest } = inject(ActivatedRoute).snapshot.data;
  return inject<Visitor>(isGuest ? GuestVisitor : PatientVisitor);
}

/** Runs one visit on this phone, from opening its address to the return home. `TelehealthMeetingPage` shows it. */
@Component({
  selector: 'kpt-telehealth',
  host: { class: 'ion-page' },
  imports: [RouterOutlet],
  providers: [
    GuestVisitor,
    MobileStatusMessagesService,
    PatientVisitor,
    VisitEnd,
    VisitPreparation,
    { provide: Visitor, useFactory: whoVisits },
  ],
  // Not in `ionViewDidLeave`: Ionic calls that only when somebody sees the next page, which may be hours later.
  template: '<router-outlet (deactivate)="idle.endPause()" />',
})
export class TelehealthComponent implements OnInit {
  private readonly visitor = inject(Visitor);
  private readonly preparation = inject(VisitPreparation);
  private readonly news = inject(VisitNews);
  private readonly waitingRoom = inject(WaitingRoomRefresh);
  private readonly end = inject(VisitEnd);
  private readonly sessions = inject(PatientTelehealthSessionService);
  private readonly messages = inject(MobileStatusMessagesService);
  private readonly hub = inject(TelehealthRealtimeNotificationService);
  private readonly eventLog = inject(TelehealthEventLog);
  private readonly whiteboard = inject(WhiteboardTelehealthService);
  private readonly backgroundMode = inject(BackgroundModeService);
  protected readonly idle = inject(IdleService);
  private readonly platform = inject(Platform);
  private readonly logger = inject(AppLogger);
  private readonly destroyRef = inject(DestroyRef);
  private readonly store = inject(TelehealthStore);
  private readonly activeSession = this.store.selectSignal(TelehealthSelectors.activeSession);
  private readonly status$ = this.store.select(TelehealthSelectors.status);
  private readonly phone = nativePort<Pick<KeepAwakePlugin, 'keepAwake' | 'allowSleep'> | null>('KeepAwake', null);
  private readonly screen = nativePort<Pick<ScreenOrientationPlugin, 'lock'> | null>('ScreenOrientation', null);

  readonly sessionId = inject(ActivatedRoute).snapshot.queryParamMap.get('sessionId') ?? '';

  constructor() {
    this.destroyRef.onDestroy(() => {
      this.releasePhone();
      void this.end.disconnect();
      this.whiteboard.deactivate(); // drops the drawings: the next visit may be with others
      clearMeetingEvents(); // the meeting reports its end only after `disconnect`
    });
  }

  ngOnInit(): void {
    // Gives the patient an hour to get in before the sign-out: the screen stays on, and others may find the phone.
    this.idle.pause();
    void this.phone?.keepAwake();
    this.messages.configure({ ishost: false });
    this.messages.init();
    this.eventLog.lookUpNearestRegion();
    this.followStatus();
    this.followHub();
    this.prepareVisit();
  }

  ionViewDidLeave(): void {
    void this.screen?.lock({ orientation: 'portrait' });
    this.end.isPageLeft = true;
    if (this.end.isAgreed) this.store.dispatch(TelehealthActions.LEAVE_MEETING());
    this.store.dispatch(TelehealthActions.INIT_MEETING()); // only in this state the next visit is announced
  }

  private followStatus(): void {
    const hasEntered$ = this.status$.pipe(filter((status) => status === TelehealthSessionStatus.Started));
    this.duringVisit(
      hasEntered$.pipe(switchMap(() => this.waitingRoom.setupInitWaitRoomChat(this.activeSession().sessionId))),
    ).subscribe();
    // Keeps the patient signed in, however long the visit takes, but not on a device that sleeps: there no minute passes.
    this.duringVisit(hasEntered$.pipe(switchMap(() => timer(0, 60_000)))).subscribe(() => {
      this.idle.pause();
    });
    this.duringVisit(this.store.select(TelehealthSelectors.waitRoom))
      .pipe(filter(({ providerStarted }) => providerStarted))
      .subscribe(() => {
        this.sessions.knownSessionId = this.sessionId;
        this.end.hasProviderStarted = true;
      });
    // Ends the visit once, though the meeting and the hub may both report its end.
    this.status$
      .pipe(
        pairwise(),
        filter(([, status]) => statusMeanings[status].endsVisit),
        take(1),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(([before]) => {
        this.releasePhone(); // now, since the page may stay for long
        void this.end.endMeeting(this.sessionId, this.activeSession(), before);
      });
  }

  /** Lets the phone sleep, and removes the notification that a visit runs. */
  private releasePhone(): void {
    void this.phone?.allowSleep();
    this.backgroundMode.disable().subscribe();
  }

  private followHub(): void {
    // The visit goes on without the hub meanwhile.
    const openConnection$ = defer(this.openConnection).pipe(retryForAMinute());
    const returns$ = merge(this.platform.resume, appReturns$, fromEvent(window, 'online'));
    this.duringVisit(
      returns$.pipe(
        startWith(null),
        switchMap(() => openConnection$),
      ),
    ).subscribe();
    this.duringVisit(reopenConnection(this.openConnection)).subscribe();
    this.duringVisit(this.news.changes$(this.sessionId)).subscribe((change) => {
      this.store.dispatch(change);
    });
  }

  /** Connects to the hub, which refuses an old token. Any request to the practice renews the token for the next try. */
  private readonly openConnection = () =>
    this.hub.openConnection().catch((failure: unknown) => {
      this.visitor.readSession(this.sessionId).subscribe({ error: () => undefined }); // only for the token
      throw failure;
    });

  private prepareVisit(): void {
    const again$ = this.preparation.initializeTelehealth(this.sessionId).pipe(
      tap({
        error: (failure: unknown) => {
          this.logger.warn('Error preparing Telehealth session again', failure);
        },
      }),
      retryForAMinute(), // nothing else would try again
    );
    const preparations$ = this.news.mayHaveChanged$(this.sessionId).pipe(
      map(() => again$),
      startWith(this.preparation.prepare(this.sessionId)),
      exhaustAll(), // ignores news while a preparation runs
    );
    this.duringVisit(preparations$).subscribe({
      error: (failure: unknown) => {
        this.logger.error('Error preparing Telehealth session', failure);
        this.end.giveUp(this.sessionId);
      },
    });
  }

  private duringVisit<T>(stream$: Observable<T>): Observable<T> {
    return stream$.pipe(untilVisitEnds(this.store), takeUntilDestroyed(this.destroyRef));
  }
}
