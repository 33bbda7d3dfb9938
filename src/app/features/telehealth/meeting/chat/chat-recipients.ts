import { emptyGuid } from '../../../../base/helpers/guid';
import type { TelehealthChatMessage } from '../../visits/telehealth-state';

export type ChatRecipient = TelehealthChatMessage['receiver'];

/** The name travels with each message; on the screen it is translated. */
export const everyoneRecipient: ChatRecipient = { attendeeId: emptyGuid, name: 'Everyone' };

/** Adds whom the list doesn't hold yet. Nobody goes from it: who has left may come back. */
export function offerRecipients(
  offered: readonly ChatRecipient[],
  candidates: readonly ChatRecipient[],
): readonly ChatRecipient[] {
  const isOffered = (candidate: ChatRecipient, list: readonly ChatRecipient[]) =>
    list.some(({ externalId }) => (externalId ?? null) === (candidate.externalId ?? null));
  return candidates.reduce((list, one) => (isOffered(one, list) ? list : [...list, one]), offered);
}

/** Whoever was chosen stays so. */
export function selectRecipient(
  offered: readonly ChatRecipient[],
  selected: ChatRecipient | undefined,
): ChatRecipient | undefined {
  const find = (attendeeId: string | undefined) => offered.find((one) => one.attendeeId === attendeeId);
  return find(selected?.attendeeId) ?? find(emptyGuid) ?? offered[0];
}
