import { DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { defer, delay, firstValueFrom, map, merge, type Observable, switchMap, take } from 'rxjs';
import { AppLogger } from '../../../../core/logging/app-logger';
import { AuthService } from '../../../../core/session/auth-service';
import { retryEvent, retryQuestion } from '../../visits/lost-answers';
import { MeetingEventName, meetingEventSubject } from '../../visits/meeting-events';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthLayouts } from '../../visits/telehealth-constants';
import { TelehealthSessionStatus } from '../../visits/telehealth-session-status';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { untilVisitEnds } from '../../visits/until-visit-ends';
import { VisitNews } from '../../visits/visit-news';
import { RoomConnectionService } from '../connection/room-connection-service';
import { MeetingLayout } from '../controls/meeting-layout';
import { MeetingPageLock } from '../controls/meeting-page-lock';
import { VisitEnd } from '../end/visit-end';
import { MobileStatusMessagesService } from '../messages/mobile-status-messages-service';
import { VisitNotices } from '../messages/visit-notices';
import { Visitor } from '../visitor/visitor';
import { TranscriptionQuestion } from './transcription-question';
import { WaitingRoom } from './waiting-room';

/** Leads from the opened page into the meeting: asks the provider, or opens the waiting room, and joins. */
@Injectable()
export class WayIn {
  private readonly visitor = inject(Visitor);
  private readonly news = inject(VisitNews);
  private readonly connection = inject(RoomConnectionService);
  private readonly messages = inject(MobileStatusMessagesService);
  private readonly notices = inject(VisitNotices);
  private readonly waitingRoom = inject(WaitingRoom);
  private readonly layout = inject(MeetingLayout);
  private readonly transcription = inject(TranscriptionQuestion);
  private readonly end = inject(VisitEnd);
  private readonly auth = inject(AuthService);
  private readonly translate = inject(TranslateService);
  private readonly logger = inject(AppLogger);
  private readonly destroyRef = inject(DestroyRef);
  private readonly lock = inject(MeetingPageLock);
  private readonly store = inject(TelehealthStore);
  private readonly room = this.store.selectSignal(TelehealthSelectors.activeSession);
  private readonly sessionId = inject(ActivatedRoute).snapshot.queryParamMap.get('sessionId') ?? '';

  /** Gives the visit up if the practice can't tell whether the provider is there. */
  async start(): Promise<void> {
    if (await this.setInitialValues()) this.init();
    else this.end.giveUp(this.sessionId);
  }

  /** Goes on as far as the visit is ready. Waits while the patient is asked something, and is then called again. */
  goOn(): void {
    this.enterWhenPrepared();
    void this.presentResumeConfirmation();
  }

  joinAs(guestName: string): void {
    this.store.dispatch(TelehealthActions.UPDATE_GUEST_NAME({ guestName }));
    this.connectToSession();
  }

  /** Opens the waiting room if the provider isn't there yet. False if the practice can't tell. */
  private async setInitialValues(): Promise<boolean> {
    try {
      const answer$ = this.visitor.isProviderStarted(this.sessionId);
      const isProviderStarted = await firstValueFrom(
        this.lock.during(answer$.pipe(retryQuestion(), untilVisitEnds(this.store))),
      );
      if (!isProviderStarted) this.layout.show(TelehealthLayouts.WaitingRoom);
      return true;
    } catch (failure) {
      this.logger.error('Error when initializing Telehealth session values', failure);
      return false;
    }
  }

