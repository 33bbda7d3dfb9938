import { randomUUID } from 'node:crypto';
import type { AttachmentUpload, MessageDraft, ThreadMessage } from '../../src/app/api/secure-messaging/message.ts';
import type { MessageParticipant } from '../../src/app/api/secure-messaging/participant.ts';
import type { MessageThread, ThreadSummaryPage } from '../../src/app/api/secure-messaging/thread.ts';
import type { Answer, Call, Handler, Service } from '../service.ts';
import { state } from '../state.ts';
import { newDraft, save, send, startThread, summaryOf, threadsIn } from './mailboxes.ts';
import type { PatientMailbox, Thread } from './messaging-state.ts';

// A mailbox's id is its patient's uid. Named `{patientUid}`, it lets practice.ts refuse other patients.
const mailboxPath = '/v1/secure-messaging/mailboxes/{patientUid}';
const threadPath = `${mailboxPath}/threads/{threadId}`;
const messagePath = `${threadPath}/messages/{messageId}`;

const inMailbox =
  (answer: (mailbox: PatientMailbox, call: Call) => Answer): Handler =>
  (call) => {
    const mailbox = state.mailboxes[String(call.claims['sub'])];
    return mailbox ? answer(mailbox, call) : [404];
  };

const inThread = (answer: (thread: Thread, call: Call, mailbox: PatientMailbox) => Answer): Handler =>
  inMailbox((mailbox, call) => {
    const thread = mailbox.threads.find(({ id }) => id === call.path['threadId']);
    return thread ? answer(thread, call, mailbox) : [404];
  });

const withMessage = (
  answer: (message: ThreadMessage, thread: Thread, call: Call, mailbox: PatientMailbox) => Answer,
): Handler =>
  inThread((thread, call, mailbox) => {
    const message = thread.messages.find(({ id }) => id === call.path['messageId']);
    return message ? answer(message, thread, call, mailbox) : [404];
  });

/** Refuses to change a message that is sent. */
const withDraft = (answer: Parameters<typeof withMessage>[0]): Handler =>
  withMessage((message, ...others) => (message.draft ? answer(message, ...others) : [409]));

const asRecord = ({ id, messages }: Thread): MessageThread => ({ id, messageList: { messages } });

export const messaging: Service = {
  routes: {
    'GET /v1/secure-messaging/mailboxes': inMailbox(({ owner }) => [200, [{ persona: owner }]]),

    [`GET ${mailboxPath}/contacts`]: inMailbox(({ contacts }) => [200, contacts]),

    [`GET ${mailboxPath}/threads`]: inMailbox(({ threads, owner }) => [
      200,
      { threads: Object.fromEntries(threads.map((thread) => [thread.id, summaryOf(thread, owner)])) },
    ]),

    [`GET ${mailboxPath}/folders/{folder}/threads`]: inMailbox((mailbox, { path, query }) => {
      const threads = threadsIn(mailbox, path['folder'] ?? '');
      const [page, size] = [Number(query.get('pageNumber')), Number(query.get('pageSize'))];
      const answer: ThreadSummaryPage = {
        items: threads.slice((page - 1) * size, page * size),
        currentPage: page,
        totalPages: Math.ceil(threads.length / size),
      };
      return [200, answer];
    }),

    // Begins a thread with an empty draft.
    [`POST ${mailboxPath}`]: inMailbox((mailbox, { body }) =>
      mailbox.owner.canInitiate
        ? [200, asRecord(startThread(mailbox, newDraft(body as MessageParticipant)))]
        : [403, { errorMessage: 'This patient may only answer.' }],
    ),

    [`GET ${threadPath}`]: inThread((thread) => [200, asRecord(thread)]),

    // Saves a draft, a new one if the request has no id, and answers its id.
    [`POST ${threadPath}/messages`]: inThread((thread, { body }) => {
      const sent = body as MessageDraft;
      if (thread.isLocked) return [403, { errorMessage: 'This conversation is closed.' }];
      const draft = sent.id ? thread.messages.find(({ id }) => id === sent.id) : newDraft(sent.from);
      if (!draft) return [404];
      if (!draft.draft) return [409, { errorMessage: 'This message is sent.' }];
      if (!sent.id) thread.messages.push(draft);
      save(thread, draft, sent);
      return [200, draft.id];
    }),

    [`GET ${messagePath}`]: withMessage((message) => [200, message]),

    [`DELETE ${messagePath}`]: withDraft((draft, thread, _, mailbox) => {
      thread.messages = thread.messages.filter((message) => message !== draft);
      if (!thread.messages.length) mailbox.threads = mailbox.threads.filter((one) => one !== thread);
      return [204];
    }),

    [`POST ${messagePath}/send`]: withDraft((draft, thread) => {
      if (!draft.to.some(Boolean)) return [400, { errorMessage: 'This message is to nobody.' }];
      send(thread, draft);
      if (!state.losesAnswerToNextMessage) return [204];
      state.losesAnswerToNextMessage = false;
      return [0];
    }),

    [`POST ${messagePath}/attachments/add`]: withDraft((draft, _, { body }) => {
      const added = (body as AttachmentUpload[]).map((file) => {
        const id = randomUUID();
        state.messageFiles.set(id, file);
        const fileSize = Buffer.from(file.image, 'base64').length;
        return { id, fileName: file.name, fileSize, fileMimeType: file.type };
      });
      draft.attachments.push(...added);
      return [200, added];
    }),

    [`DELETE ${messagePath}/attachments/{attachmentId}`]: withDraft((draft, _, { path }) => {
      const at = draft.attachments.findIndex(({ id }) => id === path['attachmentId']);
      if (at < 0) return [404];
      draft.attachments.splice(at, 1);
      return [204];
    }),

    [`GET ${messagePath}/attachments/{attachmentId}`]: withMessage(({ attachments }, _, { path }) => {
      const id = attachments.find((file) => file.id === path['attachmentId'])?.id;
      const content = id && state.messageFiles.get(id);
      return content ? [200, content] : [404];
    }),

    [`POST ${threadPath}/move-folder/{destination}`]: inThread((thread, { path }, mailbox) => {
      thread.isArchived = path['destination'] === 'Archived';
      if (path['destination'] === 'Trash') mailbox.threads = mailbox.threads.filter((one) => one !== thread);
      return [204];
    }),

    [`POST ${threadPath}/read`]: inThread((thread) => {
      thread.isUnread = false;
      return [204];
    }),

    [`POST ${threadPath}/unread`]: inThread((thread) => {
      thread.isUnread = true;
      return [204];
    }),
  },
};
