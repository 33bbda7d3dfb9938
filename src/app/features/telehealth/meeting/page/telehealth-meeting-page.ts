import { Component, computed, DestroyRef, inject, type OnInit, signal, ViewEncapsulation } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { Capacitor } from '@capacitor/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonPopover } from '@ionic/angular/ion-popover';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { chatbubbleEllipsesOutline, ellipse, exitOutline, gridOutline, personOutline } from 'ionicons/icons';
import {
  auditTime,
  debounce,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  map,
  type Observable,
  of,
  pairwise,
  timer,
} from 'rxjs';
import { InlineOverlay } from '../../../../base/feedback/inline-overlay';
import { appReturns$ } from '../../../../base/helpers/app-returns';
import { exclusive } from '../../../../base/helpers/exclusive';
import { EnvironmentToken } from '../../../../core/config/environment';
import { AppLogger } from '../../../../core/logging/app-logger';
import { AuthService } from '../../../../core/session/auth-service';
import { UserContextService } from '../../../../core/session/user-context-service';
import { GuestFooterComponent } from '../../guest/guest-footer-component';
import { GuestPreviewComponent } from '../../guest/guest-preview-component';
import { retryQuestion } from '../../visits/lost-answers';
import { MeetingEventName, meetingEventSubject } from '../../visits/meeting-events';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { PreferencesKeyEnum, TelehealthLayouts } from '../../visits/telehealth-constants';
import { statusMeanings, TelehealthSessionStatus } from '../../visits/telehealth-session-status';
import type { MeetingMenu, TelehealthState } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { MeetingChat } from '../chat/meeting-chat';
import { NewMessageComponent } from '../chat/new-message-component';
import { TranscriptionQuestion } from '../consent/transcription-question';
import { AudioVideoController } from '../devices/audio-video-controller';
import { VisitEnd } from '../end/visit-end';
import { MobileStatusMessagesService } from '../messages/mobile-status-messages-service';
import { StatusMessagesComponent } from '../messages/status-messages-component';
import { AudioButtonComponent } from '../microphone/audio-button-component';
import { AudioButtonSwitch } from '../microphone/audio-button-switch';
import { MicrophoneNoticeComponent } from '../microphone/microphone-notice-component';
import { MoreButtonComponent } from '../more-menu/more-button-component';
import { MoreMenu } from '../more-menu/more-menu';
import { MoreMenuComponent } from '../more-menu/more-menu-component';
import { GalleryModeComponent } from '../tiles/gallery-mode-component';
import { SharingModeComponent } from '../tiles/sharing-mode-component';
import { SingleViewComponent } from '../tiles/single-view-component';
import { SpeakerModeComponent } from '../tiles/speaker-mode-component';
import { SpotlightModeComponent } from '../tiles/spotlight-mode-component';
import { untilVisitEnds } from '../until-visit-ends';
import { Visitor } from '../visitor';
import { WaitingRoomComponent } from '../way-in/waiting-room-component';
import { WaitingRoomTimeout } from '../way-in/waiting-room-timeout';
import { WayIn } from '../way-in/way-in';
import { WhiteboardTelehealthService } from '../whiteboard/whiteboard-telehealth-service';
import { DeviceButtonsComponent } from './device-buttons-component';
import { MeetingControls } from './meeting-controls';
import { MeetingDebuggerComponent } from './meeting-debugger-component';
import { MeetingLayout } from './meeting-layout';
import { MeetingPageLock } from './meeting-page-lock';
import { ViewMenuComponent } from './view-menu-component';

const noticeMs = 3000;
const hintMs = 8000;
/** The layouts with the patient's own picture in a corner. */
const layoutsWithSelf: readonly TelehealthLayouts[] = [
  TelehealthLayouts.Speaker,
  TelehealthLayouts.Spotlight,
  TelehealthLayouts.Sharing,
];

/**
 * Whether this person is in a visit without its provider, who has left it or dropped out. It goes on for patients who
 * came through the waiting room, and for whoever is let in meanwhile.
 */
