import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';

/** Removes an overlay together with its template: Ionic moves open ones elsewhere, where they would stay. */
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
