import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type {
  AttachmentContent,
  MessageAttachment,
  ThreadMessage,
} from '../../src/app/api/secure-messaging/message.ts';
import type { MessageParticipant } from '../../src/app/api/secure-messaging/participant.ts';
import { type Account, newUsers } from '../people.ts';
import { type Letter, mayasLetters, welcome } from './letters.ts';

export interface Thread {
  readonly id: string;
  /** Oldest first. */
  messages: ThreadMessage[];
  isUnread: boolean;
  isArchived: boolean;
  /** Nobody can write in it any more. */
  readonly isLocked: boolean;
}

export interface PatientMailbox {
  readonly owner: MessageParticipant;
  readonly contacts: readonly MessageParticipant[];
  threads: Thread[];
}

const colleague = (name: string): MessageParticipant => ({
  name,
  participantId: name.toLowerCase().replace(/\W+/g, '-'),
  participantType: 'Provider',
  canInitiate: true,
});

export const [frontDesk, ...team] = [colleague('Front desk'), colleague('Dr. Elena Ruiz'), colleague('Billing')];
const moreOfTheTeam = [
  'Dr. Amir Haddad',
  'Dr. Grace Okafor',
  'Dr. Jonas Lindqvist',
  'Dr. Mei Chen',
  'Group sessions',
  'Nurse Patricia Nowak',
  'Pharmacy',
  'Records',
  'Social work',
].map(colleague);

/** The beginning of a message without its markup. */
export const snippetOf = (html: string) =>
  html
    .replace(/<(style|script)[\s\S]*?<\/\1>|<[^>]+>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, 100);

export function newMessagingState() {
  /** By attachment id. */
  const messageFiles = new Map<string, AttachmentContent>();
  const pdf = readFileSync(new URL('../files/two-pages.pdf', import.meta.url));

  const attach = (fileName: string): MessageAttachment => {
    const id = randomUUID();
    messageFiles.set(id, { name: fileName, type: 'application/pdf', image: pdf.toString('base64') });
    return { id, fileName, fileSize: pdf.length, fileMimeType: 'application/pdf' };
  };

  const mailboxOf = ({ patientUid, clientId, firstName, preferredName = firstName }: Account): PatientMailbox => {
    const isMaya = patientUid === 'patient-1001';
    // In the second practice patients may only answer.
    const contacts = clientId === 8 ? [] : [frontDesk, ...team, ...(isMaya ? moreOfTheTeam : [])];
    const owner: MessageParticipant = {
      name: preferredName,
      participantId: patientUid,
      participantType: 'Patient',
      canInitiate: contacts.length > 0,
    };
    const write = ({ from, to, subject, content, daysAgo, files = [], isDraft = false }: Letter): ThreadMessage => {
      const time = new Date(Date.now() - daysAgo * 86_400_000).toISOString();
      return {
        id: randomUUID(),
        subject,
        content,
        snippet: snippetOf(content),
        from: from ? colleague(from) : from === null ? null : owner,
        to: isDraft ? [] : [from !== undefined ? owner : to ? colleague(to) : frontDesk],
        cc: [],
        attachments: files.map(attach),
        draft: isDraft,
        modified: time,
        ...(!isDraft && { sent: time }),
      };
    };
    const threads = (isMaya ? mayasLetters : welcome).map(({ letters, is = [] }) => ({
      id: randomUUID(),
      messages: letters.map(write),
      isUnread: is.includes('unread'),
      isArchived: is.includes('archived'),
      isLocked: is.includes('locked'),
    }));
    return { owner, contacts, threads };
  };

  const accounts = newUsers().flatMap((user) => user.accounts);
  return {
    /** By patient uid, which is the mailbox's id, too. */
    mailboxes: Object.fromEntries(accounts.map((account) => [account.patientUid, mailboxOf(account)])),
    messageFiles,
    /** The next message is sent, but the app gets no answer. */
    losesAnswerToNextMessage: false,
  };
}
