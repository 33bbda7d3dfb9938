import type { Type } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import type { Overlays } from '../../base/feedback/overlays';

/** Whether a notice about this device is open; null if none has been since the last reset. */
export const compatibilityNoticeState = new BehaviorSubject<boolean | null>(null);

export function resetCompatibilityNoticeState(): void {
  compatibilityNoticeState.next(null);
}

export function openUnsupportedVersionWarning(overlays: Overlays): void {
  void showNotice(overlays, () =>
    import('./unsupported-version-warning-component').then((m) => m.UnsupportedVersionWarningComponent),
  );
}

/** Resolves when the patient has closed the notice. */
export function openUnsupportedDeviceNotice(overlays: Overlays): Promise<void> {
  return showNotice(overlays, () => import('./unsupported-device-component').then((m) => m.UnsupportedDeviceComponent));
}

async function showNotice(overlays: Overlays, load: () => Promise<Type<unknown>>): Promise<void> {
  compatibilityNoticeState.next(true);
  try {
    await overlays.presentNotice(load);
  } finally {
    compatibilityNoticeState.next(false);
  }
}
