import { Component, inject } from '@angular/core';
import { MeetingChat } from './meeting-chat';

/** Somebody has written: shown for a moment, and a tap opens the chat. */
@Component({
  selector: 'kpt-new-message',
  host: { role: 'status' },
  template: `
    @if (chat.newMessage(); as message) {
      <button type="button" class="pill news" (click)="open($event)">
        <span class="cut"
          ><b>{{ message.sender.name }}</b
          >: <span [innerHTML]="message.content"></span
        ></span>
      </button>
    }
  `,
})
export class NewMessageComponent {
  protected readonly chat = inject(MeetingChat);

  protected open(tap: Event): void {
    tap.stopPropagation(); // on the picture it would hide the controls
    tap.preventDefault(); // a link in the message opens from the chat
    void this.chat.openChatBox();
  }
}
