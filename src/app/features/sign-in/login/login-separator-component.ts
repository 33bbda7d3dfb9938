import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The "or" between two ways to sign in. */
@Component({
  selector: 'kpt-login-separator',
  host: { class: 'or' },
  imports: [TranslatePipe],
  template: `<em>{{ 'login.OR' | translate }}</em>`,
})
export class LoginSeparatorComponent {}
