import {
  afterNextRender,
  Component,
  computed,
  inject,
  Injector,
  input,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonInput } from '@ionic/angular/ion-input';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonTextarea } from '@ionic/angular/ion-textarea';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslateService } from '@ngx-translate/core';
import {
  alertCircleOutline,
  chevronBackOutline,
  informationCircleOutline,
  sendOutline,
  trashOutline,
} from 'ionicons/icons';
import {
  auditTime,
  catchError,
  EMPTY,
  filter,
  forkJoin,
  fromEvent,
  map,
  merge,
  type Observable,
  of,
  switchMap,
  takeUntil,
  throttleTime,
} from 'rxjs';
import type { ThreadMessage } from '../../../api/secure-messaging/message';
import type { MessageParticipant } from '../../../api/secure-messaging/participant';
import { MessageLocation, type ThreadSummary } from '../../../api/secure-messaging/thread';
import { ExplainedError, NotFoundError, reasonOf } from '../../../base/errors/errors';
import { isGone } from '../../../base/errors/unless-gone';
import { Overlays } from '../../../base/feedback/overlays';
import { tellFailure } from '../../../base/feedback/tell-failure';
import { ToastService } from '../../../base/feedback/toast-service';
import { ListOption } from '../../../base/helpers/list-option';
import { IdleService } from '../../../core/idle/idle-service';
import { AppLogger } from '../../../core/logging/app-logger';
import { textControl } from '../../../shared/forms/text-control';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { OptionPicker } from '../../../shared/widgets/option-picker';
import { DraftAttachments } from '../attachments/draft-attachments';
import { DraftAttachmentsComponent } from '../attachments/draft-attachments-component';
import { BusySteps } from '../busy-steps';
import { MessageAction } from '../message-action';
import { htmlToPlainText } from '../message-text';
import { SecureMessageService } from '../secure-message-service';
import { SharedMessagingModule } from '../shared-messaging-module';
import { toMessageContent, toSnippet } from './message-content';
import { type DraftTexts, MessageDraft, NotAwaitedError } from './message-draft';
import { MessageEditorMode, type MessageEditorResult } from './message-editor-mode';

/** In milliseconds. A changed draft is saved this often, even while the patient types. */
const savePeriod = 10_000;
/** From this number of contacts on, the list has a search box. */
const manyContacts = 11;

interface Opened {
  readonly threadId: string;
  readonly message: ThreadMessage | null | undefined;
  /** Empty for an answer, whose recipients are fixed. */
  readonly contacts: readonly MessageParticipant[];
}

/** Where a patient writes a new message or an answer, or goes on with a draft. */
@Component({
  selector: 'kpt-message-editor',
  host: { class: 'ion-page' },
  templateUrl: './message-editor-component.html',
  providers: [DraftAttachments, MessageDraft],
  imports: [
    DraftAttachmentsComponent,
    FieldComponent,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonInput,
    IonTextarea,
    IonTitle,
    IonToolbar,
    ReactiveFormsModule,
    SharedMessagingModule,
  ],
})
export class MessageEditorComponent implements OnInit {
  readonly mode = input<MessageEditorMode>(MessageEditorMode.Compose);
  readonly threadSummary = input<ThreadSummary>();
  /** The draft to go on with. For a new message the editor starts one. */
  readonly message = input<ThreadMessage>();

  protected readonly messageForm = new FormGroup({
    subject: textControl(''),
    recipients: new FormControl<readonly string[]>([], { nonNullable: true }),
    body: textControl(''),
  });
  protected readonly busy = new BusySteps();
  private lastStep = Promise.resolve();
  protected readonly isFilled = signal(false);
  /** Blocks typing during a step that closes the editor: the text would be lost. */
  protected readonly isClosing = signal(false);
  protected readonly isWaiting = computed(() => !this.isFilled() || this.busy.hasActionInProcess());
  protected readonly problem = signal<{ heading: string; reason: string } | undefined>(undefined);
  protected readonly missing = signal<'recipients' | 'body' | undefined>(undefined);

