import { afterRenderEffect, Component, ElementRef, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Says above a form what went wrong, and what to do now. */
@Component({
  selector: 'kpt-problem',
  imports: [TranslatePipe],
  host: { class: 'notice ion-color-danger' },
  template: `
    <img src="/assets/icons/exclamation-red.svg" alt="" />
    <!-- Comes anew with each answer: screen readers then tell it, even if it says the same again. -->
    @for (isOld of [retrying()]; track isOld) {
      <div [attr.role]="isOld ? null : 'alert'">
        <b>{{ 'login.PROBLEM' | translate }}</b>
        <ng-content />
      </div>
    }
  `,
})
export class ProblemComponent {
  /** Whether the patient has tried again. The notice stays until the answer is there: without it, the form would move. */
  readonly retrying = input(false);

  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    // Scrolls this text back into view: above a keyboard, a field that gets the focus pushes it out.
    afterRenderEffect(() => {
      if (!this.retrying()) nativeElement.scrollIntoView({ block: 'center' });
    });
  }
}
