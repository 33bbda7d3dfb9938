import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';

/** For an overlay that stands in a template: it leaves its place when it opens, and would stay when the rest goes. */
@Directive({ selector: 'ion-modal, ion-popover, ion-toast' })
export class InlineOverlay {
  constructor() {
    const overlay = inject<ElementRef<HTMLIonModalElement>>(ElementRef).nativeElement;
    inject(DestroyRef).onDestroy(() => {
      void overlay.dismiss().finally(() => {
        overlay.remove();
      });
    });
  }
}
