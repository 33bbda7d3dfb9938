/*
 * A page without state or logic of its own: a purely decorative picture above one translated
 * headline.
 */
import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'kpt-waiting-room',
  imports: [TranslatePipe],
  template: `
    <div class="blank upper">
      <img src="/assets/images/waiting.svg" alt="" />
      <h1>{{ 'telehealth.RIGHT_PLACE' | translate }}</h1>
    </div>
  `,
})
export class WaitingRoomComponent {}
