import { DOCUMENT, inject, Injectable } from '@angular/core';

/** The browser's own objects, which tests can replace. */
@Injectable({ providedIn: 'root' })
export class Globals {
  readonly document = inject(DOCUMENT);
  readonly window = this.document.defaultView ?? window;

  get origin(): string {
    return this.window.location.origin;
  }
}