function isProviderAway({ activeSession, waitRoom, participants }: TelehealthState): boolean {
  const isIn = activeSession.status === TelehealthSessionStatus.Started && waitRoom.providerStarted;
  return isIn && !participants.data.some(({ type }) => type === 'Provider');
}

/** The page of a visit: joining, the waiting room, the meeting. `TelehealthComponent` around it ends the visit. */
@Component({
  selector: 'kpt-telehealth-meeting-page',
  host: { class: 'ion-page visit' },
  // Lets touches through the bar to what is below, except on its button.
  styles: '#visit-bar { pointer-events: none; } #visit-view { pointer-events: auto; }',
  templateUrl: './telehealth-meeting-page.html',
  styleUrl: './telehealth-meeting-page.css',
  encapsulation: ViewEncapsulation.None, // the styles also hold for sheets and menus outside the page
  providers: [
    AudioButtonSwitch,
    MeetingChat,
    MeetingControls,
    MeetingLayout,
    MeetingPageLock,
    MoreMenu,
    TranscriptionQuestion,
    WaitingRoomTimeout,
    WayIn,
  ],
  imports: [
    AudioButtonComponent,
    DeviceButtonsComponent,
    GalleryModeComponent,
    GuestFooterComponent,
    GuestPreviewComponent,
    InlineOverlay,
    IonButton,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonPopover,
    MeetingDebuggerComponent,
    MicrophoneNoticeComponent,
    MoreButtonComponent,
    MoreMenuComponent,
    NewMessageComponent,
    SharingModeComponent,
    SingleViewComponent,
    SpeakerModeComponent,
    SpotlightModeComponent,
    StatusMessagesComponent,
    TranslatePipe,
    ViewMenuComponent,
    WaitingRoomComponent,
  ],
})
export class TelehealthMeetingPage implements OnInit {
  private readonly visitor = inject(Visitor);
  private readonly controller = inject(AudioVideoController);
  private readonly messages = inject(MobileStatusMessagesService);
  private readonly wayIn = inject(WayIn);
  private readonly timeout = inject(WaitingRoomTimeout);
  private readonly auth = inject(AuthService);
  private readonly userContext = inject(UserContextService);
  private readonly translate = inject(TranslateService);
  private readonly logger = inject(AppLogger);
  private readonly destroyRef = inject(DestroyRef);
  private readonly store = inject(TelehealthStore);
  private readonly sessionStatus = this.store.selectSignal(TelehealthSelectors.status);
  private readonly waitRoom = this.store.selectSignal(TelehealthSelectors.waitRoom);
  private readonly remotePreferences = this.store.selectSignal(TelehealthSelectors.remotePreferences);
  private readonly isSpotlightMine = this.store.selectSignal(TelehealthSelectors.isSpotlightMine);
  private readonly lock = inject(MeetingPageLock);
  private readonly whiteboard = inject(WhiteboardTelehealthService);
  private readonly end = inject(VisitEnd);
  /** The open question whether to leave. */
  private question: Promise<string | undefined> | undefined;
  /** Whether the page asks the patient to wait for a provider who is away. */
  private isWaitingAgain = false;

  readonly sessionId = inject(ActivatedRoute).snapshot.queryParamMap.get('sessionId') ?? '';
  readonly showMenuBar = signal(true);

