import { Component, DestroyRef, type ElementRef, inject, input, signal, viewChildren } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, delay, EMPTY, forkJoin, tap, timer } from 'rxjs';
import { BadRequestError, NotFoundError } from '../../base/errors/errors';
import { Overlays } from '../../base/feedback/overlays';
import { exclusive } from '../../base/helpers/exclusive';
import { IdleService } from '../../core/idle/idle-service';
import { FormValidatorDirective } from '../forms/form-validator-directive';
import { textControl } from '../forms/text-control';
import { ProblemComponent } from '../widgets/problem-component';
import { PortalEmailService } from './portal-email-service';

const focusAfterMs = 200;
const resendPauseMs = 10_000;

/** Takes the six digits that were sent to the patient. */
@Component({
  selector: 'kpt-verification-code',
  templateUrl: './verification-code-component.html',
  styleUrl: './verification-code-component.css',
  host: { class: 'ion-page' },
  imports: [
    FormValidatorDirective,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonIcon,
    IonSpinner,
    IonToolbar,
    ProblemComponent,
    ReactiveFormsModule,
    TranslatePipe,
  ],
})
export class VerificationCodeComponent {
  readonly portalEmail = input.required<string>();
  /** How long the modal stays once the code is accepted. */
  readonly delayDismissMs = input(0);

  readonly form = new FormGroup({
    code1: textControl('', Validators.required),
    code2: textControl('', Validators.required),
    code3: textControl('', Validators.required),
    code4: textControl('', Validators.required),
    code5: textControl('', Validators.required),
    code6: textControl('', Validators.required),
  });

  protected readonly digits = Object.values(this.form.controls);
  /** Why the last code was refused: the practice's words, or a key of the dictionary. */
  protected readonly problem = signal('');
  protected readonly status = toSignal(this.form.statusChanges);
  private readonly boxes = viewChildren<ElementRef<HTMLInputElement>>('box');
  private readonly overlay = inject(IonModalToken);
  private readonly overlays = inject(Overlays);
  private readonly portalEmailService = inject(PortalEmailService);

  constructor() {
    const idle = inject(IdleService);
    idle.awaitsCode = true;
    inject(DestroyRef).onDestroy(() => {
      idle.awaitsCode = false;
    });
  }

  ionViewDidEnter(): void {
    setTimeout(() => {
      this.focus(0);
    }, focusAfterMs);
  }

  readonly validate = exclusive(() => {
    if (this.form.invalid) return EMPTY;
    void this.overlays.closeToasts(); // removes the errors of the last try
    const code = this.digits.map(({ value }) => value).join('');
    return this.portalEmailService.verifyCode(this.portalEmail(), code).pipe(
      tap(() => {
        this.problem.set('');
        this.portalEmailService.emailVerified$.next(true);
      }),
      delay(this.delayDismissMs()),
      tap(() => void this.overlay.dismiss()),
      catchError((failure: unknown) => {
        this.explain(failure);
        return EMPTY;
      }),
    );
  });
  readonly isSubmitting = this.validate.isRunning;

  readonly resend = exclusive(() => {
    this.problem.set('');
    void this.overlays.closeToasts(); // removes the errors about the last code
    this.focus(0); // the new code replaces the old one
    return forkJoin([this.portalEmailService.sendEmailVerification(this.portalEmail()), timer(resendPauseMs)]);
  });
  readonly isSending = this.resend.isRunning;

  close(): void {
    // Doesn't report the code as given up while it is being checked: it may still be accepted.
    if (!this.isSubmitting()) this.portalEmailService.emailVerified$.next(false);
    void this.overlay.dismiss();
  }

  /** Handles named keys. Phone keyboards often name none: their digits arrive in `receive`. */
  protected press(event: KeyboardEvent, index: number): void {
    if (event.key === 'Backspace') {
      event.preventDefault();
      const emptied = this.digits[index]?.value ? index : Math.max(index - 1, 0);
      this.write('', emptied);
      this.focus(emptied);
    } else if (event.key.length === 1 && !event.ctrlKey && !event.metaKey) {
      event.preventDefault();
      this.fill(event.key, index);
    }
  }

  /** Goes to the next box, or sends the code, when Enter is released. */
  protected goOn(index: number): void {
    if (index === this.digits.length - 1) void this.validate();
    else this.focus(index + 1);
  }

  protected paste(event: ClipboardEvent, index: number): void {
    event.preventDefault();
    this.fill(event.clipboardData?.getData('text/plain') ?? '', index);
  }

  /** Takes a digit typed on a phone, or the whole code that the phone offers. */
  protected receive(event: Event, index: number): void {
    const { value } = event.target as HTMLInputElement;
    this.write(value && (this.digits[index]?.value ?? ''), index);
    this.fill((event as InputEvent).data ?? value, index);
  }

  /** Puts the digits of a text into this box and the following ones. */
  private fill(text: string, index: number): void {
    const digits = (text.match(/\d/g) ?? []).slice(0, this.digits.length - index);
    if (digits.length === 0) return;
    digits.forEach((digit, offset) => {
      this.write(digit, index + offset);
    });
    this.focus(Math.min(index + digits.length, this.digits.length - 1));
  }

  private write(digit: string, index: number): void {
    this.problem.set('');
    this.digits[index]?.setValue(digit);
    const box = this.boxes()[index]?.nativeElement;
    if (box) box.value = digit;
  }

  private focus(index: number): void {
    const box = this.boxes()[index]?.nativeElement;
    box?.focus();
    box?.select(); // the next digit replaces the selected one
  }

  private explain(failure: unknown): void {
    this.problem.set('');
    if (failure instanceof NotFoundError) this.problem.set('onboarding.email-addresses.INVALID_CODE_MESSAGE');
    else if (failure instanceof BadRequestError) this.problem.set(failure.message);
    else throw failure;
    this.focus(0);
  }
}
