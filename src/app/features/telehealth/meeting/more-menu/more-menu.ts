/*
 * Decides what the "More" menu of a visit offers and what each item does. Each item is a computed
 * signal over the layout, the chat or the support for video filters, and the visible ones are
 * gathered into one list. Handlers either set `moreMenuActiveItem`, which opens a panel inside the
 * sheet, or act outside the sheet and leave it alone.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { chatboxEllipses, checkmarkOutline, image, person } from 'ionicons/icons';
import { EmbeddedBrowserService } from '../../../../base/native/embedded-browser-service';
import { deployment } from '../../../../core/config/deployment';
import { MeetingChat } from '../chat/meeting-chat';
import { MeetingLayout } from '../controls/meeting-layout';
import { VideoFilterService } from '../effects/video-filter-service';

export interface MoreMenuItem {
  readonly label: string;
  readonly icon: string;
  /**
   * False takes the item out of the list, whereas `disabled` leaves it there but out of use.
   */
  readonly visible: boolean;
  readonly disabled: boolean;
  readonly cssClass?: string;
  /** Whether something unread is behind the item. */
  readonly hasNews?: boolean;
  readonly handler: () => void;
}

@Injectable()
export class MoreMenu {
  private readonly layout = inject(MeetingLayout);
  private readonly chat = inject(MeetingChat);
  private readonly browser = inject(EmbeddedBrowserService);
  private readonly hasBackgrounds = toSignal(inject(VideoFilterService).isSupportVideoFilter$, { initialValue: false });

  /** What the sheet shows in place of the items. */
  readonly moreMenuActiveItem = signal<'participants' | 'background-effects' | null>(null);

  /**
   * Needs both a running meeting and the flag that moves the chat into this menu.
   */
  private readonly chatMenuItem = computed<MoreMenuItem>(() => ({
    label: 'telehealth.CHAT',
    icon: chatboxEllipses,
    cssClass: 'chat-button',
    visible: this.layout.isInMeeting() && this.chat.enableChatButtonRelocation(),
    disabled: false,
    hasNews: this.chat.haveNewMessages(),
    // Leaves `moreMenuActiveItem` as it is, by which `MoreMenuComponent` knows that the sheet can
    // close.
    handler: () => {
      this.chat.toggle();
    },
  }));

  private readonly participantsMenuItem = computed<MoreMenuItem>(() => ({
    label: 'telehealth.PARTICIPANTS',
    icon: person,
    visible: !this.layout.isWaitingRoom(),
    disabled: false,
    handler: () => {
      this.moreMenuActiveItem.set('participants');
    },
  }));

  /** Disabled until the code for backgrounds has loaded. */
  private readonly backgroundEffectsMenuItem = computed<MoreMenuItem>(() => ({
    label: 'telehealth.BACKGROUND_EFFECTS',
    icon: image,
    visible: !this.layout.isWaitingRoom(),
    disabled: !this.hasBackgrounds(),
    handler: () => {
      this.moreMenuActiveItem.set('background-effects');
    },
  }));

  private readonly testMicAndCamMenuItem = computed<MoreMenuItem>(() => ({
    label: 'telehealth.TEST_MIC_CAM',
    icon: checkmarkOutline,
    visible: !this.layout.isWaitingRoom(),
    disabled: false,
    // Opens in the embedded browser, so no panel is set here either.
    handler: () => {
      this.browser.createWithDevices(deployment.deviceCheckUrl);
    },
  }));

  /**
   * The array's order is the order in the sheet. Hidden items are dropped here, so whoever reads
   * the list need not look at `visible`.
   */
  readonly moreMenuItems = computed(() =>
    [
      this.chatMenuItem(),
      this.participantsMenuItem(),
      this.backgroundEffectsMenuItem(),
      this.testMicAndCamMenuItem(),
    ].filter(({ visible }) => visible),
  );
  /**
   * In the waiting room every item is hidden, the list has length 0 and the button goes, too.
   */
  readonly moreMenuButtonVisible = computed(() => this.moreMenuItems().length > 0);

  /**
   * Brings back the list of items. A panel's `back` event leads here.
   */
  resetMoreMenu(): void {
    this.moreMenuActiveItem.set(null);
  }
}
