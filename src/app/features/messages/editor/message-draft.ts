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
import { slowFileCanceled } from '../../../shared/files/slow-file-canceled';
import { isPending } from '../attachments/attachment-entry';
import { DraftAttachments } from '../attachments/draft-attachments';
import { MessageAction } from '../message-action';
import { SecureMessageService } from '../secure-message-service';

/** What a patient can change in a message besides its files. */
export type DraftTexts = Pick<ThreadMessage, 'subject' | 'to' | 'content' | 'snippet'>;

/** How long a patient waits for a slow request. */
const timeoutMs = 3000;

/** Thrown when the patient stops waiting for a file. */
export class NotAwaitedError extends Error {}

/**
 * Saves, sends and deletes the message in the editor. Each step answers what became of it: if a send's answer got lost,
 * the next step finds out whether the message was sent.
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
  /** The texts at the practice, as JSON. Undefined during a save, and after one without an answer. */
  private savedTexts: string | undefined;

  constructor() {
    this.saves.initialize();
  }

  /** Starts a draft at the practice. Closing the editor deletes it if `open` was never called. */
  begin(): Observable<MessageThread> {
    this.messages.startNewThread().subscribe(this.begun);
    return this.begun;
  }

  /** `texts` is what the patient sees first: while that stays, nothing needs saving. */
  open(threadId: string, message: ThreadMessage, texts: DraftTexts): void {
    this.threadId = threadId;
    this.message = message;
    this.savedTexts = JSON.stringify(texts);
    this.attachments.open(message.attachments);
  }

  /** Leaves an unchanged draft alone: it may have been edited on another device. Replaces a deleted one. */
  save(texts: () => DraftTexts): Observable<MessageAction> {
    const save = this.saveUnlessSent(this.saveAll(texts), texts);
    const isThere = this.lookUp().pipe(
      map(({ draft }) => (draft ? MessageAction.SaveAsDraft : MessageAction.SendMessage)),
      timeout(timeoutMs),
      catchError(() => of(MessageAction.SaveAsDraft)), // without an answer, the draft counts as still there
    );
    const unlessSaved = defer(() =>
      this.isSaved(texts) && !this.attachments.hasChanges() ? concat(isThere, save).pipe(take(1)) : save,
    );
    return this.enqueue(unlessSaved);
  }

  /** Saves the texts in the background, without the files. The next step cancels this. */
  keepTexts(texts: () => DraftTexts): Observable<unknown> {
    const isDraft = this.unlessSent(this.overwrite(texts), MessageAction.SaveAsDraft).pipe(
      map((action) => action === MessageAction.SaveAsDraft),
      catchError((failure: unknown) => (isGone(failure) ? of(false) : throwError(() => failure))),
    );
    const save = defer(() => (this.isSaved(texts) ? EMPTY : isDraft));
    return this.enqueue(save.pipe(takeUntil(this.nextStep$))).pipe(
      filter((isStillDraft) => !isStillDraft),
      // Not cancelled by the next step, since both would start a new draft.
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

  /** Runs one step after another, and cancels a save of `keepTexts`. */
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

  /** Saves the texts before the files, since a file may take minutes or fail. */
  private saveAll(texts: () => DraftTexts): Observable<unknown> {
    return defer(() => {
      const saveTexts = this.saveTexts(texts);
      if (!this.attachments.hasChanges()) return saveTexts;
      return saveTexts.pipe(
        switchMap(() => this.attachments.saveAttachmentsAsDraft$(this.threadId, this.opened().id)),
        switchMap((failures) => {
          if (failures.length) throw failures[0] as Error;
          return saveTexts; // again, since the message now has to list the uploaded files
        }),
        takeUntil(this.slowFileCanceled()),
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
        // A new draft replaces a deleted one, unless that had files: the message must not go without them.
        const hadFiles = this.attachments.files().some(({ id, willDelete }) => id && !willDelete);
        if (!isGone(failure) || hadFiles) throw failure;
        return this.beginAnew().pipe(switchMap(() => save));
      }),
    );
  }

  /** Saves the texts; twice if the last save got no answer: its older text may still arrive after the first. */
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
            if (isRefusal(failure)) this.savedTexts = savedTexts; // a refused save changes nothing
          },
        }),
      );
    });
  }

  /** Replaces a deleted or sent draft by a new one, in the same thread if that still exists. */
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
        this.savedTexts = ''; // nothing is saved in the new draft yet
      }),
    );
  }

  private slowFileCanceled(): Observable<unknown> {
    const text = this.hasNewFiles() ? 'app.UPLOADING' : 'app.REMOVING';
    return slowFileCanceled(this.overlays, timeoutMs, this.attachments.shouldShowLoader() ? text : undefined);
  }

  private deleteUnopened(): void {
    this.begun
      .pipe(
        catchError(() => EMPTY), // no draft was started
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
    return this.sending.run(sending.pipe(map(() => MessageAction.SendMessage)), this.noticeSent());
  }

  /** Answers `SendMessage` if the step fails because the message is sent. */
  private unlessSent(step: Observable<unknown>, action: MessageAction): Observable<MessageAction> {
    const attempt = step.pipe(
      map(() => action),
      catchError((failure: unknown) => {
        if (!isRefusal(failure)) throw failure;
        return this.noticeSent().pipe(
          catchError(() => EMPTY),
          throwIfEmpty(() => failure),
        );
      }),
    );
    return this.sending.unlessDone(attempt, this.noticeSent());
  }

  /** If the message is sent already, later changes go into a new draft. */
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

  /**
   * Answers `SendMessage` if the message is sent. Keeps its texts if the last save got no answer: only they tell whether
   * the patient has changed the message since.
   */
  private noticeSent(): Observable<MessageAction> {
    return this.lookUp().pipe(
      filter(({ draft }) => !draft),
      map(({ subject, to, content, snippet }) => {
        this.savedTexts ??= JSON.stringify({ subject, to, content, snippet });
        return MessageAction.SendMessage;
      }),
    );
  }

  /** The message as the practice has it; no value if it is deleted. */
  private lookUp(): Observable<ThreadMessage> {
    return defer(() => this.messages.getThreadMessage(this.threadId, this.opened().id)).pipe(
      unlessGone(),
      filter((message) => message !== null),
    );
  }

  private opened(): ThreadMessage {
    if (!this.message) throw new NotFoundError();
    return this.message;
  }
}
