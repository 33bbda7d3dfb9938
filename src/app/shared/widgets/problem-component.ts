import { afterNextRender, Component, ElementRef, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Says above a form what went wrong, and what to do now. */
@Component({
  selector: 'kpt-problem',
  imports: [TranslatePipe],
  host: { class: 'notice ion-color-danger', role: 'alert' },
  template: `
    <img src="/assets/icons/exclamation-red.svg" alt="" />
    <div>
      <b>{{ 'login.PROBLEM' | translate }}</b>
      <ng-content />
    </div>
  `,
})
export class ProblemComponent {
  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    // Scrolls this text back into view: above a keyboard, a field that gets the focus pushes it out.
    afterNextRender(() => {
      nativeElement.scrollIntoView({ block: 'center' });
    });
  }
}
