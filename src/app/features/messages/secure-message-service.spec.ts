import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, lastValueFrom, type Observable } from 'rxjs';
import type { ThreadMessage } from '../../api/secure-messaging/message';
import { MissingTokenError } from '../../base/errors/errors';
import { fillStorage } from '../../core/storage/fill-storage.testing';
import { SecureMessageService } from './secure-message-service';

beforeEach(() => {
  fillStorage({ sub: 'p1', name: '', given_name: 'Ana', family_name: 'Ruiz' });
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), provideHttpClientTesting()],
  });
});

const service = () => TestBed.inject(SecureMessageService);

it('calls the patient by the preferred name, otherwise by first and last name', async () => {
  const patient = { participantId: 'p1', participantType: 'Patient', canInitiate: true };
  expect(await firstValueFrom(service().getParticipantContact())).toEqual({ name: 'Ana Ruiz', ...patient });
  fillStorage({ sub: 'p1', name: 'Anita', given_name: 'Ana', family_name: 'Ruiz' });
  expect(await firstValueFrom(service().getParticipantContact())).toEqual({ name: 'Anita', ...patient });
});

it('fills in the lists for which the practice sends null', async () => {
  const message = { id: 'm', to: null, attachments: null };
  const filled = { id: 'm', to: [], attachments: [] };
  const answerTo = async <T>(request: Observable<T>, answer: object | null) => {
    const result = firstValueFrom(request);
    TestBed.inject(HttpTestingController)
      .expectOne(() => true)
      .flush(answer);
    return result;
  };
  const thread = { id: 't', messageList: { messages: [message, null] } };
  const filledThread = { id: 't', messageList: { messages: [filled, null] } };
  expect(await answerTo(service().startNewThread(), thread)).toEqual(filledThread);
  expect(await answerTo(service().getThread('t'), thread)).toEqual(filledThread);
  expect(await answerTo(service().getThreadMessage('t', 'm'), message)).toEqual(filled);
  expect(await answerTo(service().getThreadMessage('t', 'm'), null)).toBeNull();
  const page = { currentPage: 1, totalPages: 0 };
  expect(await answerTo(service().getInboxMessages(1, 10), { ...page, items: null })).toEqual({ ...page, items: [] });
});

it('writes an answer in the name of the patient, and saves a draft as it is', () => {
  const message = { id: 'm', subject: 'Sleep', from: { name: 'Dr. Lee' }, draft: false } as ThreadMessage;
  const http = TestBed.inject(HttpTestingController);

  service().startDraftReply('t', message).subscribe();
  const reply = http.expectOne((request) => request.url.endsWith('/mailboxes/p1/threads/t/messages')).request;
  expect(reply.body).toMatchObject({ subject: 'Sleep', from: { participantId: 'p1' }, draft: true });

  service().saveAsDraft('t', message).subscribe();
  expect(http.expectOne((request) => request.url.endsWith('/threads/t/messages')).request.body).toEqual(message);
});

it('starts nothing for somebody who is signed out', async () => {
  fillStorage();
  await expect(firstValueFrom(service().startNewThread())).rejects.toThrow(MissingTokenError);
  TestBed.inject(HttpTestingController).verify();
});

it.each([
  ['a list', (file: object) => [file]],
  ['a single record', (file: object) => file],
])('uploads files as JSON, and accepts %s as an answer', async (_, answer) => {
  const files = [
    { name: 'My "diary".pdf', type: 'application/pdf', image: 'YWJj' },
    { name: 'b', type: 'text/plain', image: '' },
  ];
  const added = firstValueFrom(service().addAttachment('t', 'm', files));
  const http = TestBed.inject(HttpTestingController);
  const request = await vi.waitFor(() => http.expectOne(({ method }) => method === 'POST'));
  expect(JSON.parse(await (request.request.body as Blob).text())).toEqual(files);
  request.flush(answer({ id: 'new' }));
  expect(await added).toEqual([{ id: 'new' }]);
});

it('deletes files at once, and answers when all are gone', async () => {
  const http = TestBed.inject(HttpTestingController);
  const answer = lastValueFrom(service().deleteAttachment('t', 'm', ['a', 'b']));
  for (const deletion of http.match(({ method }) => method === 'DELETE')) deletion.flush(null);
  expect(await answer).toEqual(['a', 'b']);

  expect(await lastValueFrom(service().deleteAttachment('t', 'm', []), { defaultValue: 'nothing' })).toBe('nothing');
  http.verify();
});
