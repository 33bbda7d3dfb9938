/*
 * Shows one message thread in a modal and offers what can be done with it. The mailbox id and the
 * thread load together, become message views and are drawn a few at a time. Archiving, marking as
 * unread and deleting send no request here: they dismiss the modal with a `MessageAction` as its
 * data. Replying keeps the modal open, starts a reply, opens the editor and reloads the thread
 * afterwards. Loading the thread and starting a reply both pass through `whileThere`, which closes
 * the modal when the thread is gone.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonCardContent } from '@ionic/angular/ion-card-content';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonSkeletonText } from '@ionic/angular/ion-skeleton-text';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslateService } from '@ngx-translate/core';
import {
  archiveOutline,
  arrowUndoOutline,
  chevronBackOutline,
  ellipsisHorizontal,
  lockClosedOutline,
  mailUnreadOutline,
  trashOutline,
} from 'ionicons/icons';
import { forkJoin, NEVER, type Observable, of, switchMap } from 'rxjs';
import { ThreadAccent, type ThreadSummary } from '../../../api/secure-messaging/thread';
import { unlessGone } from '../../../base/errors/unless-gone';
import { LoadFailedComponent } from '../../../base/feedback/load-failed-component';
import { type MenuAction, Overlays } from '../../../base/feedback/overlays';
import { tellFailure } from '../../../base/feedback/tell-failure';
import { drawnInSteps } from '../../../shared/pages/drawn-in-steps';
import { pageData } from '../../../shared/pages/page-data';
import { BusySteps } from '../busy-steps';
import { MessageEditorService } from '../editor/message-editor-service';
import { MailboxFolder } from '../mailbox-folder';
import { MessageAction } from '../message-action';
import { SecureMessageService } from '../secure-message-service';
import { SharedMessagingModule } from '../shared-messaging-module';
import { MessageContentItemComponent } from './message-content-item-component';
import { toMessageViews } from './message-view';
import { ReplyService } from './reply-service';

/** A button below the thread. Without `run` it is disabled and only informs. */
interface FooterAction {
  /** A key of the dictionary. */
  readonly text: string;
  readonly icon: string;
  readonly isOffered: () => boolean;
  readonly run?: () => void;
  /** Whether the button stands out. */
  readonly isMain?: boolean;
}

/** A thread with its messages. An action on the whole thread closes it; then the mailbox sends the request. */
@Component({
  selector: 'kpt-view-messsage',
  host: { class: 'ion-page' },
  templateUrl: './view-message-component.html',
  imports: [
    IonButtons,
    IonCardContent,
    IonContent,
    IonFooter,
    IonHeader,
    IonSkeletonText,
    IonToolbar,
    LoadFailedComponent,
    MessageContentItemComponent,
    SharedMessagingModule,
  ],
})
export class ViewMessageComponent {
  readonly thread = input.required<ThreadSummary>();
  readonly mode = input<MailboxFolder>(MailboxFolder.Inbox);

  private readonly service = inject(SecureMessageService);
  private readonly replies = inject(ReplyService);
  private readonly editor = inject(MessageEditorService);
  private readonly overlays = inject(Overlays);
  private readonly overlay = inject(IonModalToken);
  private readonly translate = inject(TranslateService);

  /**
   * forkJoin emits only when both requests have completed, so loaded messages are never turned
   * into views without the mailbox id. If the thread is gone, its request never emits, and neither
   * does the whole.
   */
  protected readonly details = pageData(signal(true), () =>
    forkJoin({
      mailboxId: this.service.getCurrentMailboxId(),
      thread: this.whileThere(this.service.getThread(this.thread().id)),
    }),
  );
  /**
   * An empty list until the details are there, so that what is computed from it needs no check for
   * a missing thread.
   */
  protected readonly threadMessages = computed(() => this.details.value()?.thread.messageList.messages ?? []);
  protected readonly messages = computed(() =>
    toMessageViews(
      this.threadMessages(),
      this.details.value()?.mailboxId ?? null,
      this.translate.instant('messages.ME') as string,
    ),
  );
  /**
   * The length is passed as a function because it is 0 until the thread has loaded. `slice` stops
   * at the end of the list: with 12 messages, a count of 10 draws ten and a count of 15 draws all
   * 12.
   */
  private readonly drawn = drawnInSteps(() => this.messages().length, { first: 5, step: 5 });
  protected readonly drawnMessages = computed(() => this.messages().slice(0, this.drawn()));
  /**
   * Comes from the summary handed in, not from the loaded details, so a reload doesn't change it.
   * A thread without accents counts as unlocked.
   */
  protected readonly threadLocked = computed(() => !!this.thread().accents?.includes(ThreadAccent.Locked));

  protected readonly busy = new BusySteps();

