import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/**
 * Whether a form of another service lies over the page. The app can't see typing there, so the patient gets more time;
 * nor can it close the form, so the end of the session restarts the app.
 */
@Injectable({ providedIn: 'root' })
export class ForeignForm {
  readonly isOpen$ = new BehaviorSubject(false);

  /** Also looks at the page itself, because such forms don't always tell that they have closed. */
  coversPage(): boolean {
    if (!this.isOpen$.value) return false;
    const inTheMiddle = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
    return !!inTheMiddle && !inTheMiddle.closest('ion-app');
  }
}
