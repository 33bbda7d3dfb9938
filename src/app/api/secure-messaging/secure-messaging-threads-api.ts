/*
 * Describes the work on threads, their messages and the attachments of those messages. The
 * addresses are nested: an attachment is reached through its message, a message through its thread
 * and a thread through its mailbox, so the outer ids must be known first. To write a message, open
 * or pick a thread, post a draft to it, add files and then send it. Adding files and sending both
 * name a message id, so the draft has to be at the service before either.
 */
import { Injectable } from '@angular/core';
import { body, json, noAccept, path, query } from '../../base/api/rest-client';
import type { AttachmentContent, MessageAttachment, MessageDraft, ThreadMessage } from './message';
import type { MessageParticipant } from './participant';
import { SecureMessagingClient } from './secure-messaging-client';
import type { MessageThread, ThreadSummaryPage } from './thread';

@Injectable({ providedIn: 'root' })
export class SecureMessagingThreadsApi extends SecureMessagingClient {
  /**
   * Acts on the whole mailbox; no thread can be picked out.
   */
  readonly v1SecureMessagingMailboxesMailboxIdEmptyTrashPost = this.operation('POST /v1/secure-messaging/mailboxes/{mailboxId}/empty-trash', noAccept(), path('mailboxId'));
  /**
   * Lists one folder a page at a time. The answer is a `ThreadSummaryPage`, not full threads; the
   * thread itself is fetched by its id.
   */
  readonly v1SecureMessagingMailboxesMailboxIdFoldersFolderThreadsGet = this.operation('GET /v1/secure-messaging/mailboxes/{mailboxId}/folders/{folder}/threads', json<ThreadSummaryPage>(), path('mailboxId'), path('folder'), query('pageNumber'), query('pageSize'));
  /**
   * Opens a thread: the body is a single participant, and the answer is the thread whose id the
   * calls for messages need.
   */
  readonly v1SecureMessagingMailboxesMailboxIdPost = this.operation('POST /v1/secure-messaging/mailboxes/{mailboxId}', json<MessageThread>(), path('mailboxId'), body<MessageParticipant>());
  readonly v1SecureMessagingMailboxesMailboxIdTagsTagNameThreadsGet = this.operation('GET /v1/secure-messaging/mailboxes/{mailboxId}/tags/{tagName}/threads', json(), path('mailboxId'), path('tagName'), query('pageNumber'), query('pageSize'));
  /**
   * The tag is part of the path, so for thread `t1` and tag `x` the address ends in
   * `/threads/t1/add-tag/x`. `lock` and `unlock` take their tag in the query instead.
   */
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdAddTagTagPost = this.operation('POST /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/add-tag/{tag}', noAccept(), path('mailboxId'), path('threadId'), path('tag'));
  /**
   * Names the thread alone, so it concerns the thread with all its messages; a single message has
   * its own DELETE.
   */
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdDelete = this.operation('DELETE /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}', noAccept(), path('mailboxId'), path('threadId'));
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdGet = this.operation('GET /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}', json<MessageThread>(), path('mailboxId'), path('threadId'));
  /**
   * Undone by `unlock`, which takes the same parameters, `tag` included.
   */
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdLockPost = this.operation('POST /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/lock', noAccept(), path('mailboxId'), path('threadId'), query('tag'));
  /**
   * The answer may be one attachment or a list, so callers must handle both. The compiler sees
   * just a `Blob` and cannot check the JSON inside it. Base64 makes files a third larger: 3 MB
   * becomes 4 MB of text.
   */
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesMessageIdAttachmentsAddPost = this.operation(
    'POST /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/messages/{messageId}/attachments/add',
    noAccept<MessageAttachment | MessageAttachment[]>(),
    path('mailboxId'),
    path('threadId'),
    path('messageId'),
    body<Blob>(), // an `AttachmentUpload[]` as JSON; sending so long a text as a string would freeze the page
  );
  /**
   * Needs the attachment's id, which a `MessageAttachment` lacks until its file is uploaded.
   */
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesMessageIdAttachmentsAttachmentIdDelete = this.operation(
    'DELETE /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/messages/{messageId}/attachments/{attachmentId}',
    noAccept(),
    path('mailboxId'),
    path('threadId'),
    path('messageId'),
    path('attachmentId'),
  );
  /**
   * The file arrives as base64 text within JSON, not as raw bytes, so `image` must be decoded
   * before it is saved or opened.
   */
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesMessageIdAttachmentsAttachmentIdGet = this.operation(
    'GET /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/messages/{messageId}/attachments/{attachmentId}',
    json<AttachmentContent>(),
    path('mailboxId'),
    path('threadId'),
    path('messageId'),
    path('attachmentId'),
  );
  /**
   * Files a single attachment as a document; the call of the same name further down does so for a
   * whole thread. The body is untyped in both.
   */
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesMessageIdAttachmentsAttachmentIdSaveAsDocumentPut = this.operation(
    'PUT /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/messages/{messageId}/attachments/{attachmentId}/save-as-document',
    noAccept(),
    path('mailboxId'),
    path('threadId'),
    path('messageId'),
    path('attachmentId'),
    body(),
  );
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesMessageIdDelete = this.operation('DELETE /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/messages/{messageId}', noAccept(), path('mailboxId'), path('threadId'), path('messageId'));
  /**
   * Gives a `ThreadMessage`, in which the id is certain, unlike in a `MessageDraft`.
   */
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesMessageIdGet = this.operation('GET /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/messages/{messageId}', json<ThreadMessage>(), path('mailboxId'), path('threadId'), path('messageId'));
  /**
   * Has no body: what is sent is the message as the service holds it, so later changes to the text
   * must reach the service first.
   */
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesMessageIdSendPost = this.operation('POST /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/messages/{messageId}/send', noAccept(), path('mailboxId'), path('threadId'), path('messageId'));
  /**
   * Stores a message in the thread without sending it, which is a call of its own. The answer is a
   * bare string, not the message.
   */
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMessagesPost = this.operation('POST /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/messages', json<string>(), path('mailboxId'), path('threadId'), body<MessageDraft>());
  /**
   * Both the thread and the folder it goes to are in the path; the folder it leaves is not named.
   */
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdMoveFolderDestinationPost = this.operation('POST /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/move-folder/{destination}', noAccept(), path('mailboxId'), path('threadId'), path('destination'));
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdPreviewGet = this.operation('GET /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/preview', json(), path('mailboxId'), path('threadId'));
  /**
   * Marks the whole thread, not a message; `unread` reverses it.
   */
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdReadPost = this.operation('POST /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/read', noAccept(), path('mailboxId'), path('threadId'));
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdRemoveTagTagPost = this.operation('POST /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/remove-tag/{tag}', noAccept(), path('mailboxId'), path('threadId'), path('tag'));
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdSaveAsDocumentPut = this.operation('PUT /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/save-as-document', noAccept(), path('mailboxId'), path('threadId'), body());
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdUnlockPost = this.operation('POST /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/unlock', noAccept(), path('mailboxId'), path('threadId'), query('tag'));
  readonly v1SecureMessagingMailboxesMailboxIdThreadsThreadIdUnreadPost = this.operation('POST /v1/secure-messaging/mailboxes/{mailboxId}/threads/{threadId}/unread', noAccept(), path('mailboxId'), path('threadId'));
  /**
   * Paged like the listings by folder and by tag, but its answer is untyped.
   */
  readonly v1SecureMessagingMailboxesMailboxIdUnreadThreadsGet = this.operation('GET /v1/secure-messaging/mailboxes/{mailboxId}/unread/threads', json(), path('mailboxId'), query('pageNumber'), query('pageSize'));
}
