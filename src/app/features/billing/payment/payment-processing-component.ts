import { Component, DestroyRef, inject, input, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import { NoticeComponent } from '../../../base/feedback/notice-component';

/** Covers the app while money is taken. The patient can't close it. */
@Component({
  selector: 'kpt-payment-processing',
  imports: [IonSpinner, NoticeComponent, TranslatePipe],
  template: `
    <kpt-notice
      role="status"
      picture="/assets/images/pay-card.svg"
      [heading]="'payment.PROCESSING_PAYMENT' | translate"
    >
      <p>{{ 'payment.KEEP_APP_OPEN' | translate }}</p>
      <ion-spinner name="crescent" aria-hidden="true" />
    </kpt-notice>
  `,
})
export class PaymentProcessingComponent implements OnInit {
  /** Completes when the outcome is known. */
  readonly outcome$ = input.required<Observable<never>>();

  private readonly overlay = inject(IonModalToken);
  private readonly destroyRef = inject(DestroyRef);

  ngOnInit(): void {
    this.outcome$()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({ complete: () => void this.overlay.dismiss() });
  }
}
