import { inject, Injectable } from '@angular/core';
import { forkJoin, map, type Observable, switchMap } from 'rxjs';
import type { MessageDraft, ThreadMessage } from '../../../api/secure-messaging/message';
import type { MessageParticipant } from '../../../api/secure-messaging/participant';
import { MessageEditorMode } from '../editor/message-editor-mode';
import { SecureMessageService } from '../secure-message-service';

/** An answer, ready for the editor. */
export interface StartedReply {
  readonly mode: MessageEditorMode;
  readonly message: ThreadMessage;
}

/** Begins an answer to everybody in a conversation, or goes on with one begun before. */
@Injectable({ providedIn: 'root' })
export class ReplyService {
  private readonly messages = inject(SecureMessageService);

  /** Loads the conversation again: it may have got a draft since it was shown. */
  start(threadId: string): Observable<StartedReply> {
    return forkJoin({
      thread: this.messages.getThread(threadId),
      patient: this.messages.getParticipantContact(),
    }).pipe(
      map(({ thread, patient }) => createDraftReply(thread.messageList.messages, patient)),
      switchMap(({ id, ...reply }) =>
        id
          ? this.messages
              .saveAsDraft(threadId, { id, ...reply })
              .pipe(map(() => ({ mode: MessageEditorMode.Drafts, message: { id, ...reply } })))
          : this.messages
              .startDraftReply(threadId, reply)
              .pipe(map((newId) => ({ mode: MessageEditorMode.Reply, message: { id: newId, ...reply } }))),
      ),
    );
  }
}

/**
 * An answer to the last message with somebody left to answer, as a draft. It has an `id` if the patient has begun it
 * before.
 */
export function createDraftReply(thread: readonly (ThreadMessage | null)[], patient: MessageParticipant): MessageDraft {
  const messages = thread.filter((message) => message !== null);
  const others = (people: MessageDraft['to']) =>
    people
      .filter((person) => !!person)
      .filter(({ participantId }) => participantId !== patient.participantId)
      .filter(({ participantId }, at, all) => all.findIndex((one) => one.participantId === participantId) === at);
  const received = messages.findLast(
    ({ from, to }) => from?.participantId !== patient.participantId && others([from, ...to]).length > 0,
  );
  if (!received) throw new Error('messages.NOBODY_TO_ANSWER');
  const draft = messages.findLast((message) => message.draft);
  return {
    id: draft?.id,
    from: patient,
    to: others([received.from, ...received.to]),
    cc: others(received.cc ?? []),
    subject: draft?.subject || received.subject,
    content: draft?.content,
    snippet: draft?.snippet,
    attachments: draft?.attachments ?? [],
    draft: true,
  };
}
