import type { TelehealthChatMessage } from './telehealth-state';

/** What came after the message last read; everything when that one isn't there. */
export function messagesAfterId(
  messages: readonly TelehealthChatMessage[],
  id: string | null | undefined,
): readonly TelehealthChatMessage[] {
  return messages.slice(messages.findIndex((message) => message.id === id) + 1);
}