  protected readonly layout = inject(MeetingLayout);
  protected readonly controls = inject(MeetingControls);
  protected readonly chat = inject(MeetingChat);
  protected readonly transcription = inject(TranscriptionQuestion);
  protected readonly audioButton = inject(AudioButtonSwitch);
  protected readonly moreMenu = inject(MoreMenu);
  protected readonly menu = this.store.selectSignal(TelehealthSelectors.menu);
  protected readonly debugEnabled = inject(EnvironmentToken).featureFlags.TELEHEALTH_IN_APP_DEBUGGER;
  protected readonly leaveIcon = exitOutline;
  protected readonly transcriptionInProgressIcon = ellipse;
  protected readonly chatIcon = chatbubbleEllipsesOutline;
  private readonly hint$ = toObservable(this.controls.hint);
  /** Whether a tap draws instead of hiding the controls. */
  private readonly isDrawing = computed(
    () =>
      this.layout.layoutMode() === TelehealthLayouts.Sharing &&
      this.remotePreferences()[PreferencesKeyEnum.DrawOnWhiteboard],
  );
  /** Whether the controls can be seen and touched. Screen readers and the Tab key always find them. */
  protected readonly areControlsShown = computed(
    () => this.showMenuBar() || this.isDrawing() || this.isInformationShown(),
  );
  protected readonly viewIcon = computed(() =>
    this.layout.layoutMode() === TelehealthLayouts.Gallery ? personOutline : gridOutline,
  );
  protected readonly isSelfShown = computed(() => {
    const layout = this.layout.layoutMode();
    const isOnWholeScreen = layout === TelehealthLayouts.Spotlight && this.isSpotlightMine();
    return layoutsWithSelf.includes(layout) && !this.menu().hideSelf && !isOnWholeScreen;
  });
  protected readonly isPreview = computed(
    () => this.visitor.hasPreview && this.layout.layoutMode() === TelehealthLayouts.Preview,
  );
  protected readonly isInformationShown = computed(() => this.messages.currentStatusMessage()?.type === 'info');
  /** Whether the page shows what new chat messages say, which screen readers then read out. */
  protected readonly areMessagesShown = computed(
    () => this.chat.enableChatButtonRelocation() && this.layout.isInMeeting() && !this.isInformationShown(),
  );
  /** The key of what only screen readers say. Everybody else sees the field, or the dot that marks a new message. */
  protected readonly announcement = computed(() => {
    if (this.isPreview() && !this.isInformationShown()) return 'telehealth.guest.TYPE_IN_YOUR_NAME';
    return this.chat.newMessage() && !this.areMessagesShown() ? 'telehealth.NEW_MESSAGES' : '';
  });
  protected readonly isVisitOver = computed(() => statusMeanings[this.sessionStatus()].endsVisit);
  protected readonly areControlsLocked = computed(() => this.lock.screenLocked() || this.messages.isReconnecting());
  protected readonly areDevicesLocked = computed(
    () => this.layout.isWaitingRoom() || this.areControlsLocked() || !this.menu().sessionReady,
  );
  protected readonly isChatButtonShown = computed(() =>
    this.layout.isWaitingRoom() ? this.chat.showChatbox() : !this.chat.enableChatButtonRelocation(),
  );

  ngOnInit(): void {
    this.whiteboard.init();
    this.messages.showDefaultLoadingPage();
    this.lock.reset();
    void this.start();
  }

  // ---------- joining ----------

  private async start(): Promise<void> {
    if (await this.setInitialValues()) this.init();
    else this.end.giveUp(this.sessionId);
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
    this.follow(meetingEventSubject, () => void this.presentResumeConfirmation());
    this.follow(
      meetingEventSubject.pipe(filter((event) => event?.eventName === MeetingEventName.meetingReconnected)),
      () => {
        if (this.layout.isWaitingRoom() || this.isWaitingAgain) this.askToWait();
      },
    );
    this.follow(this.store.select(TelehealthSelectors.activeSession), ({ status }) => {
      this.onActiveSessionChanged(status);
    });
    this.follow(this.store.select(TelehealthSelectors.status), () => {
      this.enterWhenPrepared();
    });
    this.follow(this.store.select(TelehealthSelectors.waitRoom), () => {
      this.onWaitRoomChanged();
    });
    // Keeps the hint in step with the buttons: a patient who taps the first one again would be muted.
    this.follow(this.hint$.pipe(pairwise()), ([hint]) => {
      if (hint && this.messages.warningMessage() === this.text(hint)) this.sayThatVisitBegins();
    });
    this.follow(appReturns$, () => {
      this.remindMuted();
    });
    const isProviderAway$ = this.store.select(TelehealthSelectors.state).pipe(
      map(isProviderAway),
      distinctUntilChanged(),
      debounce((isAway) => (isAway ? timer(noticeMs) : of(null))), // leaves time to read the visit's first notice
    );
    this.follow(isProviderAway$, (isAway) => {
      this.onProviderLeftOrCame(isAway);
    });
    this.follow(this.store.select(TelehealthSelectors.menu).pipe(auditTime(500)), (menu) => {
      this.onMenuChanged(menu);
    });
  }

