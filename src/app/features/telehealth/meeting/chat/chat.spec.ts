import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { Overlays } from '../../../../base/feedback/overlays';
import { fillStorage } from '../../../../core/storage/fill-storage.testing';
import { StorageHelper } from '../../../../core/storage/storage-helper';
import { TelehealthFeatureFlagService } from '../../flags/telehealth-feature-flag-service';
import { TelehealthActions as TH } from '../../visits/telehealth-actions';
import type { TelehealthChatMessage, TelehealthParticipant } from '../../visits/telehealth-state';
import { TelehealthStore } from '../../visits/telehealth-store';
import { VisitEnd } from '../end/visit-end';
import { MobileStatusMessagesService } from '../messages/mobile-status-messages-service';
import { everyoneRecipient, offerRecipients, selectRecipient } from './chat-recipients';
import { encodeChatContent } from './encode-chat-content';
import { MeetingChat } from './meeting-chat';

describe('who can be written to', () => {
  const elena = { attendeeId: 'a1', name: 'Elena', externalId: '1' };
  const anh = { attendeeId: 'a2', name: 'Anh', externalId: '2' };

  it.each([
    ['everyone first, in a chat that is opened in the visit', [[everyoneRecipient, elena]], 'Everyone'],
    ['the provider, chosen before the visit started', [[elena], [everyoneRecipient, elena]], 'Elena'],
    ['somebody who has left', [[elena, anh], [anh]], 'Elena'],
    ['each only once', [[elena], [{ ...elena, attendeeId: 'again' }]], 'Elena'],
    ['nobody yet', [[]], undefined],
  ])('%s', (_, offers, expected) => {
    let offered: ReturnType<typeof offerRecipients> = [];
    let selected: ReturnType<typeof selectRecipient>;
    for (const candidates of offers) {
      offered = offerRecipients(offered, candidates);
      selected = selectRecipient(offered, selected);
    }
    expect(selected?.name).toBe(expected);
    expect(offered).toHaveLength(new Set(offers.flat().map(({ name }) => name)).size);
  });
});

it('keeps what was typed, whatever signs are in it', () => {
  const typed = `<b title="x">5 > 3 && 'yes'</b> &lt;\nnext`;
  const bubble = document.createElement('p');
  bubble.innerHTML = encodeChatContent(typed);
  expect(bubble.textContent).toBe(typed);
  bubble.innerHTML = `<i title="${encodeChatContent(typed)}"></i>`;
  expect(bubble.children[0]?.getAttribute('title')).toBe(typed);
});

it('marks and shows what others wrote since the last visit, until it is read', async () => {
  vi.useFakeTimers();
  fillStorage(null, [StorageHelper.LastReceviedMessageKey, 'old']);
  let closeChat: (() => void) | undefined;
  const openModal = vi.fn(() => new Promise<void>((resolve) => (closeChat = resolve)));
  const { signal } = new AbortController();
  TestBed.configureTestingModule({
    providers: [
      MeetingChat,
      provideTranslateService(),
      { provide: Overlays, useValue: { openModal } },
      { provide: TelehealthFeatureFlagService, useValue: { hasEnableChatButtonRelocation: () => of(true) } },
      { provide: MobileStatusMessagesService, useValue: {} },
      { provide: VisitEnd, useValue: { signal } },
    ],
  });
  const store = TestBed.inject(TelehealthStore);
  const chat = TestBed.inject(MeetingChat);
  const write = (id: string, attendeeId = 'elena') => {
    const sender = { attendeeId } as TelehealthParticipant;
    const message: TelehealthChatMessage = { id, content: id, sender, receiver: everyoneRecipient };
    store.dispatch(TH.NEW_CHAT_MESSAGE({ message }));
  };
  const news = async (ms = 0) => {
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(ms);
    return [chat.haveNewMessages(), chat.newMessage()?.id];
  };
  store.dispatch(TH.INIT_MEETING());
  store.dispatch(TH.MY_SESSION_MODIFIED({ attendeeId: 'me' }));

  write('old');
  expect(await news()).toEqual([false, undefined]);
  write('new');
  expect(await news(4999)).toEqual([true, 'new']);
  expect(await news(1)).toEqual([true, undefined]);

  write('newer');
  expect(await news()).toEqual([true, 'newer']);
  const chatting = chat.openChatBox();
  expect(openModal.mock.lastCall).toMatchObject([{}, {}, { signal }]); // the signal closes it with the visit
  expect(await news()).toEqual([false, undefined]);
  write('mine', 'me');
  closeChat?.();
  await chatting;
  expect(await news()).toEqual([false, undefined]);

  write('newest');
  store.dispatch(TH.UPDATE_REMOTE_PREFERENCES({ preferences: { Chat: false } }));
  expect(await news()).toEqual([false, undefined]);
  vi.useRealTimers();
});
