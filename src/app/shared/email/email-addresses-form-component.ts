/*
 * Shows the patient's addresses in a form whose model the parent passes in, and verifies the
 * portal address. Verifying runs in a fixed order: the form is disabled, a code is sent, the form
 * is enabled again, and a modal asks for the code. The modal's result doesn't come back from the
 * modal but through emailVerified$ of the shared service, and is then written to the model. Form
 * events are turned into a signal, so that the computed values follow the model.
 */
import {
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  type OnChanges,
  signal,
  type SimpleChanges,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { type AbstractControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import type { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { IonItem } from '@ionic/angular/ion-item';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, EMPTY, filter, finalize, switchMap, take } from 'rxjs';
import { BadRequestError } from '../../base/errors/errors';
import { LoadingComponent } from '../../base/feedback/loading-component';
import { Overlays } from '../../base/feedback/overlays';
import { ToastService } from '../../base/feedback/toast-service';
import { exclusive } from '../../base/helpers/exclusive';
import { wait } from '../../base/helpers/wait';
import { StorageHelper } from '../../core/storage/storage-helper';
import { Persona } from '../../core/token/persona';
import { FormValidatorDirective } from '../forms/form-validator-directive';
import type { EmailAddressesFormModel } from '../record/email-addresses-form-model';
import { FieldComponent } from '../widgets/field-component';
import { PortalEmailService } from './portal-email-service';

/** The patient's e-mail addresses; the one to sign in with is verified here. */
@Component({
  selector: 'kpt-email-addresses-form',
  templateUrl: './email-addresses-form-component.html',
  imports: [
    FieldComponent,
    FormValidatorDirective,
    IonButton,
    IonCard,
    IonIcon,
    IonInput,
    IonItem,
    LoadingComponent,
    ReactiveFormsModule,
    TranslatePipe,
  ],
})
export class EmailAddressesFormComponent implements OnChanges {
  readonly emailForm = input.required<EmailAddressesFormModel>();
  readonly hasGuideline = input(true);
  readonly hidePortalEmail = input(false);
  readonly hideNonPortalEmails = input(false);
  readonly cssClass = input('');
  readonly delayDismissInputCodeModalMs = input(0);
  readonly portalEmailPlaceholder = input('');

  protected readonly emails = signal<readonly string[]>([]);
  protected readonly isSuggested = computed(() => this.emails().length > 0);
  protected readonly persona = inject(StorageHelper).read(StorageHelper.personaKey) ?? Persona.Patient;
  /**
   * switchMap drops the old model when the parent passes another one, so only the present model's
   * answer counts. Until the first answer the address is treated as not verified.
   */
  protected readonly isCurrentEmailVerified = toSignal(
    toObservable(this.emailForm).pipe(switchMap((model) => model.isCurrentEmailVerified())),
    { initialValue: false },
  );
  /**
   * Its value is never used. It changes with each form event and makes the computed values below
   * run again, as the state of form controls isn't held in signals.
   */
  private readonly change = toSignal(toObservable(this.emailForm).pipe(switchMap(({ formGroup }) => formGroup.events)));
  /** An address that was just verified here can't be edited again. */
  protected readonly isLocked = computed(() => {
    this.change();
    return this.isCurrentEmailVerified() && this.emailForm().isChangedEmailVerified;
  });
  /**
   * False while a code is being sent as well: the form is disabled then, and a disabled control
   * isn't valid.
   */
  protected readonly canVerify = computed(() => {
    this.change();
    return !!this.getEmailToVerify() && !this.isCurrentEmailVerified();
  });

  /**
   * Reads the element rather than the component, since setFocusPortalEmail needs its position on
   * the screen.
   */
  private readonly portalField = viewChild<unknown, ElementRef<HTMLIonInputElement>>('portalField', {
    read: ElementRef,
  });
  private readonly portalEmailService = inject(PortalEmailService);
  private readonly overlays = inject(Overlays);
  private readonly toasts = inject(ToastService);
  private readonly isAndroid = inject(Platform).is('android');
  private readonly destroyRef = inject(DestroyRef);

  /**
   * Only inputs that have changed are present here. One that was never bound leaves its controls
   * as the model made them.
   */
  ngOnChanges({ hidePortalEmail, hideNonPortalEmails }: SimpleChanges<EmailAddressesFormComponent>): void {
    const { homeEmail, workEmail, portalEmail } = this.emailForm().controls;
    if (hidePortalEmail) setDisabled(hidePortalEmail.currentValue, portalEmail);
    if (hideNonPortalEmails) setDisabled(hideNonPortalEmails.currentValue, homeEmail, workEmail);
  }

  /**
   * While one run is going on, further calls send nothing. A run lasts until the modal's promise
   * settles, not just until the code is sent.
   */
  readonly verifyPortalEmail = exclusive(() => {
    // Must be read before the form is disabled, because the address would count as invalid
    // afterwards.
    const email = this.getEmailToVerify();
    if (!email) return EMPTY;
    void this.overlays.closeToasts(); // removes the errors of the last try
    const { formGroup } = this.emailForm();
    // Remembers which controls to enable again. With hideNonPortalEmails set, the home and work
    // addresses are disabled already, so they aren't in this list and stay disabled after the
    // sending.
    const editable = Object.values(formGroup.controls).filter(({ enabled }) => enabled);
    formGroup.disable();
    this.emails.set([]);
    // finalize belongs to the sending alone: the form is usable again when the request succeeds,
    // fails or is dropped, without waiting for the modal.
    return this.portalEmailService.sendEmailVerification(email).pipe(
      finalize(() => {
        setDisabled(false, ...editable);
      }),
      takeUntilDestroyed(this.destroyRef),
      // Waits for the code's page: a second tap would send another code.
      switchMap(() => this.askForCode(email)),
      catchError((failure: unknown) => {
        // Only a rejected request is explained as an address in use. Other errors are thrown again
        // for the caller of this run to report.
        if (!(failure instanceof BadRequestError)) throw failure;
        void this.toasts.warn('onboarding.email-addresses.PORTAL_EMAIL_IN_USE');
        return EMPTY;
      }),
    );
  });

  /** Focuses the field and scrolls it into view. */
  async setFocusPortalEmail(scrollContent: Pick<IonContent, 'scrollByPoint'> | null | undefined): Promise<void> {
    // Missing while the portal address is hidden; then there is nothing to focus.
    const field = this.portalField()?.nativeElement;
    if (!scrollContent || !field) return;
    await field.setFocus();
    await wait(this.isAndroid ? 300 : 1000);
    const topPx = this.isAndroid ? 100 : 130;
    // Measured after the wait, because the field may have moved by then. On Android, a field whose
    // top is at 450 scrolls the content by 450 - 100 = 350 pixels; a field above 100 gives a
    // negative number and scrolls back.
    await scrollContent.scrollByPoint(0, field.getBoundingClientRect().top - topPx, 0);
  }

  /** Offers the patient's other addresses that fit what is typed. */
  protected suggestItems(typed: string | null | undefined): void {
    const text = typed?.trim().toLowerCase();
    const { homeEmail, workEmail } = this.emailForm().controls;
    const addresses = [homeEmail.value, workEmail.value];
    // Missing or blank text clears the list; without this check an empty text would fit every
    // address.
    this.emails.set(text ? addresses.filter((address) => address.toLowerCase().includes(text)) : []);
  }

  protected setAutoComplete(email: string): void {
    this.emailForm().controls.portalEmail.setValue(email);
    this.emails.set([]);
  }

  /** Empty while the address is invalid or missing. */
  private getEmailToVerify(): string {
    const { valid, value } = this.emailForm().controls.portalEmail;
    return valid ? value : '';
  }

  private askForCode(portalEmail: string): Promise<unknown> {
    // Kept in a constant, so that the answer reaches the model the code was sent for, even if the
    // parent passes another one meanwhile.
    const model = this.emailForm();
    // Subscribed before the modal opens, since a Subject doesn't repeat what it has emitted. take
    // stands before filter: the first answer ends the wait even if it is false, so a later true
    // can't be credited to this address.
    this.portalEmailService.emailVerified$
      .pipe(take(1), filter(Boolean), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        model.isChangedEmailVerified = true;
        model.updateIsEmailVerified(true);
      });
    return this.overlays.openModal(
      () => import('./verification-code-component').then((m) => m.VerificationCodeComponent),
      { portalEmail, delayDismissMs: this.delayDismissInputCodeModalMs() },
      {
        cssClass: 'modal-fullscreen',
        keyboardClose: true,
        backdropDismiss: true,
        htmlAttributes: { 'aria-label': 'onboarding.email-addresses.VERIFICATION_CODE' },
      },
    );
  }
}

/**
 * Switching a control also emits a form event, which refreshes the computed values of the
 * component.
 */
function setDisabled(isDisabled: boolean, ...controls: AbstractControl[]): void {
  for (const control of controls) {
    if (isDisabled) control.disable();
    else control.enable();
  }
}
