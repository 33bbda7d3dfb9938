import { Component, computed, inject, type OnInit, signal, ViewEncapsulation } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonPopover } from '@ionic/angular/ion-popover';
import { TranslatePipe } from '@ngx-translate/core';
import { chatbubbleEllipsesOutline, ellipse, exitOutline, gridOutline, personOutline } from 'ionicons/icons';
import { InlineOverlay } from '../../../../base/feedback/inline-overlay';
import { appReturns$ } from '../../../../base/helpers/app-returns';
import { exclusive } from '../../../../base/helpers/exclusive';
import { EnvironmentToken } from '../../../../core/config/environment';
import { UserContextService } from '../../../../core/session/user-context-service';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { PreferencesKeyEnum, TelehealthLayouts } from '../../visits/telehealth-constants';
import { statusMeanings } from '../../visits/telehealth-session-status';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { MeetingChat } from '../chat/meeting-chat';
import { NewMessageComponent } from '../chat/new-message-component';
import { DeviceButtonsComponent } from '../controls/device-buttons-component';
import { MeetingControls } from '../controls/meeting-controls';
import { MeetingLayout } from '../controls/meeting-layout';
import { MeetingPageLock } from '../controls/meeting-page-lock';
import { VisitEnd } from '../end/visit-end';
import { MobileStatusMessagesService } from '../messages/mobile-status-messages-service';
import { StatusMessagesComponent } from '../messages/status-messages-component';
import { VisitNotices } from '../messages/visit-notices';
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
import { Visitor } from '../visitor/visitor';
import { TranscriptionQuestion } from '../way-in/transcription-question';
import { WaitingRoom } from '../way-in/waiting-room';
import { WaitingRoomComponent } from '../way-in/waiting-room-component';
import { WayIn } from '../way-in/way-in';
import { WhiteboardTelehealthService } from '../whiteboard/whiteboard-telehealth-service';
import { GuestFooterComponent } from './guest-footer-component';
import { GuestPreviewComponent } from './guest-preview-component';
import { MeetingDebuggerComponent } from './meeting-debugger-component';
import { ViewMenuComponent } from './view-menu-component';

/** The layouts with the patient's own picture in a corner. */
const layoutsWithSelf: readonly TelehealthLayouts[] = [
  TelehealthLayouts.Speaker,
  TelehealthLayouts.Spotlight,
  TelehealthLayouts.Sharing,
];

/**
 * Shows a visit, and asks before a person leaves it. `WayIn` leads into the meeting, and `TelehealthComponent` around the
 * page ends the visit.
 */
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
    VisitNotices,
    WaitingRoom,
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
  private readonly messages = inject(MobileStatusMessagesService);
  private readonly userContext = inject(UserContextService);
  private readonly store = inject(TelehealthStore);
  private readonly sessionStatus = this.store.selectSignal(TelehealthSelectors.status);
  private readonly remotePreferences = this.store.selectSignal(TelehealthSelectors.remotePreferences);
  private readonly isSpotlightMine = this.store.selectSignal(TelehealthSelectors.isSpotlightMine);
  private readonly lock = inject(MeetingPageLock);
  private readonly whiteboard = inject(WhiteboardTelehealthService);
  private readonly end = inject(VisitEnd);
  /** The open question whether to leave. */
  private question: Promise<string | undefined> | undefined;

  readonly showMenuBar = signal(true);

  protected readonly wayIn = inject(WayIn);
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

  constructor() {
    // What the patient reads on coming back may name the controls.
    appReturns$.pipe(takeUntilDestroyed()).subscribe(() => {
      this.showMenuBar.set(true);
    });
  }

  ngOnInit(): void {
    this.whiteboard.init();
    this.messages.showDefaultLoadingPage();
    this.lock.reset();
    void this.wayIn.start();
  }

  /** The controls stay until the visit begins, and while the patient draws. */
  protected toggleShowMenuBar(): void {
    const areControlsNeeded = this.isInformationShown() || !this.layout.isInMeeting() || this.isDrawing();
    if (!areControlsNeeded) this.showMenuBar.update((isShown) => !isShown);
  }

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
    this.wayIn.goOn(); // the visit may have become ready while the question was open
    return false;
  }

  /** Asks nothing: nobody has seen the guest yet. */
  protected onClickToLeaveImmediately(): void {
    this.messages.showDefaultLoadingPage();
    this.processLeaving();
  }

  /** `VisitEnd` then takes the patient home. */
  private processLeaving(): void {
    this.store.dispatch(TelehealthActions.LEAVE_MEETING());
  }
}
