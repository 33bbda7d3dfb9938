import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The "or" between two ways to sign in. */
@Component({
  selector: 'kpt-login-separator',
  imports: [TranslatePipe],
  template: `<em>{{ 'login.OR' | translate }}</em>`,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: var(--space-m);
      margin: var(--space-l) 0;
      color: var(--ion-color-medium);
    }
    :host::before,
    :host::after {
      content: '';
      flex: 1;
      border-top: 1px solid var(--line);
    }
  `,
})
export class LoginSeparatorComponent {}
