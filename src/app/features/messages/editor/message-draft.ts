import { inject, Injectable, type OnDestroy } from '@angular/core';
import {
  AsyncSubject,
  catchError,
  concat,
  defer,
  EMPTY,
  filter,
  map,
  type Observable,
  of,
  repeat,
  Subject,
  switchMap,
  take,
  takeLast,
  takeUntil,
  tap,
  throwError,
  throwIfEmpty,
  timeout,
} from 'rxjs';
import type { ThreadMessage } from '../../../api/secure-messaging/message';
import type { MessageThread } from '../../../api/secure-messaging/thread';
import { isRefusal, NotFoundError } from '../../../base/errors/errors';
import { OnlyOnce } from '../../../base/errors/only-once';
import { isGone, unlessGone } from '../../../base/errors/unless-gone';
import { Overlays } from '../../../base/feedback/overlays';
import { AppLogger } from '../../../core/logging/app-logger';
import { TaskQueueService } from '../../../core/requests/task-queue-service';
import { lostPatience } from '../../../shared/files/lost-patience';
import { isPending } from '../attachments/attachment-entry';
import { DraftAttachments } from '../attachments/draft-attachments';
import { MessageAction } from '../message-action';
import { SecureMessageService } from '../secure-message-service';

/** What a patient can change in a message besides its files. */
export type DraftTexts = Pick<ThreadMessage, 'subject' | 'to' | 'content' | 'snippet'>;

/** So many milliseconds patients wait for something that hangs before they are asked about it, or let go. */
const patience = 3000;

/** The patient doesn't want to wait for a file any longer. */
export class NotAwaitedError extends Error {}

/**
 * The draft in the editor, as the practice has it. Each step answers what became of the message: a send that got no
 * clear answer may have worked, and then the next step finds that it is sent.
 */
@Injectable()
export class MessageDraft implements OnDestroy {
  private readonly messages = inject(SecureMessageService);
  private readonly attachments = inject(DraftAttachments);
  private readonly overlays = inject(Overlays);
  private readonly logger = inject(AppLogger);
  private readonly sending = new OnlyOnce();
  private readonly saves = new TaskQueueService();
  private readonly nextStep$ = new Subject<void>();
  private readonly begun = new AsyncSubject<MessageThread>();
  private threadId = '';
  private message: ThreadMessage | undefined;
  /** As the practice has them since the last save; undefined as long as that has no answer. */
  private savedTexts: string | undefined;

  constructor() {
    this.saves.initialize();
  }

  /** A new message has a draft at the practice from the start. If it is never opened, the draft goes with the editor. */
  begin(): Observable<MessageThread> {
    this.messages.startNewThread().subscribe(this.begun);
    return this.begun;
  }

  /** The texts are those that the patient sees first: as long as they stay so, the practice has them. */
  open(threadId: string, message: ThreadMessage, texts: DraftTexts): void {
    this.threadId = threadId;
    this.message = message;
    this.savedTexts = JSON.stringify(texts);
    this.attachments.open(message.attachments);
  }

  /** What is saved and still there isn't saved again: somebody may have gone on writing on another device. */
  save(texts: () => DraftTexts): Observable<MessageAction> {
    const save = this.saveUnlessSent(this.saveAll(texts), texts);
    const isThere = this.lookUp().pipe(
      timeout(patience),
      catchError(() => of(MessageAction.SaveAsDraft)), // without a line, too
    );
    const unlessSaved = defer(() =>
      this.isSaved(texts) && !this.attachments.hasChanges() ? concat(isThere, save).pipe(take(1)) : save,
    );
    return this.enqueue(unlessSaved);
  }

  /** As `save`, but nobody waits for it: it is given up when the next step comes. */
  keepTexts(texts: () => DraftTexts): Observable<unknown> {
    const isDraft = this.unlessSent(this.overwrite(texts), MessageAction.SaveAsDraft).pipe(
      map((action) => action === MessageAction.SaveAsDraft),
      catchError((failure: unknown) => (isGone(failure) ? of(false) : throwError(() => failure))),
    );
    const save = defer(() => (this.isSaved(texts) ? EMPTY : isDraft));
    return this.enqueue(save.pipe(takeUntil(this.nextStep$))).pipe(
      filter((isStillDraft) => !isStillDraft),
      // Not given up: a new draft would be begun twice.
      switchMap(() => this.enqueue(this.saveUnlessSent(this.saveTexts(texts), texts))),
    );
  }

  send(texts: () => DraftTexts): Observable<MessageAction> {
    return this.enqueue(this.saveUnlessSent(this.saveAll(texts), texts)).pipe(
      switchMap((action) => (action === MessageAction.SendMessage ? of(action) : this.sendSaved())),
    );
  }

  delete(): Observable<MessageAction> {
    const deletion = defer(() => this.messages.deleteDraftMessage(this.threadId, this.opened().id));
    return this.enqueue(this.unlessSent(deletion.pipe(unlessGone()), MessageAction.DeleteDraftMessage));
  }

  ngOnDestroy(): void {
    this.saves.cleanup();
    if (!this.message) this.deleteUnopened();
  }

  /** One step after another, each with what is typed by then. */
  private enqueue<T>(step: Observable<T>): Observable<T> {
    this.nextStep$.next();
    return this.saves.enqueue(() => step);
  }

  private isSaved(texts: () => DraftTexts): boolean {
    return this.savedTexts === JSON.stringify(texts());
  }

  private hasNewFiles(): boolean {
    return this.attachments.files().some(isPending);
  }

