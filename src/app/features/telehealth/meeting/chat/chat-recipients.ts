import { emptyGuid } from '../../../../base/helpers/guid';
import type { TelehealthChatMessage } from '../../visits/telehealth-state';

export type ChatRecipient = TelehealthChatMessage['receiver'];

/** All participants. Messages carry the English name; screens translate it. */
export const everyoneRecipient: ChatRecipient = { attendeeId: emptyGuid, name: 'Everyone' };

/** Adds new candidates to the list. People who have left stay on it. */
export function offerRecipients(
  offered: readonly ChatRecipient[],
  candidates: readonly ChatRecipient[],
): readonly ChatRecipient[] {
  const isOffered = (candidate: ChatRecipient, list: readonly ChatRecipient[]) =>
    list.some(({ externalId }) => (externalId ?? null) === (candidate.externalId ?? null));
  return candidates.reduce((list, one) => (isOffered(one, list) ? list : [...list, one]), offered);
}

/** The selected recipient, else everyone, else the first in the list. */
export function selectRecipient(
  offered: readonly ChatRecipient[],
  selected: ChatRecipient | undefined,
): ChatRecipient | undefined {
  const find = (attendeeId: string | undefined) => offered.find((one) => one.attendeeId === attendeeId);
  return find(selected?.attendeeId) ?? find(emptyGuid) ?? offered[0];
}
