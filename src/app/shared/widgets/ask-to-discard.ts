import type { Overlays } from '../../base/feedback/overlays';

/** Asks whether to discard unsaved changes; true means yes. */
export async function askToDiscard(overlays: Overlays, inputs: { noText?: string } = {}): Promise<boolean> {
  const answer = await overlays.presentNotice<{ deleteChanges: boolean }>(
    () => import('./discard-changes-modal-component').then((m) => m.DiscardChangesModalComponent),
    inputs,
    { keyboardClose: false },
  );
  return answer?.deleteChanges ?? false;
}
