import { DestroyRef, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';

/**
 * Who handles the phone's back key, the highest number first. Among equals, the latest comes first. Those above 0
 * handle the browser's Back, too.
 */
const order = {
  openOverlay: 101, // above Ionic's 100, which would close the overlay without a question
  visitNotice: 45,
  menu: 40,
  onboarding: 40,
  myAccount: 30,
  // below Ionic's 0, which leads back to the page before
  leaveApp: -1,
};

type Hear = (next: () => void) => void;

/**
 * Handles the back key until the calling component is destroyed. `hear` calls `next` to leave the key to the next
 * handler.
 */
export function onBackKey(who: keyof typeof order, hear: Hear): void {
  const subscription = inject(Platform).backButton.subscribeWithPriority(order[who], hear);
  inject(DestroyRef).onDestroy(() => {
    subscription.unsubscribe();
  });
}

/**
 * Runs the handlers as Ionic does for the back key, but not those that would leave the page. False if none has handled
 * it.
 */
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
