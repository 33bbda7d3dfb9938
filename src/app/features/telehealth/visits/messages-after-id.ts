import type { TelehealthChatMessage } from './telehealth-state';

/** The messages after the one with this id; all of them if it isn't there. */
export function messagesAfterId(
  messages: readonly TelehealthChatMessage[],
  id: string | null | undefined,
): readonly TelehealthChatMessage[] {
  return messages.slice(messages.findIndex((message) => message.id === id) + 1);
}
