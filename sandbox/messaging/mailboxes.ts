import { randomUUID } from 'node:crypto';
import type { MessageDraft, ThreadMessage } from '../../src/app/api/secure-messaging/message.ts';
import type { MessageParticipant } from '../../src/app/api/secure-messaging/participant.ts';
import type { MessageLocation, ThreadSummary } from '../../src/app/api/secure-messaging/thread.ts';
import { state } from '../state.ts';
import { frontDesk, type PatientMailbox, snippetOf, type Thread } from './messaging-state.ts';

/** How long the practice needs for an answer. */
const timeToAnswer = 3000;

const isOf = (patient: MessageParticipant) => (message: ThreadMessage) =>
  message.from?.participantId === patient.participantId;

export function summaryOf({ id, messages, isUnread, isArchived, isLocked }: Thread, owner: MessageParticipant) {
  const out = messages.filter(({ draft }) => !draft);
  const sent = out.findLast(isOf(owner));
  const received = out.findLast((message) => !isOf(owner)(message));
  const draft = messages.findLast((message) => message.draft);
  const namesIn = (message?: ThreadMessage) => message?.to.flatMap((person) => person?.name ?? []).join(', ') ?? '';
  const locations: MessageLocation[] = [];
  if (received) locations.push(isArchived ? 'Archived' : 'Received');
  if (sent) locations.push('Sent');
  if (draft) locations.push('Draft');
  return {
    id,
    accents: [...(isUnread ? ['Unread' as const] : []), ...(isLocked ? ['Locked' as const] : [])],
    locations,
    subject: out[0]?.subject ?? '',
    draftSubject: draft?.subject ?? '',
    blurb: received?.snippet ?? '',
    sentBlurb: sent?.snippet ?? '',
    draftBlurb: draft?.snippet ?? '',
    from: received?.from?.name ?? '',
    sentTo: namesIn(sent),
    ...(sent?.sent && { sent: sent.sent }),
    ...(received?.sent && { received: received.sent }),
    ...(draft?.modified && { drafted: draft.modified }),
    hasDraft: draft !== undefined,
    hasAttachments: out.some(({ attachments }) => attachments.length > 0),
    draftHasAttachments: Boolean(draft?.attachments.length),
    draftMessageId: draft?.id ?? '',
  } satisfies ThreadSummary;
}

/** The newest first. */
export function threadsIn({ threads, owner }: PatientMailbox, location: string): ThreadSummary[] {
  const timeOf = ({ received, sent, drafted }: ThreadSummary) =>
    (location === 'Draft' ? drafted : location === 'Sent' ? sent : received) ?? '';
  return threads
    .map((thread) => summaryOf(thread, owner))
    .filter(({ locations }) => locations.some((one) => one === location))
    .sort((a, b) => timeOf(b).localeCompare(timeOf(a)));
}

export function newDraft(from: ThreadMessage['from']): ThreadMessage {
  return {
    id: randomUUID(),
    subject: '',
    content: '',
    snippet: '',
    from,
    to: [],
    cc: [],
    attachments: [],
    draft: true,
    modified: new Date().toISOString(),
  };
}

export function startThread(mailbox: PatientMailbox, message: ThreadMessage): Thread {
  const thread: Thread = { id: randomUUID(), messages: [message], isUnread: false, isArchived: false, isLocked: false };
  mailbox.threads.push(thread);
  return thread;
}

/** Keeps a draft as it is sent: what the app leaves out is gone, also attachments. */
export function save(thread: Thread, draft: ThreadMessage, sent: MessageDraft): void {
  const named = new Set(sent.attachments.map((file) => file.id));
  const attachments = draft.attachments.filter((file) => named.has(file.id));
  const saved = { ...sent, id: draft.id, attachments, draft: true, modified: new Date().toISOString() };
  thread.messages.splice(thread.messages.indexOf(draft), 1, saved);
}

/** Sends a draft; an answer comes after `timeToAnswer`. */
export function send(thread: Thread, message: ThreadMessage): void {
  const time = new Date().toISOString();
  Object.assign(message, { draft: false, sent: time, modified: time });
  const [to] = message.to.filter((person) => person !== null);
  setTimeout(() => {
    write(thread, to ?? frontDesk, message.from, message.subject, 'Thank you for writing. We will look into it today.');
  }, timeToAnswer).unref();
}

function write(
  thread: Thread,
  from: MessageParticipant,
  to: ThreadMessage['from'],
  subject: string,
  text: string,
): void {
  const content = `<p>Hello ${to?.name ?? ''},</p><p>${text}</p>`;
  const time = new Date().toISOString();
  const message = { ...newDraft(from), subject, content, snippet: snippetOf(content), to: [to], draft: false };
  thread.messages.push({ ...message, sent: time, modified: time });
  thread.isUnread = true;
  thread.isArchived = false;
}

export function writeToEverybody(): void {
  for (const mailbox of Object.values(state.mailboxes)) {
    const thread = startThread(mailbox, newDraft(frontDesk));
    thread.messages = [];
    write(thread, frontDesk, mailbox.owner, 'How are you?', 'We would like to know how your week was.');
  }
}
