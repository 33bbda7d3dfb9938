import { Component, computed, inject, signal, viewChildren } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { IonSegment } from '@ionic/angular/ion-segment';
import { IonSegmentButton } from '@ionic/angular/ion-segment-button';
import type { RefresherCustomEvent, SegmentCustomEvent } from '@ionic/core';
import { createOutline, lockClosedOutline } from 'ionicons/icons';
import { catchError, EMPTY, finalize, forkJoin, map, type Observable, of, switchMap, tap } from 'rxjs';
import { isGone, unlessGone } from '../../../base/errors/unless-gone';
import { Overlays } from '../../../base/feedback/overlays';
import { tellFailure } from '../../../base/feedback/tell-failure';
import { withLoader } from '../../../base/feedback/with-loader';
import { exclusive } from '../../../base/helpers/exclusive';
import { LeaveRef } from '../../../base/helpers/leave-ref';
import { AppLogger } from '../../../core/logging/app-logger';
import { TaskQueueService } from '../../../core/requests/task-queue-service';
import { pageData } from '../../../shared/pages/page-data';
import { RefreshablePage } from '../../../shared/pages/refreshable-page';
import { MessageEditorService } from '../editor/message-editor-service';
import { MessageAction } from '../message-action';
import { SecureMessageService } from '../secure-message-service';
import { SharedMessagingModule } from '../shared-messaging-module';
import type { ListedFolder } from './folder-views';
import { MessageListComponent, type PerformedAction } from './message-list-component';
import { SecureMessageV2Service } from './secure-message-v2-service';

/** In milliseconds: how long the pull-to-refresh spinner stays after the folder begins to load. */
const pullEnd = 1000;

@Component({
  selector: 'kpt-messages',
  templateUrl: './messages-component.html',
  styles: `
    .tabs {
      display: flex;
      flex-wrap: wrap;
      gap: 0 var(--space-s);
      margin: var(--space-xs) 0 0 calc(-1 * var(--space-s));
    }
    .here {
      --color: var(--ion-text-color);
      text-decoration: underline 2px;
      text-underline-offset: 6px;
    }
  `,
  providers: [LeaveRef],
  imports: [
    IonContent,
    IonFooter,
    IonRefresher,
    IonRefresherContent,
    IonSegment,
    IonSegmentButton,
    MessageListComponent,
    SharedMessagingModule,
  ],
})
export class MessagesComponent extends RefreshablePage {
  private readonly messages = inject(SecureMessageService);
  private readonly lists = inject(SecureMessageV2Service);
  private readonly editor = inject(MessageEditorService);
  private readonly overlays = inject(Overlays);
  private readonly logger = inject(AppLogger);
  /** Sends "read" and "unread" one after another, since the practice keeps what arrives last. */
  private readonly marks = new TaskQueueService();
  private pulled: RefresherCustomEvent | undefined;

  protected readonly folders: readonly ListedFolder[] = ['sent', 'drafts', 'inbox', 'archive'];
  protected readonly tabs = [
    { folder: 'sent', text: 'messages.SENT' },
    { folder: 'drafts', text: 'messages.DRAFTS' },
  ] as const;
  protected readonly currentView = signal<ListedFolder>('inbox');
  /** All threads. Only "Sent" is made of them; the other folders load at the same time. */
  protected readonly mailbox = pageData(this.isOnScreen, () =>
    this.lists.getCurrentMailboxId().pipe(
      tap(() => {
        if (this.currentView() !== 'sent') this.show(this.currentView());
      }),
      switchMap(() => this.lists.getMailBoxThreads()),
      tap(() => {
        if (this.currentView() === 'sent') this.show('sent');
      }),
      finalize(() => {
        this.endPull();
      }),
    ),
  );
  private readonly shownLists = viewChildren(MessageListComponent);
  /** Whether the folder on screen is loading. */
  readonly isLoading = computed(() => this.shownLists().some((list) => list.isLoading()));

