import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { HideOnKeyboardShowingDirective } from '../../shared/widgets/hide-on-keyboard-showing-directive';

/** Says above a form what went wrong, and what to do now. */
@Component({
  selector: 'kpt-problem',
  imports: [TranslatePipe],
  hostDirectives: [HideOnKeyboardShowingDirective],
  host: { class: 'notice ion-color-danger', role: 'alert' },
  template: `
    <img src="/assets/icons/exclamation-red.svg" alt="" />
    <div>
      <b>{{ 'login.PROBLEM' | translate }}</b>
      <ng-content />
    </div>
  `,
})
export class ProblemComponent {}
