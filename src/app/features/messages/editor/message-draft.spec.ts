import { TestBed } from '@angular/core/testing';
import { firstValueFrom, map, NEVER, type Observable, of, Subject, throwError, timer } from 'rxjs';
import type { AttachmentUpload, ThreadMessage } from '../../../api/secure-messaging/message';
import type { MessageThread } from '../../../api/secure-messaging/thread';
import { Overlays } from '../../../base/feedback/overlays';
import type { PickedFile } from '../../../shared/files/picked-file';
import { DraftAttachments } from '../attachments/draft-attachments';
import { SecureMessageService } from '../secure-message-service';
import { toMessageContent, toSnippet } from './message-content';
import { type DraftTexts, MessageDraft } from './message-draft';

const file = (name: string): PickedFile => ({ name, mimeType: 'text/plain', size: 2000, data: 'YWI\nj' });
/** With a field that only the practice knows. */
const old = { id: 'old', fileName: 'old.txt', fileSize: 1, fileMimeType: 'text/plain', isScanned: true };
const message: ThreadMessage = {
  id: 'm',
  subject: '',
  from: { name: 'Maya', participantId: 'p', participantType: 'Patient', canInitiate: true },
  to: [],
  attachments: [old],
  draft: true,
  sent: 'never',
  modified: 'yesterday',
};
const typed = (content: string) => (): DraftTexts => ({ subject: 'Sleep', to: [], content, snippet: content });
const opened = typed('')();

/** `calls` lists what the practice was asked. `failures` holds, by call, the error with which it fails once. */
let calls: string[];
let failures: Record<string, unknown>;
let saved: ThreadMessage | undefined;
let isDraft: boolean;

function answer<T>(call: string, value: T): Observable<T> {
  calls.push(call);
  const failure = failures[call];
  failures = Object.fromEntries(Object.entries(failures).filter(([name]) => name !== call));
  return failure ? throwError(() => failure) : of(value);
}

const newThread = new Subject<MessageThread>();
const practice: Partial<SecureMessageService> = {
  startNewThread: () => newThread,
  addAttachment: (_, __, [upload]: AttachmentUpload[]) => {
    const { name = '', type = '', image = '' } = upload ?? {};
    return answer(`add ${name}`, [{ id: `${name} ${image}`, fileName: name, fileSize: 3, fileMimeType: type }]);
  },
  deleteAttachment: (_, __, ids) => answer(`remove ${ids.join()}`, ids),
  saveAsDraft: (_, draft) => {
    saved = draft;
    return answer(`save ${draft.content ?? ''}`, null);
  },
  sendMessage: () => answer('send', null),
  startDraftReply: (threadId) => answer(`begin ${threadId}`, 'anew'),
  deleteDraftMessage: (threadId, id) => answer(`delete ${threadId} ${id}`, null),
  getThreadMessage: () => answer('ask', { ...message, draft: isDraft }),
};

const askAlert = vi.fn<Overlays['askAlert']>();
const showDismissToast = vi.fn<Overlays['showDismissToast']>();
const providers = [
  MessageDraft,
  DraftAttachments,
  { provide: SecureMessageService, useValue: practice },
  { provide: Overlays, useValue: { askAlert, showDismissToast } },
];

let draft: MessageDraft;
let attachments: DraftAttachments;

beforeEach(() => {
  [calls, failures, saved, isDraft] = [[], {}, undefined, true];
  showDismissToast.mockClear();
  TestBed.configureTestingModule({ providers });
  draft = TestBed.inject(MessageDraft);
  attachments = TestBed.inject(DraftAttachments);
  draft.open('t', message, opened);
});

const outcome = (step: Observable<string>) =>
  firstValueFrom(step).catch((failure: unknown) => (failure as Error).message);

