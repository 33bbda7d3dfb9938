import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';

/**
 * Removes an overlay of a template together with the template. When it opens, Ionic moves it elsewhere, where it would
 * stay.
 */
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
