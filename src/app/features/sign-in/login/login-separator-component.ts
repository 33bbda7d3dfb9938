import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Stands between two ways to do the same. */
@Component({
  selector: 'kpt-login-separator',
  host: { class: 'or' },
  imports: [TranslatePipe],
  template: `<em>{{ 'login.OR' | translate }}</em>`,
})
export class LoginSeparatorComponent {}
