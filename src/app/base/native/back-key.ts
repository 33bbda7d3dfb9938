import { DestroyRef, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';

/** Who hears a phone's back key, from the top down. Of two with the same number, the one that came last hears it first. */
const order = {
  messageEditor: 101,
  // 100: Ionic closes the overlay on top
  openOverlay: 50, // one that Ionic may not close
  visitNotice: 45,
  menu: 40,
  onboarding: 40,
  myAccount: 30,
  // 0: Ionic leads back to the page before
  leaveApp: -1,
};

/** For as long as the component is there that calls it. Who has no use for the key hands it on with `next`. */
export function onBackKey(who: keyof typeof order, hear: (next: () => void) => void): void {
  const subscription = inject(Platform).backButton.subscribeWithPriority(order[who], hear);
  inject(DestroyRef).onDestroy(() => {
    subscription.unsubscribe();
  });
}
