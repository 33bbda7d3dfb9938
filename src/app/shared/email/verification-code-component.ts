import { Component, type ElementRef, ErrorHandler, inject, input, signal, viewChildren } from '@angular/core';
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
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { delay, finalize, forkJoin, tap, timer } from 'rxjs';
import { BadRequestError, NotFoundError, TitledError } from '../../core/errors/errors';
import { FormValidatorDirective } from '../forms/form-validator-directive';
import { textControl } from '../forms/text-control';
import { PortalEmailService } from './portal-email-service';

const focusAfterMs = 200;
const resendPauseMs = 10_000;

/** Takes the six digits that were sent to a patient's address. */
@Component({
  selector: 'kpt-verification-code',
  templateUrl: './verification-code-component.html',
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
  readonly isSending = signal(false);
  readonly isSubmitting = signal(false);

  protected readonly digits = Object.values(this.form.controls);
  protected readonly status = toSignal(this.form.statusChanges);
  private readonly boxes = viewChildren<ElementRef<HTMLInputElement>>('box');
  private readonly overlay = inject(IonModalToken);
  private readonly portalEmailService = inject(PortalEmailService);
  private readonly errorHandler = inject(ErrorHandler);
  private readonly translate = inject(TranslateService);

  ionViewDidEnter(): void {
    setTimeout(() => {
      this.focus(0);
    }, focusAfterMs);
  }

  validate(): void {
    if (this.isSubmitting() || this.form.invalid) return;
    this.isSubmitting.set(true);
    const code = this.digits.map(({ value }) => value).join('');
    this.portalEmailService
      .verifyCode(this.portalEmail(), code)
      .pipe(
        tap(() => {
          this.portalEmailService.emailVerified$.next(true);
        }),
        delay(this.delayDismissMs()),
        finalize(() => {
          this.isSubmitting.set(false);
        }),
      )
      .subscribe({
        next: () => void this.overlay.dismiss(),
        error: (error: unknown) => {
          this.errorHandler.handleError(this.explain(error));
        },
      });
  }

  resend(): void {
    if (this.isSending()) return;
    this.isSending.set(true);
    forkJoin([this.portalEmailService.sendEmailVerification(this.portalEmail()), timer(resendPauseMs)])
      .pipe(
        finalize(() => {
          this.isSending.set(false);
        }),
      )
      .subscribe({
        error: (error: unknown) => {
          this.errorHandler.handleError(error);
        },
      });
  }

  close(): void {
    // A code on its way still decides: it may be accepted after the modal is gone.
    if (!this.isSubmitting()) this.portalEmailService.emailVerified$.next(false);
    void this.overlay.dismiss();
  }

  /** Phone keyboards often don't say which key it was; their digits arrive in `receive`. */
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

  /** Enter acts when it is released. */
  protected goOn(index: number): void {
    if (index === this.digits.length - 1) this.validate();
    else this.focus(index + 1);
  }

  protected paste(event: ClipboardEvent, index: number): void {
    event.preventDefault();
    this.fill(event.clipboardData?.getData('text/plain') ?? '', index);
  }

  /** What came into a box without a known key: by a phone's keyboard, or the whole code that the phone offers. */
  protected receive(event: Event, index: number): void {
    const { value } = event.target as HTMLInputElement;
    this.write(value && (this.digits[index]?.value ?? ''), index);
    this.fill((event as InputEvent).data ?? value, index);
  }

  /** Puts the digits of a text into this box and the following ones, and goes to the box behind them. */
  private fill(text: string, index: number): void {
    const digits = (text.match(/\d/g) ?? []).slice(0, this.digits.length - index);
    if (digits.length === 0) return;
    digits.forEach((digit, offset) => {
      this.write(digit, index + offset);
    });
    this.focus(Math.min(index + digits.length, this.digits.length - 1));
  }

  private write(digit: string, index: number): void {
    this.digits[index]?.setValue(digit);
    const box = this.boxes()[index]?.nativeElement;
    if (box) box.value = digit;
  }

  private focus(index: number): void {
    const box = this.boxes()[index]?.nativeElement;
    box?.focus();
    box?.select(); // also when it had the focus already
  }

  private explain(error: unknown): unknown {
    const title = 'Verify code error';
    if (error instanceof BadRequestError) return new TitledError(title, error.message);
    if (!(error instanceof NotFoundError)) return error;
    const text = this.translate.instant('onboarding.email-addresses.INVALID_CODE_MESSAGE') as string;
    return new TitledError(title, text);
  }
}