  private init(): void {
    this.transcription.prepare();
    meetingEventSubject
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.presentResumeConfirmation());
    this.notices.init(); // first, since joining clears and sets messages, too
    this.store
      .select(TelehealthSelectors.status)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((status) => {
        if (status === TelehealthSessionStatus.Admitted) this.processJoiningSession();
        else this.enterWhenPrepared();
      });
    this.waitingRoom.init();
  }

  private enterWhenPrepared(): void {
    if (this.room().status !== TelehealthSessionStatus.Standby || this.lock.isHeld) return;
    if (this.visitor.isReady()) this.connectToSession();
    else this.messages.clearInfoMessage();
  }

  /** Joins, or first asks the provider of a running visit. A patient who has created the visit needn't ask. */
  private connectToSession(): void {
    const isExpected = this.layout.isWaitingRoom() || this.visitor.isExpected(this.sessionId);
    if (isExpected) this.processJoiningSession();
    else this.showRequestToJoin();
  }

  /** Asks the provider, who answers through the hub. The practice's own answer may come later, or get lost. */
  private showRequestToJoin(): void {
    const request$ = defer(() => this.visitor.sendRequestJoinSession(this.room().sessionId)).pipe(retryEvent());
    this.tryStep('Error when asking to join Telehealth session', merge(request$, this.news.answered$), () => {
      this.informAboutProvider('WAITING_FOR');
      this.store.dispatch(TelehealthActions.WAITING()); // last, since the provider's answer may be there already
    });
  }

  /** Joins the meeting. A patient from the waiting room hears nobody until the provider has started. */
  private processJoiningSession(): void {
    const isWaitingRoom = this.layout.isWaitingRoom();
    const join$ = defer(() => {
      this.messages.clearAllMessages();
      if (!isWaitingRoom) {
        this.informAboutProvider('CONNECTING_YOU_TO');
        this.store.dispatch(TelehealthActions.PROVIDER_STARTED_SESSION({ providerStarted: true }));
      }
      this.store.dispatch(TelehealthActions.CONNECTING(this.room()));
      return this.visitor.joinSession(this.room().sessionId);
    }).pipe(
      switchMap((answer) => this.connection.connectToRoom(answer, !isWaitingRoom).then(() => answer)),
      delay(200),
      switchMap((answer) => this.visitor.reportStart(answer).pipe(map(() => answer))),
    );
    this.tryStep('Error when joining Telehealth session', join$, (answer) => {
      this.store.dispatch(TelehealthActions.START_MEETING(answer));
      this.messages.clearInfoMessage();
      this.welcome();
    });
  }

  /** Gives the visit up if the step fails. If the visit ends first, nothing follows the step. */
  private tryStep<T>(failureText: string, step$: Observable<T>, next: (answer: T) => void): void {
    this.lock.during(step$.pipe(take(1), untilVisitEnds(this.store))).subscribe({
      next,
      error: (failure: unknown) => {
        this.logger.error(failureText, failure);
        this.end.giveUp(this.sessionId);
      },
    });
  }

  private welcome(): void {
    if (this.layout.isWaitingRoom()) {
      this.notices.askToWait();
      this.waitingRoom.onWaitRoomChanged();
    } else {
      this.notices.sayThatVisitBegins();
      this.layout.showChosen();
    }
  }

  /** If the app was closed during the visit and the visit still runs, asks whether to rejoin. */
  private async presentResumeConfirmation(): Promise<void> {
    const isRunning = meetingEventSubject.value?.eventName === MeetingEventName.resumeSession;
    if (!isRunning || this.room().status !== TelehealthSessionStatus.Resuming || this.lock.isHeld) return;
    const answer = await this.lock.ask('telehealth.REJOIN', { backdropDismiss: false, signal: this.end.signal });
    if (answer === 'yes') {
      if (await this.setInitialValues()) this.connectToSession();
      else this.end.giveUp(this.sessionId);
    } else if (answer === 'no') {
      await this.auth.logOut(false);
      this.store.dispatch(TelehealthActions.LEAVE_MEETING());
    }
  }

  private informAboutProvider(text: string): void {
    const wordsFor = (key: string, values?: object) =>
      this.translate.instant(`telehealth.popups.${key}`, values) as string;
    const someone = this.room().providerName || wordsFor('YOUR_PROVIDER');
    this.messages.setInfoMessage(wordsFor(text, { someone }));
  }
}
