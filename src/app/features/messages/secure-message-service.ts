import { inject, Injectable } from '@angular/core';
import { defer, firstValueFrom, forkJoin, map, type Observable, of, switchMap, timer } from 'rxjs';
import type {
  AttachmentContent,
  AttachmentUpload,
  MessageAttachment,
  MessageDraft,
  ThreadMessage,
} from '../../api/secure-messaging/message';
import type { Mailbox, MessageParticipant } from '../../api/secure-messaging/participant';
import { SecureMessagingMailboxesApi } from '../../api/secure-messaging/secure-messaging-mailboxes-api';
import { SecureMessagingParticipantsApi } from '../../api/secure-messaging/secure-messaging-participants-api';
import { SecureMessagingThreadsApi } from '../../api/secure-messaging/secure-messaging-threads-api';
import { MessageLocation, type MessageThread, type ThreadSummaryPage } from '../../api/secure-messaging/thread';
import { UserContextService } from '../../core/session/user-context-service';
import { JwtHelper } from '../../core/token/jwt-helper';

/** How many characters of a file `toBlob` converts at a time. */
const pieceLength = 2 ** 19;

/** The signed-in patient's mailbox at the practice. The callers handle failures. */
@Injectable({ providedIn: 'root' })
export class SecureMessageService {
  private readonly threads = inject(SecureMessagingThreadsApi);
  private readonly participants = inject(SecureMessagingParticipantsApi);
  private readonly mailboxes = inject(SecureMessagingMailboxesApi);
  private readonly userContext = inject(UserContextService);

  getCurrentMailboxId(): Observable<string | null> {
    return this.userContext.patientUid$;
  }

  /** The patient, as sender of messages. */
  getParticipantContact(): Observable<MessageParticipant> {
    return defer(() => of(participantOf(this.userContext.token)));
  }

  getPatientMailbox(): Observable<Mailbox[]> {
    return this.mailboxes.v1SecureMessagingMailboxesGet();
  }

  getFolderSummary(folder: MessageLocation, pageNumber: number, pageSize: number): Observable<ThreadSummaryPage> {
    return this.inMailbox((id) =>
      this.threads
        .v1SecureMessagingMailboxesMailboxIdFoldersFolderThreadsGet(id, folder, pageNumber, pageSize)
        .pipe(map((page) => withLists(page, 'items'))),
    );
  }

  getInboxMessages(pageNumber: number, pageSize: number): Observable<ThreadSummaryPage> {
    return this.getFolderSummary(MessageLocation.Received, pageNumber, pageSize);
  }

  getArchivedMessages(pageNumber: number, pageSize: number): Observable<ThreadSummaryPage> {
    return this.getFolderSummary(MessageLocation.Archived, pageNumber, pageSize);
  }

  getDraftMessages(pageNumber: number, pageSize: number): Observable<ThreadSummaryPage> {
    return this.getFolderSummary(MessageLocation.Draft, pageNumber, pageSize);
  }

  /** @uncalled */
  getSentMessages(pageNumber: number, pageSize: number): Observable<ThreadSummaryPage> {
    return this.getFolderSummary(MessageLocation.Sent, pageNumber, pageSize);
  }

  getContacts(): Observable<MessageParticipant[]> {
    return this.inMailbox((id) => this.participants.v1SecureMessagingMailboxesMailboxIdContactsGet(id));
  }

  getThread(threadId: string): Observable<MessageThread> {
    return this.inMailbox((id) =>
      this.threads.v1SecureMessagingMailboxesMailboxIdThreadsThreadIdGet(id, threadId).pipe(map(withThreadLists)),
    );
  }

  getThreadMessage(threadId: string, messageId: string): Observable<ThreadMessage | null> {
    return this.inMailbox((id) =>
      this.threads
        .v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesMessageIdGet(id, threadId, messageId)
        .pipe(map(withMessageLists)),
    );
  }

  /** The new thread holds one message: an empty draft. */
  startNewThread(): Observable<MessageThread> {
    return this.asPatient((id, patient) =>
      this.threads.v1SecureMessagingMailboxesMailboxIdPost(id, patient).pipe(map(withThreadLists)),
    );
  }

  /** Answers the id of the new draft. */
  startDraftReply(threadId: string, message: MessageDraft): Observable<string> {
    return this.asPatient((id, patient) =>
      this.threads.v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesPost(id, threadId, {
        ...message,
        from: patient,
        draft: true,
      }),
    );
  }

  saveAsDraft(threadId: string, message: ThreadMessage): Observable<unknown> {
    return this.inMailbox((id) =>
      this.threads.v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesPost(id, threadId, message),
    );
  }

  /** Sends the draft as it was last saved. */
  sendMessage(threadId: string, messageId: string): Observable<unknown> {
    return this.inMailbox((id) =>
      this.threads.v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesMessageIdSendPost(id, threadId, messageId),
    );
  }

