import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/**
 * Whether somebody else's form lies over the page. Nobody hears what is typed there, so the patient gets more time; and
 * the app can't close it, so the session's end starts the app anew.
 */
@Injectable({ providedIn: 'root' })
export class ForeignForm {
  readonly isOpen$ = new BehaviorSubject(false);

  /** Only its own buttons close it. The page is asked, too: whoever made the form doesn't always tell that it is gone. */
  coversPage(): boolean {
    if (!this.isOpen$.value) return false;
    const inTheMiddle = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
    return !!inTheMiddle && !inTheMiddle.closest('ion-app');
  }
}
