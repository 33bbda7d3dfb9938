import { Component, DestroyRef, inject, input, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslatePipe } from '@ngx-translate/core';
import { alertCircleOutline } from 'ionicons/icons';
import { filter, merge, type Observable, take } from 'rxjs';
import type { PatientEmail } from '../../../api/portal/patient-demographics';
import { SessionTokens } from '../../../core/session/session-tokens';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { EmailAddressesFormComponent } from '../../../shared/email/email-addresses-form-component';
import { EmailAddressesFormModel } from '../../../shared/record/email-addresses-form-model';

/** Asks for a verified e-mail address, and stays until there is one or the person is signed out. */
@Component({
  selector: 'kpt-email-heads-up',
  host: { class: 'ion-page' },
  imports: [EmailAddressesFormComponent, IonContent, IonIcon, TranslatePipe],
  template: `
    <ion-content>
      <p class="notice ion-color-warning">
        <ion-icon [icon]="icons.alertCircleOutline" aria-hidden="true" />
        <b>{{ 'emailHeadsUp.HEADS_UP' | translate }}</b>
      </p>
      <h1>{{ 'emailHeadsUp.VERIFY_YOUR_EMAIL' | translate }}</h1>
      <p>{{ 'emailHeadsUp.VERIFY_YOUR_EMAIL_TO' | translate }}</p>
      <kpt-email-addresses-form
        cssClass="warning-email"
        [emailForm]="emailForm"
        [hideNonPortalEmails]="true"
        [hasGuideline]="false"
        [delayDismissInputCodeModalMs]="500"
        [portalEmailPlaceholder]="'emailHeadsUp.TYPE_IN_YOUR_EMAIL' | translate"
      />
    </ion-content>
  `,
})
export class EmailHeadsUpComponent implements OnInit {
  readonly emails = input.required<readonly PatientEmail[]>();
  /** Emits when nobody waits for the answer any more: the question closes. */
  readonly over$ = input.required<Observable<void>>();

  private readonly tokens = inject(SessionTokens);
  private readonly destroyRef = inject(DestroyRef);
  private readonly overlay = inject(IonModalToken);
  protected readonly emailForm = new EmailAddressesFormModel(false, inject(StorageHelper));
  protected readonly icons = { alertCircleOutline };

  ngOnInit(): void {
    this.emailForm.updateData(this.emails(), false);
    const isVerified$ = this.emailForm.isEmailVerified().pipe(filter((isVerified) => isVerified));
    merge(isVerified$, this.tokens.signedOut$, this.over$())
      .pipe(take(1), takeUntilDestroyed(this.destroyRef))
      .subscribe((isVerified) => void this.overlay.dismiss(isVerified));
  }
}
