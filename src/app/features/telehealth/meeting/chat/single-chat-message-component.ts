import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { emptyGuid } from '../../../../base/helpers/guid';
import { followForeignLink } from '../../../../base/native/foreign-link';
import type { TelehealthChatMessage } from '../../visits/telehealth-state';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';

@Component({
  selector: 'kpt-single-chat-message',
  imports: [TranslatePipe],
  host: { class: 'said', '[class.own]': 'isOwn()', '(click)': 'followLink($event)' },
  template: `
    @let receiver = message().receiver;
    <p>
      <span class="names">
        @if (isOwn()) {
          {{ 'telehealth.chat.ME' | translate }}
        } @else {
          <span class="link">{{ message().sender.name }}</span>
        }
        @if (receiver.attendeeId !== me().attendeeId) {
          {{ 'telehealth.chat.TO' | translate }}
          <span class="link">{{ isForEveryone() ? ('telehealth.chat.EVERYONE' | translate) : receiver.name }}</span>
        }
      </span>
      @if (!isForEveryone()) {
        &ngsp;<span class="error">({{ 'telehealth.chat.PRIVATELY' | translate }})</span>
      }
    </p>
    <p class="bubble" [innerHTML]="message().content"></p>
    @if (message().isUnsent) {
      <p class="error">{{ 'telehealth.chat.TOO_LONG' | translate }}</p>
    }
  `,
})
export class SingleChatMessageComponent {
  readonly message = input.required<TelehealthChatMessage>();

  protected readonly me = inject(TelehealthStore).selectSignal(TelehealthSelectors.mySessionData);
  protected readonly isOwn = computed(() => this.message().sender.attendeeId === this.me().attendeeId);
  protected readonly isForEveryone = computed(() => this.message().receiver.attendeeId === emptyGuid);
  protected readonly followLink = followForeignLink;
}