  /** Whether the message is an answer, whose subject and recipients are fixed. */
  protected readonly recipientShouldReadonly = computed(() => {
    const locations = this.threadSummary()?.locations ?? [];
    const isNew = locations.length === 1 && locations[0] === MessageLocation.Draft;
    return this.mode() !== MessageEditorMode.Compose && !isNew;
  });
  protected readonly recipientsText = computed(() => {
    const { to = [], cc } = this.message() ?? {};
    const people = this.recipientShouldReadonly() ? [...to, ...(cc ?? [])] : this.chosenContacts();
    return people.flatMap((person) => person?.name ?? []).join(', ');
  });

  private readonly contacts = signal<readonly MessageParticipant[]>([]);
  private readonly recipients = toSignal(this.messageForm.controls.recipients.valueChanges, { initialValue: [] });
  private readonly chosenContacts = computed(() =>
    this.recipients().flatMap((id) => this.contacts().find(({ participantId }) => participantId === id) ?? []),
  );
  private readonly body = viewChild('body', { read: IonTextarea });
  private readonly content = viewChild.required(IonContent);
  private readonly draft = inject(MessageDraft);
  private readonly attachments = inject(DraftAttachments);
  private readonly messages = inject(SecureMessageService);
  private readonly optionPicker = inject(OptionPicker);
  private readonly overlays = inject(Overlays);
  private readonly toasts = inject(ToastService);
  private readonly translate = inject(TranslateService);
  private readonly injector = inject(Injector);
  private readonly logger = inject(AppLogger);
  private readonly overlay = inject(IonModalToken);
  /** Takes back the list of contacts that opens by itself, once the patient types, sends or leaves. */
  protected readonly proposal = new AbortController();
  private readonly isShown = new Promise((resolve) => {
    this.overlay.addEventListener('ionModalDidPresent', resolve, { once: true });
  });
  protected readonly icons = { alertCircleOutline, chevronBackOutline, sendOutline, trashOutline };

