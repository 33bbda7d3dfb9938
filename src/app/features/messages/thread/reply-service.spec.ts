import type { ThreadMessage } from '../../../api/secure-messaging/message';
import { createDraftReply } from './reply-service';

const person = (participantId: string) => ({ participantId, name: '', participantType: '', canInitiate: true });
const maya = person('maya');
const ids = (people: ThreadMessage['cc']) => people?.map((one) => one?.participantId).join(' ');

const received: ThreadMessage = {
  id: 'received',
  subject: 'Sleep',
  from: person('lee'),
  to: [maya, null, person('desk'), person('lee')],
  cc: [person('billing'), null, maya, person('billing')],
  attachments: [],
  draft: false,
};
const sent: ThreadMessage = { ...received, id: 'sent', from: maya, to: [person('desk')] };
const draft: ThreadMessage = { ...sent, id: 'draft', subject: '', content: 'Dear', snippet: 'Dear', draft: true };

it('answers the last received message, to everybody but the patient, and each once', () => {
  const reply = createDraftReply([{ ...received, from: person('old') }, received, null, sent], maya);
  expect([ids(reply.to), ids(reply.cc)]).toEqual(['lee desk', 'billing']);
  expect(reply).toMatchObject({ id: undefined, subject: 'Sleep', from: maya, draft: true });
});

it('goes on with a draft that was left behind', () => {
  const { id, content, snippet } = draft;
  expect(createDraftReply([received, draft], maya)).toMatchObject({ id, subject: 'Sleep', content, snippet });
});

it.each([null, undefined])('answers those who are still there when the last sender has left (%s)', (from) => {
  const fromNobody = { ...received, from } as ThreadMessage;
  expect(ids(createDraftReply([fromNobody], maya).to)).toBe('desk lee');
  expect(ids(createDraftReply([received, { ...fromNobody, to: [maya] }], maya).to)).toBe('lee desk');
});

it.each([
  ['the practice hasn’t written', sent],
  ['only somebody who has left has written', { ...received, from: null, to: [maya] }],
])('has nobody to answer where %s', (_, message) => {
  expect(() => createDraftReply([message], maya)).toThrow('messages.NOBODY_TO_ANSWER');
});
