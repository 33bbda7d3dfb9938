import type { ThreadMessage } from '../../../api/secure-messaging/message';
import type { MessageParticipant } from '../../../api/secure-messaging/participant';
import { toMessageViews } from './message-view';

const person = (name: string): MessageParticipant => ({
  name,
  participantId: name,
  participantType: 'Provider',
  canInitiate: true,
});

it.each([
  ['names everybody who got a copy', [person('Billing'), null, person('maya')], 'Billing, me'],
  ['shows a message of which nobody got a copy', null, ''],
  ['shows a message that doesn’t say who got a copy', undefined, ''],
])('%s', (_, cc, names) => {
  const message = { from: person('Front desk'), to: [person('maya')], attachments: [] as [], draft: false, cc };
  const [view] = toMessageViews([message as unknown as ThreadMessage], 'maya', 'me');
  expect(view).toMatchObject({ from: 'Front desk', to: 'me', cc: names });
});

it.each([null, undefined])('shows a message without a sender (%s)', (from) => {
  const message = { from, to: [person('maya')], attachments: [], draft: false };
  expect(toMessageViews([message as unknown as ThreadMessage], 'maya', 'me')).toMatchObject([{ from: '', to: 'me' }]);
});
