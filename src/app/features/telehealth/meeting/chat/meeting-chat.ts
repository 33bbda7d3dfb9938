import { computed, inject, Injectable } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { Overlays } from '../../../../base/feedback/overlays';
import { overlaysOnScreen } from '../../../../base/feedback/overlays-on-screen';
import { exclusive } from '../../../../base/helpers/exclusive';
import { isAtDesk } from '../../../../base/helpers/is-at-desk';
import { StorageHelper } from '../../../../core/storage/storage-helper';
import { TelehealthFeatureFlagService } from '../../flags/telehealth-feature-flag-service';
import { messagesAfterId } from '../../visits/messages-after-id';
import { TelehealthActions } from '../../visits/telehealth-actions';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { VisitEnd } from '../end/visit-end';
import { clearAfter } from '../messages/clear-after';
import { MobileStatusMessagesService } from '../messages/mobile-status-messages-service';

const newMessagePreviewDismissMs = 5000;

/** Opens the chat from the meeting page, and tells the page of new messages. */
@Injectable()
export class MeetingChat {
  private readonly overlays = inject(Overlays);
  private readonly end = inject(VisitEnd);
  private readonly isReconnecting = inject(MobileStatusMessagesService).isReconnecting;
  private readonly store = inject(TelehealthStore);
  private readonly chatMessages = this.store.selectSignal(TelehealthSelectors.chatMessages);
  private readonly remotePreferences = this.store.selectSignal(TelehealthSelectors.remotePreferences);
  private readonly mySessionData = this.store.selectSignal(TelehealthSelectors.mySessionData);
  private readonly waitRoom = this.store.selectSignal(TelehealthSelectors.waitRoom);

  /** The last message read before this visit: the chat shows all later ones, even once they are read. */
  private readonly lastReceivedMessageId = inject(StorageHelper).read(StorageHelper.LastReceviedMessageKey);
  private readonly newMessages = computed(() => messagesAfterId(this.chatMessages().data, this.lastReceivedMessageId));

  /** Whether the chat's button is in the "More" menu. Then new messages also show on the page. */
  readonly enableChatButtonRelocation = toSignal(inject(TelehealthFeatureFlagService).hasEnableChatButtonRelocation(), {
    initialValue: false,
  });
  /** Whether the waiting room has a chat button: once the provider has opened the chat there, or written. */
  readonly showChatbox = computed(() => this.waitRoom().chatEnabled || this.chatMessages().data.length > 0);
  readonly haveNewMessages = computed(
    () =>
      this.remotePreferences().Chat &&
      this.chatMessages().haveNewMessages &&
      this.newMessages().length > 0 &&
      !this.openChatBox.isRunning(),
  );
  private readonly newestOfOthers = computed(() => {
    const { attendeeId } = this.mySessionData();
    const newest = this.newMessages().findLast(({ sender }) => sender.attendeeId !== attendeeId);
    return this.haveNewMessages() && newest ? newest : null;
  });
  readonly newMessage = toSignal(clearAfter(toObservable(this.newestOfOthers), newMessagePreviewDismissMs), {
    initialValue: null,
  });

  readonly openChatBox = exclusive(async () => {
    this.markRead();
    await this.overlays.openModal(
      () => import('./chat-component').then((file) => file.ChatComponent),
      { lastReceivedMessageId: this.lastReceivedMessageId, isReconnecting: this.isReconnecting },
      {
        cssClass: 'chat',
        focusTrap: !isAtDesk(), // there the visit beside the chat can be used, too
        htmlAttributes: { 'aria-label': 'telehealth.CHAT' },
        signal: this.end.signal,
      },
    );
    this.markRead(); // also what was written meanwhile
  });

  /** Opens the chat, or closes it where it stands beside the picture. */
  toggle(): void {
    const chat = overlaysOnScreen('.chat').at(-1);
    if (chat) void chat.dismiss();
    else void this.openChatBox();
  }

  private markRead(): void {
    this.store.dispatch(TelehealthActions.UPDATE_CHAT_STATUS({ unRead: false }));
  }
}
