import type { Overlays } from '../../base/feedback/overlays';

/** Asks whether changes that aren't saved may go; true when they may. */
export async function askToDiscard(overlays: Overlays, inputs: { noText?: string } = {}): Promise<boolean> {
  const answer = await overlays.presentNotice<{ deleteChanges: boolean }>(
    () => import('./discard-changes-modal-component').then((m) => m.DiscardChangesModalComponent),
    inputs,
    { keyboardClose: false },
  );
  return answer?.deleteChanges ?? false;
}