  deleteDraftMessage(threadId: string, messageId: string): Observable<unknown> {
    return this.inMailbox((id) =>
      this.threads.v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesMessageIdDelete(id, threadId, messageId),
    );
  }

  archiveThread(threadId: string): Observable<unknown> {
    return this.moveThread(threadId, MessageLocation.Archived);
  }

  unarchiveThread(threadId: string): Observable<unknown> {
    return this.moveThread(threadId, MessageLocation.Received);
  }

  deleteThread(threadId: string): Observable<unknown> {
    return this.moveThread(threadId, MessageLocation.Trash);
  }

  markThreadAsRead(threadId: string): Observable<unknown> {
    return this.inMailbox((id) =>
      this.threads.v1SecureMessagingMailboxesMailboxIdThreadsThreadIdReadPost(id, threadId),
    );
  }

  markThreadAsUnRead(threadId: string): Observable<unknown> {
    return this.inMailbox((id) =>
      this.threads.v1SecureMessagingMailboxesMailboxIdThreadsThreadIdUnreadPost(id, threadId),
    );
  }

  addAttachment(threadId: string, messageId: string, uploads: AttachmentUpload[]): Observable<MessageAttachment[]> {
    const upload = (body: Blob) =>
      this.inMailbox((id) =>
        this.threads.v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesMessageIdAttachmentsAddPost(
          id,
          threadId,
          messageId,
          body,
        ),
      );
    return defer(() => toJson(uploads)).pipe(
      switchMap(upload),
      map((added) => [added].flat()), // for a single file the practice may answer an object, not a list
    );
  }

  /** Answers the same ids once all are deleted; fails with the first that isn't. */
  deleteAttachment(threadId: string, messageId: string, attachmentIds: string[]): Observable<string[]> {
    return this.inMailbox((id) =>
      forkJoin(
        attachmentIds.map((attachmentId) =>
          this.threads.v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesMessageIdAttachmentsAttachmentIdDelete(
            id,
            threadId,
            messageId,
            attachmentId,
          ),
        ),
      ).pipe(map(() => attachmentIds)),
    );
  }

  getAttachment(threadId: string, messageId: string, attachmentId: string): Observable<AttachmentContent> {
    return this.inMailbox((id) =>
      this.threads.v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesMessageIdAttachmentsAttachmentIdGet(
        id,
        threadId,
        messageId,
        attachmentId,
      ),
    );
  }

  private moveThread(threadId: string, destination: MessageLocation): Observable<unknown> {
    return this.inMailbox((id) =>
      this.threads.v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMoveFolderDestinationPost(
        id,
        threadId,
        destination,
      ),
    );
  }

  /** Gives `call` the mailbox's id, which is the patient's. */
  private inMailbox<T>(call: (mailboxId: string) => Observable<T>): Observable<T> {
    return this.userContext.forPatient(call);
  }

  private asPatient<T>(call: (mailboxId: string, patient: MessageParticipant) => Observable<T>): Observable<T> {
    return this.getParticipantContact().pipe(switchMap((patient) => this.inMailbox((id) => call(id, patient))));
  }
}

function withThreadLists(thread: MessageThread): MessageThread {
  const { messages } = withLists(thread.messageList, 'messages');
  return { ...thread, messageList: { messages: messages.map(withMessageLists) } };
}

function withMessageLists(message: ThreadMessage | null): ThreadMessage | null {
  return message && withLists(message, 'to', 'attachments');
}

/** Fills in these lists of an answer: the practice sends null for an empty one. */
function withLists<T extends object>(answer: T, ...names: (keyof T)[]): T {
  const missing = names.filter((name) => !answer[name]);
  return { ...answer, ...Object.fromEntries(missing.map((name) => [name, []])) };
}

/** Like `JSON.stringify`, but doesn't go through each file's whole text at once. */
async function toJson(uploads: readonly AttachmentUpload[]): Promise<Blob> {
  const parts: BlobPart[] = [];
  for (const { image, ...about } of uploads) {
    parts.push(parts.length ? ',' : '[', JSON.stringify(about).replace(/}$/, ',"image":"'), await toBlob(image), '"}');
  }
  return new Blob([...parts, ']']);
}

/** Converts piece by piece: several megabytes at once would freeze a slow phone for a second. */
async function toBlob(text: string): Promise<Blob> {
  const pieces: Blob[] = [];
  for (let start = 0; start < text.length; start += pieceLength) {
    pieces.push(new Blob([text.slice(start, start + pieceLength)]));
    await firstValueFrom(timer(0));
  }
  return new Blob(pieces);
}

function participantOf(token: string | null): MessageParticipant {
  return {
    name:
      JwtHelper.getPreferredName(token) ||
      `${JwtHelper.getFirstName(token) ?? ''} ${JwtHelper.getLastName(token) ?? ''}`,
    participantId: JwtHelper.getPatientUid(token) ?? '',
    participantType: 'Patient',
    canInitiate: true,
  };
}