  /** Whether the patient may begin a conversation and has somebody to write to. */
  private readonly permission = pageData(this.isOnScreen, () =>
    forkJoin([this.messages.getContacts(), this.messages.getPatientMailbox()]).pipe(
      map(([contacts, [mailbox]]) => contacts.length > 0 && !!mailbox?.persona.canInitiate),
    ),
  );
  /** The last known permission; true if it could never be loaded. */
  protected readonly allowedToCompose = computed(() => this.permission.value() ?? true);
  protected readonly isPermissionKnown = computed(
    () => this.permission.value() !== undefined || !!this.permission.error(),
  );

  /** The request for each action, unless the editor has sent it already. */
  private readonly actionHandlerMap: Partial<Record<MessageAction, (threadId: string) => Observable<unknown>>> = {
    archive: (threadId) => this.messages.archiveThread(threadId).pipe(withLoader('Processing...')),
    unarchive: (threadId) => this.messages.unarchiveThread(threadId).pipe(withLoader('Processing...')),
    deleteThread: (threadId) => this.messages.deleteThread(threadId).pipe(unlessGone(), withLoader('Processing...')),
    markAsUnread: (threadId) =>
      this.marks.enqueue(() => this.messages.markThreadAsUnRead(threadId)).pipe(withLoader('Processing...')),
    markAsRead: (threadId) => this.markAsRead(threadId),
  };
  protected readonly icons = { createOutline, lockClosedOutline };

  constructor() {
    super();
    this.marks.initialize();
    this.refreshOnReturn();
  }

  override refreshData(): void {
    this.mailbox.refresh();
  }

  protected readonly composeMessage = exclusive(async () => {
    if (this.allowedToCompose()) {
      await this.editor.displayMessageEditor();
      this.refreshData(); // an editor that is swiped away may leave a draft, too
    } else {
      await this.overlays.presentNotice(() =>
        import('../editor/compose-message-popup-component').then((m) => m.ComposeMessagePopupComponent),
      );
    }
  });

  protected refreshActiveList(event: RefresherCustomEvent): void {
    this.pulled = event;
    this.refreshData();
  }

  protected segmentChanged({ detail }: SegmentCustomEvent): void {
    if (detail.value === 'inbox' || detail.value === 'archive') this.choose(detail.value);
  }

  protected choose(folder: ListedFolder): void {
    if (folder === this.currentView()) return;
    this.show(folder);
    // Sent threads come from the loaded mailbox, which may be older than the last message sent.
    if (folder === 'sent') this.refreshData();
  }

  protected handleAction({ action, data }: PerformedAction): void {
    if (action === MessageAction.Error) return;
    const request = this.actionHandlerMap[action]?.(data.id) ?? of(null);
    const refresh = () => {
      this.refreshData();
    };
    // Reloads after a failure, too: the practice may have made the change.
    request.pipe(tap({ next: refresh, error: refresh })).subscribe({
      error: (failure: unknown) => {
        if (isGone(failure)) void this.overlays.showDismissToast('messages.THREAD_GONE', 'information');
        else tellFailure(failure);
      },
    });
  }

  /** Shows a folder and loads its list from the first page. */
  private show(folder: ListedFolder): void {
    this.currentView.set(folder);
    this.lists.activeMode$.next(folder);
    this.endPull();
  }

  private endPull(): void {
    const { pulled } = this;
    this.pulled = undefined;
    if (pulled) setTimeout(() => void pulled.target.complete(), pullEnd);
  }

  /** A failure is only logged, since the patient hasn't asked for this. */
  private markAsRead(threadId: string): Observable<unknown> {
    return this.marks
      .enqueue(() => this.messages.markThreadAsRead(threadId))
      .pipe(
        catchError((failure: unknown) => {
          this.logger.error('Error marking a thread as read', failure);
          return EMPTY;
        }),
      );
  }
}
