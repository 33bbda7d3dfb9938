import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  type Signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { arrowBackOutline, paperPlaneOutline } from 'ionicons/icons';
import { delay } from 'rxjs';
import { StorageHelper } from '../../../../core/storage/storage-helper';
import { FieldComponent } from '../../../../shared/widgets/field-component';
import { messagesAfterId } from '../../visits/messages-after-id';
import { TelehealthSelectors, TelehealthStore } from '../../visits/telehealth-store';
import { type ChatRecipient, everyoneRecipient, offerRecipients, selectRecipient } from './chat-recipients';
import { ChatService } from './chat-service';
import { encodeChatContent } from './encode-chat-content';
import { SingleChatMessageComponent } from './single-chat-message-component';

@Component({
  selector: 'kpt-chat',
  templateUrl: './chat-component.html',
  imports: [
    FieldComponent,
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonSelect,
    IonSelectOption,
    IonTextarea,
    IonToolbar,
    ReactiveFormsModule,
    SingleChatMessageComponent,
    TranslatePipe,
  ],
})
export class ChatComponent {
  /** The last message read in earlier visits: only newer ones are shown. */
  readonly lastReceivedMessageId = input<string | null>();
  /** Blocks sending: the meeting would drop the messages. */
  readonly isReconnecting = input.required<Signal<boolean>>();

  private readonly chat = inject(ChatService);
  private readonly storage = inject(StorageHelper);
  private readonly store = inject(TelehealthStore);
  private readonly chatMessages = this.store.selectSignal(TelehealthSelectors.chatMessages);
  private readonly participants = this.store.selectSignal(TelehealthSelectors.participants);
  private readonly externalParticipants = this.store.selectSignal(TelehealthSelectors.externalParticipants);
  private readonly waitRoom = this.store.selectSignal(TelehealthSelectors.waitRoom);
  private readonly remotePreferences = this.store.selectSignal(TelehealthSelectors.remotePreferences);
  private readonly menu = this.store.selectSignal(TelehealthSelectors.menu);
  private readonly content = viewChild.required(IonContent);
  private readonly scroller = viewChild.required<IonContent, ElementRef<HTMLElement>>(IonContent, {
    read: ElementRef,
  });
  private readonly list = viewChild<ElementRef<HTMLElement>>('list');

  private readonly me = computed(() => this.participants().data.find(({ isLocal }) => isLocal));
  private readonly candidates = computed<readonly ChatRecipient[]>(() => {
    const providers = this.participants().data.filter(({ isLocal, type }) => !isLocal && type === 'Provider');
    const hosts = this.externalParticipants().data.filter(({ isHost }) => isHost);
    const everyone = this.waitRoom().providerStarted && providers.length > 0 ? [everyoneRecipient] : [];
    return [...everyone, ...[...providers, ...hosts].map(toRecipient)];
  });

  protected readonly overlay = inject(IonModalToken);
  protected readonly back = arrowBackOutline;
  protected readonly paperPlane = paperPlaneOutline;
  protected readonly everyone = everyoneRecipient;
  protected readonly message = new FormControl('', { nonNullable: true });
  protected readonly messages = computed(() => messagesAfterId(this.chatMessages().data, this.lastReceivedMessageId()));
  protected readonly isAllowed = computed(() => this.remotePreferences().Chat);
  protected readonly recipients = linkedSignal<readonly ChatRecipient[], readonly ChatRecipient[]>({
    source: this.candidates,
    computation: (candidates, previous) => offerRecipients(previous?.value ?? [], candidates),
  });
  protected readonly receiver = linkedSignal<readonly ChatRecipient[], ChatRecipient | undefined>({
    source: this.recipients,
    computation: (recipients, previous) => selectRecipient(recipients, previous?.value),
  });
  protected readonly canSend = computed(
    () => this.isAllowed() && !!this.me() && !!this.receiver() && this.menu().sessionReady && !this.isReconnecting()(),
  );

  constructor() {
    effect(() => {
      if (this.isAllowed()) this.message.enable();
      else this.message.disable();
    });
    // Scrolls to the end whenever a message or its picture makes the list longer, or the phone's keyboard the page lower.
    const sizes = new ResizeObserver(() => void this.content().scrollToBottom());
    effect((onCleanup) => {
      const parts = [this.list()?.nativeElement, this.scroller().nativeElement].filter((part) => part !== undefined);
      for (const part of parts) sizes.observe(part);
      onCleanup(() => {
        sizes.disconnect();
      });
    });
    toObservable(this.participants)
      .pipe(delay(3000), takeUntilDestroyed())
      .subscribe(() => {
        this.recordLastRead();
      });
  }

  protected choose(attendeeId: string): void {
    this.receiver.set(this.recipients().find((one) => one.attendeeId === attendeeId));
  }

  protected send(): void {
    const text = this.message.value.trim();
    const sender = this.me();
    const receiver = this.receiver();
    if (text && sender && receiver) {
      const content = encodeChatContent(text);
      this.chat.sendChatMessage({ id: crypto.randomUUID(), content, sender, receiver }).subscribe();
      this.message.reset();
    }
    this.recordLastRead();
  }

  private recordLastRead(): void {
    const newest = this.messages().findLast(({ sender }) => sender.attendeeId !== this.me()?.attendeeId);
    if (newest && this.isAllowed()) this.storage.write(StorageHelper.LastReceviedMessageKey, newest.id);
  }
}

/** Only what a message has to say of its recipient: messages have little room. */
function toRecipient({ attendeeId, name, externalId = null }: ChatRecipient): ChatRecipient {
  return { attendeeId, name, externalId };
}
