import { Component, inject } from '@angular/core';
import { MeetingChat } from './meeting-chat';

/** Shows a new chat message for a moment. A tap opens the chat. */
@Component({
  selector: 'kpt-new-message',
  host: { role: 'status' },
  template: `
    @if (chat.newMessage(); as message) {
      <button type="button" class="pill news" (click)="open($event)">
        <b class="cut">{{ message.sender.name }}:</b>
        <span class="cut" [innerHTML]="message.content"></span>
      </button>
    }
  `,
})
export class NewMessageComponent {
  protected readonly chat = inject(MeetingChat);

  protected open(tap: Event): void {
    tap.stopPropagation(); // a tap on the page hides its controls
    tap.preventDefault(); // links in a message work only in the chat
    void this.chat.openChatBox();
  }
}