  private enterWhenPrepared(): void {
    if (this.sessionStatus() !== TelehealthSessionStatus.Standby || this.lock.isHeld) return;
    if (this.visitor.isReady()) this.connectToSession();
    else this.messages.clearInfoMessage();
  }

  protected joinAs(guestName: string): void {
    this.store.dispatch(TelehealthActions.UPDATE_GUEST_NAME({ guestName }));
    this.connectToSession();
  }

  /** Joins, or first asks the provider of a running visit. A patient who has created the visit needn't ask. */
  private connectToSession(): void {
    const isExpected = this.layout.isWaitingRoom() || this.visitor.isExpected(this.sessionId);
    if (isExpected) this.processJoiningSession();
    else this.showRequestToJoin();
  }

  private showRequestToJoin(): void {
    this.wayIn.showRequestToJoin().subscribe({
      error: (failure: unknown) => {
        this.logger.error('Error when asking to join Telehealth session', failure);
        this.end.giveUp(this.sessionId);
      },
    });
  }

  private processJoiningSession(): void {
    this.wayIn.processJoiningSession(this.layout.isWaitingRoom()).subscribe({
      next: () => {
        this.welcome();
      },
      error: (failure: unknown) => {
        this.logger.error('Error when joining Telehealth session', failure);
        this.end.giveUp(this.sessionId);
      },
    });
  }

  private welcome(): void {
    if (this.layout.isWaitingRoom()) {
      this.askToWait();
      this.onWaitRoomChanged();
    } else {
      this.sayThatVisitBegins();
      this.layout.showChosen();
    }
  }

  /** Takes the place of the waiting room's message, but not of the one that says that the connection is lost. */
  private sayThatVisitBegins(): void {
    if (this.messages.isReconnecting()) return;
    const hint = this.controls.hint();
    // Only the app turns the camera off when the patient leaves it.
    const notice = Capacitor.isNativePlatform() ? 'HEADS_UP_NAVIGATION_AWAY' : 'HEADS_UP_IN_VISIT';
    this.messages.setWarningMessage(this.text(hint ?? notice), false, hint ? hintMs : noticeMs);
  }

  /** Tells patients who come back how to be heard: the app mutes them when they leave it, and they may have missed it. */
  private remindMuted(): void {
    const hint = this.controls.hint();
    if (!hint || hint === 'TURN_ON_CAMERA' || !this.layout.isInMeeting()) return;
    const message = this.messages.currentStatusMessage()?.message;
    if (message && message !== this.text(hint)) return;
    this.showMenuBar.set(true);
    this.sayThatVisitBegins();
  }

  private askToWait(): void {
    if (this.messages.isReconnecting()) return; // asks once the connection is back
    this.messages.setWarningMessage(this.text(this.isWaitingAgain ? 'PROVIDER_AWAY' : 'WELCOME_YOUR_PROVIDER'));
  }

  /** Ends the wait once the patient is connected and the provider has started, in any order. */
  private onWaitRoomChanged(): void {
    const isConnected = this.sessionStatus() === TelehealthSessionStatus.Started;
    if (!isConnected || !this.waitRoom().providerStarted || this.controller.isAudioElementBound) return;
    void this.controller.bindAudioElement();
    this.sayThatVisitBegins();
    // Not if the spotlight has replaced the waiting room already.
    if (this.layout.isWaitingRoom()) this.layout.showChosen();
  }

