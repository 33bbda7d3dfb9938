/*
 * Lists one folder's threads and opens the tapped one, a draft in the editor and any other in the
 * viewer. The threads come from a MessageListStateService of the component's own, which starts to
 * follow the folder in `ngOnInit`. What the patient does with a thread isn't carried out here: it
 * goes out through `actionPerformed`, and the page sends the request and reloads.
 */
import { Component, computed, inject, input, type OnInit, output } from '@angular/core';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { attachOutline, mailUnread } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import type { ThreadSummary } from '../../../api/secure-messaging/thread';
import { unlessGone } from '../../../base/errors/unless-gone';
import { LoadFailedComponent } from '../../../base/feedback/load-failed-component';
import { Overlays } from '../../../base/feedback/overlays';
import { ToastService } from '../../../base/feedback/toast-service';
import { withLoader } from '../../../base/feedback/with-loader';
import { formatDisplayDate } from '../../../base/helpers/date-formats';
import { exclusive } from '../../../base/helpers/exclusive';
import { LocalDatePipe } from '../../../base/helpers/local-date-pipe';
import { drawnInSteps } from '../../../shared/pages/drawn-in-steps';
import { ListFootComponent } from '../../../shared/pages/list-foot-component';
import type { PageData } from '../../../shared/pages/page-data';
import { MessageEditorMode } from '../editor/message-editor-mode';
import { MessageEditorService } from '../editor/message-editor-service';
import { MessageAction } from '../message-action';
import { SecureMessageService } from '../secure-message-service';
import { SharedMessagingModule } from '../shared-messaging-module';
import { folderViews, type ListedFolder } from './folder-views';
import { MessageListStateService } from './message-list-state-service';

/** So few that even a slow phone draws them without a visible pause. */
const rowsAtOnce = 5;

/**
 * The page uses the id in `data` for its request. An action it has no request for still makes it
 * reload, except `Error`, which it ignores.
 */
export interface PerformedAction {
  readonly action: MessageAction;
  readonly data: ThreadSummary;
}

/** The threads of one folder, the newest first. A tap opens one. */
@Component({
  selector: 'kpt-message-list',
  host: { '[hidden]': '!isShown()' },
  templateUrl: './message-list-component.html',
  styles: `
    .strong {
      font-weight: 600;
    }
    .unread :is(ion-icon, .muted, p) {
      color: var(--ion-text-color);
    }
  `,
  providers: [MessageListStateService],
  imports: [IonSkeletonText, ListFootComponent, LoadFailedComponent, LocalDatePipe, SharedMessagingModule],
})
export class MessageListComponent implements OnInit {
  /**
   * The list follows the folder given at the start. A later change would reach `openMessage` but
   * not the loaded threads.
   */
  readonly mode = input.required<ListedFolder>();
  /**
   * False hides the host element without removing the component, so its loaded threads stay.
   */
  readonly isShown = input.required<boolean>();
  /** What the folder is made of, unless the practice sends it page by page. */
  readonly mailbox = input<PageData<unknown>>();
  readonly actionPerformed = output<PerformedAction>();
  /** The patient asks for another try. */
  readonly again = output();

  private readonly overlays = inject(Overlays);
  private readonly messages = inject(SecureMessageService);
  private readonly toasts = inject(ToastService);
  private readonly editor = inject(MessageEditorService);
  protected readonly state = inject(MessageListStateService);
  protected readonly views = folderViews;
  protected readonly day = formatDisplayDate;
  /**
   * Counts the rows to draw, beginning with 5, so a page of 10 threads isn't drawn in one go.
   */
  private readonly drawn = drawnInSteps(() => this.state.messageThreads().length, {
    first: rowsAtOnce,
    step: rowsAtOnce,
  });
  protected readonly threads = computed(() => this.state.messageThreads().slice(0, this.drawn()));
  /**
   * A list cut from the mailbox merely waits for it and never learns that its request failed. So
   * the mailbox's own error counts where one is given, and likewise its loading state below.
   */
  protected readonly hasFailed = computed(() => !!(this.mailbox() ?? this.state.list).error());
  /** Whether the folder is on screen and loading. */
  readonly isLoading = computed(() => this.isShown() && (this.mailbox() ?? this.state.list).isLoading());
  protected readonly icons = { attachOutline, mailUnread };

  /**
   * Required inputs have no value yet in the constructor, so `mode` can't be read before this
   * point.
   */
  ngOnInit(): void {
    this.state.follow(this.mode());
  }

  protected readonly openMessage = exclusive((thread: ThreadSummary) =>
    this.mode() === 'drafts' ? this.showMessageEditor(thread) : this.showMessageViewer(thread),
  );

  /**
   * Fetches the draft anew before editing, because the row may be out of date. A draft that is
   * gone or already sent is reported as an action without opening the editor, so that the page
   * reloads and the row can catch up.
   */
  private async showMessageEditor(thread: ThreadSummary): Promise<void> {
    const draft$ = this.messages.getThreadMessage(thread.id, thread.draftMessageId);
    // A failure that gets past `unlessGone` rejects here, and nothing below runs.
    const draft = await firstValueFrom(draft$.pipe(unlessGone(), withLoader()));
    if (!draft) {
      // The draft was deleted, for example on another device.
      this.actionPerformed.emit({ action: MessageAction.DeleteDraftMessage, data: thread });
      // The action went out first, so the reload doesn't wait for the patient to close this
      // message.
      await this.overlays.showDismissToast('messages.DRAFT_GONE', 'information');
      return;
    }
    if (!draft.draft) {
      // Sent already, for example by a try whose answer got lost.
      this.actionPerformed.emit({ action: MessageAction.SendMessage, data: thread });
      await this.toasts.success('messages.SENT_SUCCESS');
      return;
    }
    const result = await this.editor.displayMessageEditor(MessageEditorMode.Drafts, thread, draft);
    // An editor that was swiped away gives no result, and then nothing is reported.
    if (result) this.actionPerformed.emit({ action: result.action, data: thread });
  }

  /**
   * Can report twice for one visit: once when the viewer appears, and again if it closes with an
   * action.
   */
  private async showMessageViewer(thread: ThreadSummary): Promise<void> {
    const perform = (action: MessageAction) => {
      this.actionPerformed.emit({ action, data: thread });
    };
    const result = await this.overlays.openModal<{ action: MessageAction }>(
      () => import('../thread/view-message-component').then((m) => m.ViewMessageComponent),
      { thread, mode: this.mode() },
      {
        cssClass: 'modal-fullscreen',
        // Sent on opening rather than on closing, so that "mark as unread" chosen in the viewer
        // comes later in the page's queue and wins.
        whenShown: () => {
          perform(MessageAction.MarkAsRead);
        },
      },
    );
    if (result) perform(result.action);
  }
}