it('uploads each file once, even when another one fails, and keeps the text meanwhile', async () => {
  attachments.add(file('a'));
  attachments.add(file('b'));
  failures = { 'add a': new Error('offline') };
  expect(await outcome(draft.send(typed('hello')))).toBe('offline');
  expect(calls).toEqual(['save hello', 'add a', 'add b']);
  expect(attachments.files().map(({ fileName, hasFailed }) => [fileName, hasFailed])).toEqual([
    ['old.txt', undefined],
    ['a', true],
    ['b', undefined],
  ]);

  calls = [];
  expect(await outcome(draft.send(typed('hello')))).toBe('sendMessage');
  expect(calls).toEqual(['save hello', 'add a', 'save hello', 'send']);
  const added = { fileSize: 3, fileMimeType: 'text/plain' };
  expect(saved?.attachments).toEqual([
    old,
    { ...added, id: 'a YWIj', fileName: 'a' },
    { ...added, id: 'b YWIj', fileName: 'b' },
  ]);
  expect(saved).not.toHaveProperty('sent');
  expect(saved).not.toHaveProperty('modified');
});

it('counts a draft as deleted that the practice no longer has, even when it may have been sent', async () => {
  failures = { send: new Error('lost'), ask: new Error('lost, too') };
  await outcome(draft.send(typed('hello')));
  failures = { ask: { status: 404 }, 'delete t m': { status: 404 } };
  expect(await outcome(draft.delete())).toBe('deleteDraftMessage');
});

it.each([
  ['in its conversation', {}, ['save hello', 'begin t', 'save hello', 'delete t anew']],
  ['in a new one', { 'begin t': { status: 404 } }, ['save hello', 'begin t', 'save hello', 'delete new m']],
])('saves what is typed %s when its draft was deleted elsewhere', async (_, alsoGone, expected) => {
  draft.open('t', { ...message, attachments: [] }, opened);
  failures = { 'save hello': { status: 404 }, ...alsoGone };
  const startNewThread = vi
    .spyOn(practice, 'startNewThread')
    .mockReturnValue(of({ id: 'new', messageList: { messages: [message] } }));
  expect(await outcome(draft.save(typed('hello')))).toBe('saveAsDraft');
  await outcome(draft.delete());
  expect(calls).toEqual(expected);
  startNewThread.mockRestore();
});

it('saves what is typed when its draft was deleted elsewhere with a file, once that is taken out', async () => {
  const save = () => {
    failures = { 'save hello': { status: 404 } };
    return outcome(draft.save(typed('hello')));
  };
  expect(await save()).not.toBe('saveAsDraft');
  const [old] = attachments.files();
  if (old) attachments.remove(old);
  expect(await save()).toBe('saveAsDraft');
  expect(attachments.files()).toEqual([]);
});

it('counts a file as removed that the practice no longer has', async () => {
  const [old] = attachments.files();
  if (old) attachments.remove(old);
  failures = { 'remove old': { status: 404 } };
  expect(await outcome(draft.save(typed('')))).toBe('saveAsDraft');
  expect(attachments.files()).toEqual([]);
  expect(saved?.attachments).toEqual([]);
});

it('saves without a file that is taken out after the answer to its upload got lost', async () => {
  attachments.add(file('a'));
  failures = { 'add a': new Error('lost') };
  expect(await outcome(draft.save(typed('hello')))).toBe('lost');
  const added = attachments.files().at(-1);
  if (added) attachments.remove(added);
  calls = [];
  expect(await outcome(draft.save(typed('hello')))).toBe('saveAsDraft');
  expect(calls).toContain('save hello');
});

it('saves in order, and a file that is taken out during its upload goes', async () => {
  const upload = new Subject<void>();
  const addAttachment = vi
    .spyOn(practice, 'addAttachment')
    .mockImplementation(() =>
      upload.pipe(map(() => [{ id: 'late', fileName: 'a', fileSize: 3, fileMimeType: 'text/plain' }])),
    );
  attachments.add(file('a'));
  const first = outcome(draft.save(typed('one')));
  const added = attachments.files().at(-1);
  if (added) attachments.remove(added);
  const second = outcome(draft.save(typed('two')));
  await firstValueFrom(timer(0));
  expect(calls).toEqual(['save one']);
  upload.next();
  upload.complete();
  await Promise.all([first, second]);
  expect(calls).toEqual(['save one', 'save one', 'save two', 'remove late', 'save two']);
  addAttachment.mockRestore();
});