  /** Asks the patient to wait again until the provider is back. */
  private onProviderLeftOrCame(isAway: boolean): void {
    if (this.isWaitingAgain) this.messages.clearWarningMessage();
    this.isWaitingAgain = isAway;
    if (isAway) this.askToWait();
  }

  // ---------- in the visit ----------

  private onActiveSessionChanged(status: TelehealthSessionStatus): void {
    this.messages.clearWarningMessage();
    switch (status) {
      case TelehealthSessionStatus.Admitted:
        this.processJoiningSession();
        break;
      case TelehealthSessionStatus.Denied:
        this.messages.setInfoMessage(this.text('ACCESS_DENIED'), this.text('SORRY_YOU_WERE_DENIED'));
        break;
      case TelehealthSessionStatus.ForcedEnded:
      case TelehealthSessionStatus.Kicked:
        this.messages.showDefaultLoadingPage();
        break;
      case TelehealthSessionStatus.Timeout:
        this.messages.setInfoMessage(this.text('THANK_YOU_FOR_ATTENDING'), this.text('YOU_WILL_BE_BROUGHT'));
        break;
    }
  }

  private onMenuChanged({ sessionReady }: MeetingMenu): void {
    if (sessionReady) this.timeout.scheduleToEndWaitingRoomAutomatically(this.layout.isWaitingRoom);
  }

  /** The controls stay until the visit begins, and while the patient draws. */
  protected toggleShowMenuBar(): void {
    const areControlsNeeded = this.isInformationShown() || !this.layout.isInMeeting() || this.isDrawing();
    if (!areControlsNeeded) this.showMenuBar.update((isShown) => !isShown);
  }

  // ---------- leaving ----------

  /** Also ends a join that is under way. */
  protected readonly leaveSession = exclusive(async () => {
    if (!(await this.askToLeave())) return;
    this.messages.showDefaultLoadingPage();
    this.processLeaving();
  });

  /** Asks before a link or the browser's Back leads out of the visit, unless it is over or the patient signed out. */
  async mayBeLeft(): Promise<boolean> {
    if (this.isVisitOver() || !this.userContext.token) return true;
    const isUnseen = this.isPreview() && !this.isInformationShown();
    this.end.isAgreed = isUnseen || (await this.askToLeave());
    return this.end.isAgreed;
  }

  private async askToLeave(): Promise<boolean> {
    this.question ??= this.lock.ask('telehealth.ARE_YOU_SURE_LEAVE', { signal: this.end.signal }).finally(() => {
      this.question = undefined;
    });
    if ((await this.question) === 'yes') return true;
    // The visit may have become ready while the question was open.
    this.enterWhenPrepared();
    void this.presentResumeConfirmation();
    return false;
  }

  /** Asks nothing: nobody has seen the guest yet. */
  protected onClickToLeaveImmediately(): void {
    this.messages.showDefaultLoadingPage();
    this.processLeaving();
  }

  /** If the app was closed during the visit and the visit still runs, asks whether to rejoin. */
  private async presentResumeConfirmation(): Promise<void> {
    const isRunning = meetingEventSubject.value?.eventName === MeetingEventName.resumeSession;
    if (!isRunning || this.sessionStatus() !== TelehealthSessionStatus.Resuming || this.lock.isHeld) return;
    const answer = await this.lock.ask('telehealth.REJOIN', { backdropDismiss: false, signal: this.end.signal });
    if (answer === 'yes') {
      if (await this.setInitialValues()) this.connectToSession();
      else this.end.giveUp(this.sessionId);
    } else if (answer === 'no') {
      await this.auth.logOut(false);
      this.processLeaving();
    }
  }

  /** `VisitEnd` then takes the patient home. */
  private processLeaving(): void {
    this.store.dispatch(TelehealthActions.LEAVE_MEETING());
  }

  private follow<T>(stream$: Observable<T>, react: (value: T) => void): void {
    stream$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(react);
  }

  private text(key: string): string {
    return this.translate.instant(`telehealth.popups.${key}`) as string;
  }
}