  constructor() {
    this.overlay.canDismiss = (_, role) => Promise.resolve(this.mayClose(role));
    this.overlays.setWayOut(this.overlay, () => this.goBack());
    this.overlay.addEventListener('ionModalWillDismiss', () => {
      this.proposal.abort();
    });
    this.messageForm.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => {
      if (!this.missing()) return;
      this.missing.set(undefined);
      void this.overlays.closeToasts();
    });
    // Emits when the patient leaves the page, and at earlier signs of it, since Safari drops saves that begin later.
    const isPutAway$ = merge(
      fromEvent(window, 'blur'),
      fromEvent(window, 'beforeunload'),
      fromEvent(document, 'visibilitychange').pipe(filter(() => document.hidden)),
    ).pipe(throttleTime(1000)); // leaves out the events that follow: each save cancels the one before
    merge(this.messageForm.valueChanges.pipe(auditTime(savePeriod)), inject(IdleService).warned$, isPutAway$)
      .pipe(
        filter(() => this.isFilled() && this.isChanged() && !this.isClosing()),
        switchMap(() => this.keepTexts()),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  ngOnInit(): void {
    void this.open();
  }

  protected async goBack(): Promise<void> {
    if (!this.isFilled()) return this.close(MessageAction.None);
    await this.step(async () => {
      if (this.isChanged()) return this.saveDraftConfirmation();
      if (this.mode() === MessageEditorMode.Drafts) return this.close(MessageAction.None);
      return this.discard(MessageAction.None);
    });
  }

  protected async deleteMessage(): Promise<void> {
    await this.step(async () => {
      const answer = await this.ask('app.ARE_YOU_SURE_DELETE_MESSAGE', {
        destructive: 'app.YES_DELETE',
        cancel: 'app.NO',
      });
      if (answer === 'destructive')
        await this.finish(() => this.draft.delete(), 'messages.NOT_DELETED', 'app.DELETING');
    });
  }

  protected async saveAsDraft(): Promise<void> {
    await this.step(() => this.saveAndClose());
  }

  protected async sendMessage(): Promise<void> {
    await this.step(async () => {
      if (await this.validate()) {
        // Shows no loader while files are uploaded: it would cover the question whether to wait for them.
        const loaderText = this.attachments.hasChanges() ? undefined : 'app.SENDING';
        await this.finish(() => this.draft.send(this.texts), 'messages.NOT_SENT', loaderText);
      }
    });
  }

  protected async saveAttachment(): Promise<void> {
    try {
      const action = await this.busy.run(() => this.draft.save(this.texts));
      this.problem.set(undefined);
      if (action === MessageAction.SendMessage) await this.close(action);
    } catch (failure) {
      if (!(failure instanceof NotAwaitedError)) tellFailure(new ExplainedError('messages.FILES_NOT_SAVED', failure));
    }
  }

  protected async chooseRecipients(signal?: AbortSignal): Promise<void> {
    const { recipients } = this.messageForm.controls;
    const { role, values } = await this.optionPicker.pickOptions({
      heading: 'messages.TO',
      options: this.contacts().map(({ participantId, name }) => new ListOption(participantId, name)),
      selected: recipients.value,
      multiple: true,
      filter: this.contacts().length >= manyContacts,
      extraButtons: [{ text: 'messages.CONTACT_NOT_FOUND', role: 'missing', icon: informationCircleOutline }],
      signal,
    });
    if (role === 'cancel') return;
    recipients.setValue(values as readonly string[]);
    recipients.markAsDirty();
    if (role === 'missing') {
      await this.overlays.presentNotice(() =>
        import('./contact-list-popup-component').then((file) => file.ContactListPopupComponent),
      );
    }
  }

  private async open(): Promise<void> {
    try {
      const opened = await this.busy.run(() =>
        this.load().pipe(takeUntil(fromEvent(this.overlay, 'ionModalWillDismiss'))),
      );
      if (!opened) return;
      this.populateFormValues(opened);
    } catch (failure) {
      await this.close(MessageAction.None);
      tellFailure(failure);
      return;
    }
    await Promise.all([this.isShown, this.isRendered()]);
    const hasRecipients = this.recipientShouldReadonly() || this.recipients().length > 0;
    if (hasRecipients) await this.beginTyping();
    else if (!this.isWaiting()) await this.chooseRecipients(this.proposal.signal);
  }

  private load(): Observable<Opened> {
    const threadId = this.threadSummary()?.id ?? '';
    const message = this.message();
    if (this.recipientShouldReadonly()) return of({ threadId, message, contacts: [] });
    const contacts$ = this.messages.getContacts();
    if (this.mode() !== MessageEditorMode.Compose) {
      return contacts$.pipe(map((contacts) => ({ threadId, message, contacts })));
    }
    return forkJoin({ contacts: contacts$, thread: this.draft.begin() }).pipe(
      map(({ contacts, thread }) => ({ threadId: thread.id, message: thread.messageList.messages[0], contacts })),
    );
  }

  private populateFormValues({ threadId, message, contacts }: Opened): void {
    if (!message) throw new NotFoundError();
    this.contacts.set(contacts);
    this.messageForm.setValue({
      subject: message.subject,
      recipients: message.to.flatMap((person) => person?.participantId ?? []),
      body: htmlToPlainText(message.content ?? ''),
    });
    this.draft.open(threadId, message, this.texts());
    this.isFilled.set(true);
  }

  private isRendered(): Promise<void> {
    return new Promise((resolve) => {
      afterNextRender({ read: resolve }, { injector: this.injector });
    });
  }

  private async beginTyping(): Promise<void> {
    const field = await this.body()?.getInputElement();
    field?.focus();
    field?.setSelectionRange(0, 0);
  }

  /** Runs a step, unless one is running already. Resolves when it ends: a link out of the editor waits for that. */
  private step(work: () => Promise<void>): Promise<void> {
    this.proposal.abort();
    if (!this.busy.hasActionInProcess()) {
      void this.overlays.closeToasts(); // toasts of the last try
      this.lastStep = this.busy.run(work).catch(tellFailure);
    }
    return this.lastStep;
  }

  /** Saves in the background. A failure is only logged: the next save tries again. */
  private keepTexts(): Observable<unknown> {
    return this.draft.keepTexts(this.texts).pipe(
      catchError((failure: unknown) => {
        this.logger.error('Error keeping a message', failure);
        return EMPTY;
      }),
    );
  }

  private isChanged(): boolean {
    return this.messageForm.dirty || this.attachments.isDirty;
  }

  /**
   * Whether a swipe, a tap beside the editor or Escape closes it. With unsaved changes it stays open, and `goBack` asks
   * what to do.
   */
  private mayClose(role: string | undefined): boolean {
    if (role !== 'gesture' && role !== 'backdrop') return true;
    if (!this.isFilled()) return true;
    if (this.busy.hasActionInProcess()) return false;
    if (!this.isChanged()) return true;
    void this.goBack();
    return false;
  }

  private async saveDraftConfirmation(): Promise<void> {
    const answer = await this.ask('messages.SAVE_AS_DRAFT_QUESTION', {
      confirm: 'app.YES',
      destructive: 'app.DELETE',
      cancel: 'app.CANCEL',
    });
    if (answer === 'confirm') await this.saveAndClose();
    if (answer === 'destructive') await this.discard(MessageAction.DeleteDraftMessage);
  }

  private saveAndClose(): Promise<void> {
    return this.finish(() => this.draft.save(this.texts), 'messages.NOT_SAVED');
  }

  /** Runs a step, then closes the editor or shows why the step has failed. */
  private async finish(work: () => Observable<MessageAction>, whenFailed: string, loaderText?: string): Promise<void> {
    this.problem.set(undefined);
    this.isClosing.set(true);
    try {
      const action = await this.busy.run(work, loaderText);
      if (action) await this.close(action);
    } catch (failure) {
      this.isClosing.set(false);
      this.logger.error('Error in the message editor', failure);
      const gone = this.attachments.files().length ? 'messages.DRAFT_GONE_WITH_FILES' : 'messages.DRAFT_GONE';
      const reason = reasonOf(failure) || (isGone(failure) ? this.text(gone) : '');
      this.problem.set({ heading: whenFailed, reason });
      await this.content().scrollToTop();
    }
  }

  /** Deletes the draft and closes the editor, even if the deletion fails. */
  private async discard(whenDeleted: MessageAction): Promise<void> {
    this.isClosing.set(true);
    try {
      const action = await this.busy.run(() => this.draft.delete());
      await this.close(action === MessageAction.SendMessage ? action : whenDeleted);
    } catch (failure) {
      await this.close(MessageAction.None);
      tellFailure(new ExplainedError('messages.DRAFT_STAYS', failure));
    }
  }

  private async close(action: MessageAction): Promise<void> {
    const result: MessageEditorResult =
      action === MessageAction.None
        ? { action }
        : { action, message: this.messageForm.getRawValue(), recipients: this.sendsTo(), files: [] };
    await this.overlay.dismiss(result);
    if (action === MessageAction.SendMessage) await this.toasts.success('messages.SENT_SUCCESS');
  }

  private async validate(): Promise<boolean> {
    const isToNobody = !this.recipientShouldReadonly() && !this.chosenContacts().length;
    const missing = isToNobody ? 'recipients' : this.messageForm.value.body?.trim() ? undefined : 'body';
    this.missing.set(undefined);
    if (missing) {
      this.missing.set(missing);
      const name = missing === 'body' ? 'app.MESSAGE' : 'messages.RECIPIENTS';
      await this.overlays.showDismissToast(`${this.text('messages.PLEASE_ENTER_CONTENT')} ${this.text(name)}`, 'error');
      return false;
    }
    if (this.messageForm.value.subject) return true;
    const buttons = { cancel: 'app.CANCEL', confirm: 'app.SEND' };
    return (await this.ask('messages.WARNING_NO_SUBJECT', buttons)) === 'confirm';
  }

  private readonly texts = (): DraftTexts => {
    const { subject, body } = this.messageForm.getRawValue();
    return {
      subject: subject || this.text('messages.NO_SUBJECT').toLowerCase(),
      to: this.sendsTo(),
      content: toMessageContent(body),
      snippet: toSnippet(body),
    };
  };

  private sendsTo(): DraftTexts['to'] {
    return this.recipientShouldReadonly() ? (this.message()?.to ?? []) : this.chosenContacts();
  }

  private ask(header: string, buttons: Record<string, string>): Promise<string | undefined> {
    return this.overlays.askAlert({
      header,
      buttons: Object.entries(buttons).map(([role, text]) => ({ role, text })),
    });
  }

  private text(key: string): string {
    return this.translate.instant(key) as string;
  }
}