  /**
   * The conditions of the last two exclude each other: outside the sent folder either "Reply" or
   * the disabled "Locked" is offered, never both. An unlocked thread in the inbox gets "Archive"
   * and "Reply"; in the sent folder none of the four is offered.
   */
  private readonly actions: readonly FooterAction[] = [
    {
      text: 'messages.ARCHIVE',
      icon: archiveOutline,
      isOffered: () => this.mode() === MailboxFolder.Inbox,
      run: () => void this.dismiss(MessageAction.Archive),
    },
    {
      text: 'messages.UNARCHIVE',
      icon: archiveOutline,
      isOffered: () => this.mode() === MailboxFolder.Archive,
      run: () => void this.dismiss(MessageAction.Unarchive),
    },
    {
      text: 'messages.REPLY',
      icon: arrowUndoOutline,
      isOffered: () => this.mode() !== MailboxFolder.Sent && !this.threadLocked(),
      run: () => void this.replyToMessage(),
      isMain: true,
    },
    {
      text: 'messages.LOCKED',
      icon: lockClosedOutline,
      isOffered: () => this.mode() !== MailboxFolder.Sent && this.threadLocked(),
    },
  ];
  /**
   * The `isOffered` functions read signals while this is computed, so the buttons follow a change
   * of `mode` or `thread`.
   */
  protected readonly footerActions = computed(() => this.actions.filter(({ isOffered }) => isOffered()));
  protected readonly icons = { chevronBackOutline, ellipsisHorizontal };

  loadThreadDetails(): void {
    this.details.refresh();
  }

  /** Closes the thread. The mailbox then does `action` with it. */
  dismiss(action: MessageAction = MessageAction.None): Promise<boolean> {
    // Plain closing passes no data at all, whereas `whileThere` passes `{ action: None }`. Whoever
    // opened the modal can tell the two apart, so keep the difference.
    return this.overlay.dismiss(action === MessageAction.None ? undefined : { action });
  }

  /**
   * Does nothing while another step is running, so a second tap can't start a second reply.
   */
  protected async replyToMessage(): Promise<void> {
    if (this.busy.hasActionInProcess()) return;
    void this.overlays.closeToasts(); // toasts of the last try
    // The outer `run` spans the start of the reply and the editor, the inner one only the request.
    // A failure in either ends up in the one `catch`.
    await this.busy
      .run(async () => {
        const reply = await this.busy.run(() => this.whileThere(this.replies.start(this.thread().id)), '');
        if (!reply) return;
        const result = await this.editor.displayMessageEditor(reply.mode, this.thread(), reply.message);
        // Only an action in the editor can have changed the thread. Without a result, or with
        // `None`, the messages stay as they are and no request is made.
        if (result && result.action !== MessageAction.None) this.loadThreadDetails();
      })
      .catch(tellFailure);
  }

  /**
   * "Mark as unread" is offered in the inbox alone, deleting in every folder. An answer that is
   * neither leaves the thread open.
   */
  protected async presentMenu(): Promise<void> {
    const markUnread: MenuAction<MessageAction> = {
      text: 'messages.MARK_UNREAD',
      value: MessageAction.MarkAsUnread,
      icon: mailUnreadOutline,
    };
    const deleteThread: MenuAction<MessageAction> = {
      text: 'messages.DELETE_MESSAGE',
      value: MessageAction.DeleteThread,
      icon: trashOutline,
      isDestructive: true,
    };
    const action = await this.overlays.chooseAction(
      this.mode() === MailboxFolder.Inbox ? [markUnread, deleteThread] : [deleteThread],
      'messages.THIS_CONVERSATION',
    );
    if (action === MessageAction.MarkAsUnread) await this.dismiss(action);
    if (action === MessageAction.DeleteThread) await this.deleteThread();
  }

  /** Closes the thread if it was deleted. The mailbox then reloads its lists. */
  private whileThere<T extends object>(request: Observable<T>): Observable<T> {
    // `unlessGone` has to come first: the next step takes an empty answer to mean that the thread
    // is gone. `T extends object` keeps the two cases apart, since an object is never falsy.
    return request.pipe(
      unlessGone(),
      switchMap((answer) => {
        if (answer) return of(answer);
        void this.overlay.dismiss({ action: MessageAction.None });
        void this.overlays.showDismissToast('messages.THREAD_GONE', 'information');
        // Callers get no value for a thread that is gone, so they needn't handle that case while
        // the modal closes.
        return NEVER;
      }),
    );
  }

  /**
   * The answer is compared with the role of the "Yes" button. Whatever else ends the alert keeps
   * the thread open.
   */
  private async deleteThread(): Promise<void> {
    const answer = await this.overlays.askAlert({
      header: 'app.ARE_YOU_SURE_DELETE_MESSAGE',
      buttons: [
        { text: 'app.NO', role: 'cancel' },
        { text: 'app.YES', role: 'destructive' },
      ],
    });
    if (answer === 'destructive') await this.dismiss(MessageAction.DeleteThread);
  }
}
