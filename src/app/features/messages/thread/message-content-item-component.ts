import { Component, input, linkedSignal } from '@angular/core';
import { IonCardContent } from '@ionic/angular/ion-card-content';
import { attachOutline, chevronDownOutline, chevronUpOutline } from 'ionicons/icons';
import { formatDisplayDate } from '../../../base/helpers/date-formats';
import { LocalDatePipe } from '../../../base/helpers/local-date-pipe';
import { AttachmentFilesComponent } from '../attachments/attachment-files-component';
import { SharedMessagingModule } from '../shared-messaging-module';
import { ForeignHtmlComponent } from './foreign-html-component';
import type { MessageView } from './message-view';

/** One message of a thread. A tap on its head unfolds it. */
@Component({
  selector: 'kpt-message-content-item',
  imports: [AttachmentFilesComponent, ForeignHtmlComponent, IonCardContent, LocalDatePipe, SharedMessagingModule],
  template: `
    @let shown = message();
    <ion-card>
      <ion-item button [detail]="false" (click)="expanded.set(!expanded())">
        <ion-label>
          <div class="split">
            <h3 class="cut" aria-level="2">{{ shown.subject || ('messages.NO_SUBJECT' | translate) }}</h3>
            @if (shown.hasAttachments) {
              <ion-icon
                [icon]="icons.attachOutline"
                role="img"
                [attr.aria-label]="'messages.WITH_ATTACHMENT' | translate"
              />
            }
            <span>{{ shown.date | localDate: 'p' }}</span>
          </div>
          <div class="split">
            <p>{{ shown.from && ('messages.FROM' | translate) + ' ' + shown.from }}</p>
            <span class="muted">{{ day(shown.date) }}</span>
          </div>
          <div class="split">
            <p>{{ 'messages.TO' | translate }} {{ shown.to }}</p>
            <ion-icon
              role="img"
              [icon]="expanded() ? icons.chevronUpOutline : icons.chevronDownOutline"
              [attr.aria-label]="(expanded() ? 'messages.UNFOLDED' : 'messages.FOLDED') | translate"
            />
          </div>
          @if (shown.cc) {
            <p>{{ 'messages.CC' | translate }} {{ shown.cc }}</p>
          }
          @if (!expanded()) {
            <p class="cut">{{ shown.snippet }}</p>
          }
        </ion-label>
      </ion-item>
      @if (expanded()) {
        <kpt-attachment-files [threadId]="threadId()" [messageId]="shown.id" [files]="shown.attachments" />
        <ion-card-content><kpt-foreign-html [content]="shown.content" /></ion-card-content>
      }
    </ion-card>
  `,
})
export class MessageContentItemComponent {
  readonly threadId = input.required<string>();
  readonly message = input.required<MessageView>();
  protected readonly day = formatDisplayDate;
  protected readonly expanded = linkedSignal(() => this.message().expanded);
  protected readonly icons = { attachOutline, chevronDownOutline, chevronUpOutline };
}
