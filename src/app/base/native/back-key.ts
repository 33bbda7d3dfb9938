import { DestroyRef, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';

/**
 * Who hears a phone's back key, from the top down. Of two with the same number, the one that came last hears it first.
 * Down to 1 they hear the browser's Back, too.
 */
const order = {
  openOverlay: 101, // before Ionic, which would close it without a question
  visitNotice: 45,
  menu: 40,
  onboarding: 40,
  myAccount: 30,
  // 0: Ionic leads back to the page before
  leaveApp: -1,
};

type Hear = (next: () => void) => void;

/** For as long as the component is there that calls it. Who has no use for the key hands it on with `next`. */
export function onBackKey(who: keyof typeof order, hear: Hear): void {
  const subscription = inject(Platform).backButton.subscribeWithPriority(order[who], hear);
  inject(DestroyRef).onDestroy(() => {
    subscription.unsubscribe();
  });
}

/** Asks them as Ionic does when the key is pressed, but none that would leave the page. False when nobody had use for it. */
export function pressBackKey(): boolean {
  const hearers: { priority: number; hear: Hear }[] = [];
  const register = (priority: number, hear: Hear) => {
    if (priority > 0) hearers.unshift({ priority, hear });
  };
  document.dispatchEvent(new CustomEvent('ionBackButton', { detail: { register } }));
  hearers.sort((one, other) => other.priority - one.priority);
  return hearers.some(({ hear }) => {
    let isTaken = true;
    hear(() => {
      isTaken = false;
    });
    return isTaken;
  });
}