  /** The texts go first: a file may take minutes, or fail. */
  private saveAll(texts: () => DraftTexts): Observable<unknown> {
    return defer(() => {
      const saveTexts = this.saveTexts(texts);
      if (!this.attachments.hasChanges()) return saveTexts;
      return saveTexts.pipe(
        switchMap(() => this.attachments.saveAttachmentsAsDraft$(this.threadId, this.opened().id)),
        switchMap((failures) => {
          if (failures.length) throw failures[0] as Error;
          return saveTexts; // they name the files, too
        }),
        takeUntil(this.lostPatience()),
        throwIfEmpty(() => new NotAwaitedError()),
        tap({
          error: () => {
            this.attachments.markPending();
          },
        }),
      );
    });
  }

  private saveTexts(texts: () => DraftTexts): Observable<unknown> {
    const save = this.overwrite(texts);
    return save.pipe(
      catchError((failure: unknown) => {
        // A deleted draft’s files have gone with it: without them nobody would want the message sent.
        const hadFiles = this.attachments.files().some(({ id, willDelete }) => id && !willDelete);
        if (!isGone(failure) || hadFiles) throw failure;
        return this.beginAnew().pipe(switchMap(() => save));
      }),
    );
  }

  /** If the last save got no answer, its older text may reach the practice after this one, which is then repeated. */
  private overwrite(texts: () => DraftTexts): Observable<unknown> {
    const save = defer(() => {
      const { sent: _, modified: __, ...message } = this.opened();
      const attachments = this.attachments.saved();
      const current = texts();
      return this.messages
        .saveAsDraft(this.threadId, { ...message, ...current, attachments, draft: true })
        .pipe(map(() => JSON.stringify(current)));
    });
    return defer(() => {
      const { savedTexts } = this;
      this.savedTexts = undefined;
      return save.pipe(
        repeat(savedTexts === undefined ? 2 : 1),
        takeLast(1),
        tap({
          next: (saved) => {
            this.savedTexts = saved;
          },
          error: (failure: unknown) => {
            if (isRefusal(failure)) this.savedTexts = savedTexts; // it has changed nothing
          },
        }),
      );
    });
  }

  /** The draft was deleted or sent, on another device or by a step whose answer got lost: what is typed now needs another. */
  private beginAnew(): Observable<unknown> {
    const { id: _, ...message } = this.opened();
    const inNewThread = defer(() => this.messages.startNewThread()).pipe(
      map(({ id, messageList }) => {
        this.threadId = id;
        return messageList.messages[0]?.id ?? '';
      }),
    );
    return this.messages.startDraftReply(this.threadId, { ...message, attachments: [] }).pipe(
      catchError((failure: unknown) => (isGone(failure) ? inNewThread : throwError(() => failure))),
      tap((id) => {
        this.message = { ...this.opened(), id };
        this.attachments.forgetSaved();
        this.savedTexts = ''; // of this draft there is no save yet
      }),
    );
  }

  private lostPatience(): Observable<unknown> {
    const text = this.hasNewFiles() ? 'app.UPLOADING' : 'app.REMOVING';
    return lostPatience(this.overlays, patience, this.attachments.shouldShowLoader() ? text : undefined);
  }

  private deleteUnopened(): void {
    this.begun
      .pipe(
        catchError(() => EMPTY), // there is none
        switchMap(({ id, messageList }) => this.messages.deleteDraftMessage(id, messageList.messages[0]?.id ?? '')),
        unlessGone(),
      )
      .subscribe({
        error: (failure: unknown) => {
          this.logger.error('An empty draft stays', failure);
        },
      });
  }

  private sendSaved(): Observable<MessageAction> {
    const sending = this.messages.sendMessage(this.threadId, this.opened().id);
    return this.sending.run(sending.pipe(map(() => MessageAction.SendMessage)), this.findSent());
  }

  /** It may have been sent by an earlier try, or on another device: then the practice refuses the step. */
  private unlessSent(step: Observable<unknown>, action: MessageAction): Observable<MessageAction> {
    const attempt = step.pipe(
      map(() => action),
      catchError((failure: unknown) => {
        if (!isRefusal(failure)) throw failure;
        return this.findSent().pipe(
          catchError(() => EMPTY),
          throwIfEmpty(() => failure),
        );
      }),
    );
    return this.sending.unlessDone(attempt, this.findSent());
  }

  /** What was changed or attached since the message was sent goes into a new one. */
  private saveUnlessSent(save: Observable<unknown>, texts: () => DraftTexts): Observable<MessageAction> {
    return this.unlessSent(save, MessageAction.SaveAsDraft).pipe(
      switchMap((action) => {
        if (action === MessageAction.SaveAsDraft || (this.isSaved(texts) && !this.hasNewFiles())) return of(action);
        return this.beginAnew().pipe(
          tap(() => void this.overlays.showDismissToast('messages.SENT_BEFORE', 'information')),
          switchMap(() => save),
          map(() => MessageAction.SaveAsDraft),
        );
      }),
    );
  }

  private findSent(): Observable<MessageAction> {
    return this.lookUp().pipe(filter((action) => action === MessageAction.SendMessage));
  }

  /** What has become of it at the practice; nothing when it isn't there any more. */
  private lookUp(): Observable<MessageAction> {
    return defer(() => this.messages.getThreadMessage(this.threadId, this.opened().id)).pipe(
      unlessGone(),
      filter((message) => message !== null),
      map(({ draft }) => (draft ? MessageAction.SaveAsDraft : MessageAction.SendMessage)),
    );
  }

  private opened(): ThreadMessage {
    if (!this.message) throw new NotFoundError();
    return this.message;
  }
}
