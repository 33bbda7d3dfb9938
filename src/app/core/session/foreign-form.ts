import { Injectable } from '@angular/core';
import { BehaviorSubject } from 'rxjs';

/**
 * Whether somebody else's form lies over the page. Nobody hears what is typed there, so the patient gets more time; and
 * the app can't close it, so the session's end starts the app anew.
 */
@Injectable({ providedIn: 'root' })
export class ForeignForm {
  readonly isOpen$ = new BehaviorSubject(false);
}