it.each([
  // "three" is saved twice: the unanswered save of "two" may reach the practice after the first of them.
  ['is sent', () => draft.send(typed('three')), ['save three', 'save three', 'send']],
  ['is deleted', () => draft.delete(), ['delete t m']],
])('gives up a save that nobody waits for when the next one comes, or the message %s', async (_, end, expected) => {
  const hanging = new Subject<null>();
  const saveAsDraft = vi.spyOn(practice, 'saveAsDraft').mockReturnValueOnce(hanging).mockReturnValueOnce(hanging);
  for (const text of ['one', 'two']) draft.keepTexts(typed(text)).subscribe();
  expect(saveAsDraft).toHaveBeenCalledTimes(2);
  await outcome(end());
  expect(hanging.observed).toBe(false);
  expect(calls).toEqual(expected);
  saveAsDraft.mockRestore();
});

it('begins a deleted draft again only once, even when the next step doesn’t wait for the save', async () => {
  const anew = new Subject<string>();
  const startDraftReply = vi.spyOn(practice, 'startDraftReply').mockReturnValue(anew);
  const saveAsDraft = vi.spyOn(practice, 'saveAsDraft').mockImplementation((_, { id, content = '' }) => {
    calls.push(`save ${content} in ${id}`);
    return id === 'm' ? throwError(() => ({ status: 404 })) : of(null);
  });
  draft.open('t', { ...message, attachments: [] }, opened);
  draft.keepTexts(typed('one')).subscribe();
  const next = outcome(draft.save(typed('two')));
  anew.next('anew');
  anew.complete();
  expect(await next).toBe('saveAsDraft');
  expect(calls.at(-1)).toBe('save two in anew');
  expect(startDraftReply).toHaveBeenCalledTimes(1);
  startDraftReply.mockRestore();
  saveAsDraft.mockRestore();
});

it('asks whether to wait for a slow file, until the file has arrived', async () => {
  vi.useFakeTimers();
  const upload = new Subject<never>();
  const addAttachment = vi.spyOn(practice, 'addAttachment').mockReturnValue(upload);
  askAlert.mockReturnValue(new Promise(() => undefined));
  attachments.add(file('a'));
  const save = outcome(draft.save(typed('hello')));
  await vi.advanceTimersByTimeAsync(2999);
  expect(askAlert).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  const [, signal] = askAlert.mock.lastCall ?? [];
  expect(signal?.aborted).toBe(false);
  upload.error(new Error('offline'));
  expect(await save).toBe('offline');
  expect(signal?.aborted).toBe(true);
  addAttachment.mockRestore();
  vi.useRealTimers();
});

it.each([
  ['it was sent, only the answer was lost', { send: new Error('lost') }, false, 'sendMessage', ['save', 'send', 'ask']],
  ['it was not sent', { send: new Error('lost') }, true, 'lost', ['save', 'send', 'ask']],
  ['the practice refuses it', { send: { message: 'no', status: 400 } }, true, 'no', ['save', 'send']],
])('knows after a failed send: %s', async (_, failing, isStillDraft, expected, asked) => {
  [failures, isDraft] = [failing, isStillDraft];
  expect(await outcome(draft.send(typed('hello')))).toBe(expected);
  expect(calls.map((call) => call.split(' ')[0])).toEqual(asked);
});

it('asks before the next step when nobody could say whether it was sent', async () => {
  failures = { send: new Error('lost'), ask: new Error('lost, too') };
  expect(await outcome(draft.send(typed('hello')))).toBe('lost');
  [calls, isDraft] = [[], false];
  for (const step of [draft.send(typed('hello')), draft.save(typed('hello')), draft.delete()]) {
    expect(await outcome(step)).toBe('sendMessage');
  }
  expect(calls).toEqual(['ask', 'ask', 'ask']);
});

