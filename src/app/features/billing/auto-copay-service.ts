import { inject, Injectable } from '@angular/core';
import { catchError, map, type Observable, of } from 'rxjs';
import type { AutoCopayPlanDto, PaymentCardDto } from '../../api/portal/card';
import { PortalAutoCopayApi } from '../../api/portal/portal-auto-copay-api';
import { unlessGone } from '../../base/errors/unless-gone';
import { RecentChanges } from '../../core/requests/recent-changes';
import { UserContextService } from '../../core/session/user-context-service';
import { type AutoPay, PortalCardPaymentService } from './cards/portal-card-payment-service';

/** Chooses the card on file that pays the patient's copays automatically. There is one at most. */
@Injectable({ providedIn: 'root' })
export class AutoCopayService {
  private readonly api = inject(PortalAutoCopayApi);
  private readonly cards = inject(PortalCardPaymentService);
  private readonly recent = inject(RecentChanges);
  private readonly userContext = inject(UserContextService);

  /** Null also if the plan can't be loaded. A late answer may tell of a failure of the card before. */
  getAutoCopayPlan(): Observable<AutoCopayPlanDto | null> {
    const isNew = () => !!this.recent.of<AutoPay>('auto-pay').payers;
    return this.userContext
      .forPatient((patientUid) => this.api.v1PatientsPatientUidAutoCopayGet(patientUid))
      .pipe(
        map((plan) => (isNew() ? { ...plan, lastPaymentFailed: false } : plan)),
        catchError(() => of(null)),
      );
  }

  enrollAutoCopay(paymentCardId: string): Observable<unknown> {
    return this.userContext
      .forPatient((patientUid) => this.api.v1PatientsPatientUidAutoCopayPost(patientUid, { paymentCardId }))
      .pipe(this.thenPayCopaysWith(paymentCardId));
  }

  unenrollAutoCopay(): Observable<unknown> {
    return this.userContext
      .forPatient((patientUid) => this.api.v1PatientsPatientUidAutoCopayPut(patientUid))
      .pipe(this.thenPayCopaysWith());
  }

  addCardAndEnrollAutoCopay(card: PaymentCardDto): Observable<unknown> {
    return this.cards.addOnce(
      card,
      (paymentCard, patientUid) =>
        this.api
          .v1PatientsPatientUidAutoCopayCardPost(patientUid, { paymentCard })
          .pipe(this.thenPayCopaysWith(card.token)),
      (id) => this.enrollAutoCopay(id),
    );
  }

  deleteCardAndUnenrollAutoCopay(cardId: string): Observable<unknown> {
    return this.userContext
      .forPatient((patientUid) => this.api.v1PatientsPatientUidAutoCopayCardCardIdDelete(patientUid, cardId))
      .pipe(unlessGone(), this.cards.thenLeaveOut(cardId));
  }

  /** Also forgets the last change: until the practice confirms this one, only its answers tell which card pays. */
  private thenPayCopaysWith(...payers: AutoPay['payers']) {
    this.recent.add({ payers: undefined }, 'auto-pay');
    return this.recent.whenSaved<unknown>({ payers }, 'auto-pay');
  }
}