it('saves again what is saved already only to send it, or when it is gone: another device may have gone on with it', async () => {
  for (const text of ['one', 'one', 'two', 'two']) draft.keepTexts(typed(text)).subscribe();
  expect(calls).toEqual(['save one', 'save two']);
  calls = [];
  for (const failure of [undefined, new Error('offline'), { status: 404 }]) {
    failures = { ask: failure };
    expect(await outcome(draft.save(typed('two')))).toBe('saveAsDraft');
  }
  await outcome(draft.send(typed('two')));
  expect(calls).toEqual(['ask', 'ask', 'ask', 'save two', 'save two', 'send']);
});

it('sends nothing again that another device has sent, even when the answer to the last save got lost', async () => {
  const sent = { ...message, ...typed('hello')(), draft: false };
  const getThreadMessage = vi.spyOn(practice, 'getThreadMessage').mockReturnValue(of(sent));
  for (const [failure, expected] of [
    [new Error('lost'), 'lost'],
    [{ status: 409 }, 'sendMessage'],
  ] as const) {
    failures = { 'save hello': failure };
    expect(await outcome(draft.send(typed('hello')))).toBe(expected);
  }
  expect(calls).toEqual(['save hello', 'save hello']);
  getThreadMessage.mockRestore();
});

it('looks only for three seconds whether what is saved is still there', async () => {
  vi.useFakeTimers();
  const getThreadMessage = vi.spyOn(practice, 'getThreadMessage').mockReturnValue(NEVER);
  const step = vi.fn();
  draft.save(() => opened).subscribe(step);
  await vi.advanceTimersByTimeAsync(3000);
  expect(step).toHaveBeenCalledExactlyOnceWith('saveAsDraft');
  expect(calls).toEqual([]);
  getThreadMessage.mockRestore();
  vi.useRealTimers();
});

it.each([
  ['sends', () => draft.send(typed('more')), ['begin t', 'save more in anew', 'send']],
  ['saves by itself', () => draft.keepTexts(typed('more')), ['begin t', 'save more in anew']],
])('%s what was changed since another device has sent the draft in a new one', async (_, end, expected) => {
  isDraft = false;
  const saveAsDraft = vi.spyOn(practice, 'saveAsDraft').mockImplementation((_, { id, content = '', attachments }) => {
    if (id === 'm') return throwError(() => ({ status: 409 }));
    expect(attachments).toEqual([]);
    return answer(`save ${content} in ${id}`, null);
  });
  await firstValueFrom(end());
  expect(calls.filter((call) => call !== 'ask')).toEqual(expected);
  expect(showDismissToast).toHaveBeenCalledExactlyOnceWith('messages.SENT_BEFORE', 'information');
  saveAsDraft.mockRestore();
});

it('leaves no empty draft behind when the editor is closed before the practice has answered', () => {
  TestBed.resetTestingModule();
  calls = [];
  TestBed.configureTestingModule({ providers });
  TestBed.inject(MessageDraft).begin().subscribe().unsubscribe();
  TestBed.resetTestingModule();
  newThread.next({ id: 'new', messageList: { messages: [message] } });
  newThread.complete();
  expect(calls).toEqual(['delete new m']);
});

it('begins the snippet of a message with whole characters only', () => {
  expect(toSnippet('x'.repeat(98) + '😀😀')).toBe('x'.repeat(98) + '😀');
  expect(toSnippet('x'.repeat(99) + '😀😀')).toBe('x'.repeat(99));
});

it('writes what is typed as HTML that shows just that', () => {
  expect(toMessageContent('a<b é\u00a0&\n\ua000 😀')).toBe('a&#60;b &#233;&#160;&#38;\n\ua000 😀');
});
