import { Component, computed, inject, Injector, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { subDays } from 'date-fns/subDays';
import { createOutline } from 'ionicons/icons';
import { catchError, filter, firstValueFrom, forkJoin, map, type Observable, of, switchMap, tap } from 'rxjs';
import type { AppointmentDto } from '../../../api/portal/appointment';
import type { CardOnFile, PaymentCardDto } from '../../../api/portal/card';
import { isRefusal } from '../../../base/errors/errors';
import { LoadFailedComponent } from '../../../base/feedback/load-failed-component';
import { Overlays } from '../../../base/feedback/overlays';
import { withLoader } from '../../../base/feedback/with-loader';
import { appReturns$ } from '../../../base/helpers/app-returns';
import { exclusive } from '../../../base/helpers/exclusive';
import { LeaveRef, takeUntilLeave } from '../../../base/helpers/leave-ref';
import { ListOption } from '../../../base/helpers/list-option';
import { formatMoney } from '../../../base/helpers/money-pipe';
import { RecentChanges } from '../../../core/requests/recent-changes';
import { appRoutePaths } from '../../../core/routes/app-route-paths';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { predicateValidator } from '../../../shared/forms/control-validators';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { pageData } from '../../../shared/pages/page-data';
import { RefreshablePage } from '../../../shared/pages/refreshable-page';
import { wayBack } from '../../../shared/pages/way-back';
import { BottomNavComponent } from '../../../shared/widgets/bottom-nav-component';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { InputMaskDirective } from '../../../shared/widgets/input-mask-directive';
import { OptionPicker } from '../../../shared/widgets/option-picker';
import { AppointmentUpdates } from '../../appointments/appointment-updates';
import { AppointmentService } from '../../appointments/list/appointment-service';
import type { PaymentPageState } from '../../appointments/open-payment-page';
import { FeedbackAreaEnum, FeedbackTypeEnum } from '../../feedback/feedback-constants';
import { FeedbackService } from '../../feedback/feedback-service';
import { isExpired } from '../cards/card-expiry';
import { isNewCard } from '../cards/card-form-model';
import type { EditCardResult } from '../cards/edit-card-component';
import { amountMask, readAmount } from './amount-mask';
import { CardOnFileComponent } from './card-on-file-component';
import { Checkout } from './checkout';
import { type PaymentInfo, PaymentService } from './payment-service';

const leastAmount = 0.01;
const isInAmount = () => !!document.activeElement?.closest('.amount');
/**
 * What covers the page by itself. The patient's own dialogs don't count: on an iPhone the field keeps the focus when a
 * button is tapped, and only loses it to the dialog.
 */
const notices = 'kpt-idle, .z-1000, .banner';

/** Where a patient pays: something toward the balance, or what an appointment asks for. */
@Component({
  selector: 'kpt-payment',
  templateUrl: './payment-page.html',
  imports: [
    BottomNavComponent,
    CardOnFileComponent,
    FieldComponent,
    FormValidatorDirective,
    InputMaskDirective,
    IonButton,
    IonCheckbox,
    IonContent,
    IonFooter,
    IonIcon,
    IonInput,
    LoadFailedComponent,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  providers: [LeaveRef],
})
export class PaymentPage extends RefreshablePage {
  private readonly payment = inject(PaymentService);
  private readonly checkout = inject(Checkout);
  private readonly appointments = inject(AppointmentService);
  private readonly updates = inject(AppointmentUpdates);
  private readonly recent = inject(RecentChanges);
  private readonly feedback = inject(FeedbackService);
  private readonly picker = inject(OptionPicker);
  private readonly overlays = inject(Overlays);
  private readonly translate = inject(TranslateService);
  private readonly injector = inject(Injector);

  private readonly navigation = inject(Router).currentNavigation()?.extras;
  private readonly state = this.navigation?.state as PaymentPageState | undefined;
  /** Undefined when the patient pays the balance, and after a reload, which only keeps `state`. */
  private readonly appointment = this.navigation?.info as AppointmentDto | undefined;
  protected readonly isForAppointment = !!this.appointment;
  private readonly within24Hrs = subDays(new Date(), 1);

  protected readonly info = pageData(this.isOnScreen, () =>
    this.getInfo().pipe(
      tap((info) => {
        this.propose(info);
      }),
    ),
  );
  private readonly billingInfo = pageData(this.isOnScreen, () => this.payment.getBillingInfo());

  protected readonly amountControl = new FormControl('', {
    nonNullable: true,
    validators: predicateValidator((text: string) => readAmount(text) < leastAmount, 'payment.ENTER_AMOUNT'),
  });
  protected readonly paymentForm = new FormGroup({ amount: this.amountControl });
  protected readonly amountMask = amountMask;
  /** Whether the amount's field was last left for another app, when it keeps the page's focus, or for a notice. */
  private wasAway = false;
  protected readonly amount = toSignal(this.amountControl.valueChanges.pipe(map(readAmount)), { initialValue: 0 });
  protected readonly isFullBalance = computed(() => {
    const [, balance, showBalances] = this.info.value() ?? [];
    return showBalances && this.amount() > 0 && this.amount() === balance && !this.info.isLoading();
  });

  protected readonly cards = signal<readonly CardOnFile[]>([]);
  protected readonly selectedCard = signal<PaymentCardDto | undefined>(undefined);
  /** Saved with the last try to pay: the list of cards may still lack it. */
  private savedCard: PaymentCardDto | undefined;
  protected readonly isNewCard = computed(() => isNewCard(this.selectedCard()));
  protected readonly saveThisCard = signal(false);
  private readonly states = inject(StorageHelper).read(StorageHelper.geographyDataKey);
  protected readonly cityAndState = computed(() => {
    const { city, state } = this.selectedCard()?.billingDetails ?? {};
    return [city?.trim(), this.states?.[state ?? '']].filter(Boolean).join(', ');
  });

  protected readonly payButton = computed(() => ({
    text: 'payment.PAY',
    values: { amount: formatMoney(this.amount()) },
    enabled: !!this.selectedCard() && this.amount() >= leastAmount,
  }));
  protected readonly icons = { createOutline };

  constructor() {
    super();
    // The practice may have been paid elsewhere meanwhile. Reads the balance again, but not the cards.
    appReturns$.pipe(takeUntilDestroyed()).subscribe((event) => {
      this.recent.lookAgain$.next(event);
      this.recent.noteChange(); // looks again later, too: a phone that wakes up may have no connection yet
    });
  }

  override refreshData(): void {
    this.info.refresh();
    this.billingInfo.refresh();
  }

  /** Selects the amount, so that typing replaces it, but no half-typed one when the patient comes back to it. */
  protected async selectAmount(field: IonInput): Promise<void> {
    if (this.amountControl.dirty && this.wasAway) return;
    const input = await field.getInputElement();
    input.select();
    // Safari would undo the selection when the finger is lifted.
    const keepSelection = (event: Event) => {
      event.preventDefault();
    };
    input.addEventListener('mouseup', keepSelection, { once: true });
  }

  /** Proposes the balance that may have come while the amount was selected. */
  protected leaveAmount(): void {
    this.wasAway = isInAmount() || document.querySelector(notices) !== null;
    const info = this.info.value();
    if (info && !this.info.isLoading()) this.propose(info);
  }

  protected readonly pay = exclusive(async () => {
    const [amount, card] = [this.amount(), this.selectedCard()];
    const [, balance = 0] = this.info.value() ?? [];
    if (!card || amount < leastAmount) return;
    await this.overlays.closeToasts(); // toasts of the last try
    const checks$ = forkJoin([this.checkout.findSame(amount, this.within24Hrs), this.findDue(amount)]);
    const [earlier, due] = await firstValueFrom(checks$.pipe(withLoader()));
    if (!this.isOnScreen()) return; // the patient has left the page
    if (due === null || amount - due >= leastAmount) {
      await this.leave(); // the previous page asks again what is due
      if (due !== null) void this.overlays.showDismissToast('payment.LESS_IS_DUE', 'information');
      return;
    }
    const order = { amount, card, saveCard: this.saveThisCard(), appointment: this.findAppointment(), balance };
    if (earlier && !(await this.checkout.isMeantAgain(order, earlier))) return;

    const payment = await this.checkout.pay(order, (saved) => {
      this.choose(saved); // another try then charges the same card, and doesn't save it twice
      this.savedCard = saved;
    });
    if (payment === 'unknown') await this.lookAgain();
    if (payment === 'refused') this.info.refresh(); // a card may have been saved or deleted
    if (typeof payment === 'string') return;
    // At once: the page below asks what is due while the receipt is open.
    const paidRid =
      this.appointment && this.appointments.confirmPayment(this.appointment, payment.appointmentRid, due, amount);
    if (!this.appointment) this.payment.keepPayment(balance, amount); // now also if it was the whole balance
    await Promise.all([payment.receiptClosed, this.isOnScreen() && this.leave()]);
    if (paidRid === undefined) this.askForFeedback();
    else this.appointments.makePaymentSucceededSubject.next(paidRid);
  });

  protected readonly pickCard = exclusive(async () => {
    const options = this.cards().map(({ id, label }) => new ListOption(id, label));
    const { role, values } = await this.picker.pickOptions({
      heading: 'payment.PICK_CARD',
      options: [...options, new ListOption('', this.translate.instant('payment.NEW_CARD') as string)],
      selected: [this.selectedCard()?.id ?? ''],
      multiple: false,
      filter: false,
    });
    if (role !== 'set') return;
    const card = this.cards().find(({ id }) => id === values[0]);
    if (card) this.choose(card);
    else await this.enterNewCard();
  });

  protected readonly enterNewCard = exclusive(async () => {
    const card = await this.askForCard({ primaryButtonText: 'payment.USE_THIS_CARD' });
    if (card) this.choose(card);
  });

  protected readonly editCard = exclusive(async () => {
    const updateNewCard = this.isNewCard();
    const card = await this.askForCard({
      card: this.selectedCard(),
      updateNewCard,
      primaryButtonText: updateNewCard ? 'payment.USE_THIS_CARD' : 'payment.USE_THIS_INFORMATION',
    });
    if (card) this.selectedCard.set(card);
  });

  protected readonly leave = exclusive(wayBack(appRoutePaths.billing));

  /** Loads no balance for an appointment, whose amount is known. */
  private getInfo(): Observable<PaymentInfo> {
    if (!this.appointment) return this.payment.getPaymentInfo();
    return this.payment.getPaymentCards().pipe(map((cards) => [cards, 0, false]));
  }

  private propose([cards, balance]: PaymentInfo): void {
    this.takeCards(cards);
    if (this.amountControl.dirty || isInAmount()) return; // the patient has typed an amount, or is about to
    const amount = this.appointment ? this.state?.patientResponsibility : balance;
    this.amountControl.reset(amount && amount > 0 ? amount.toFixed(2) : '');
  }

  /** Keeps the chosen card and its changes, unless it was deleted elsewhere. */
  private takeCards(cards: readonly CardOnFile[]): void {
    this.cards.set(cards);
    const chosen = this.selectedCard();
    const isThere = chosen && (isNewCard(chosen) || [...cards, this.savedCard].some((card) => card?.id === chosen.id));
    if (!isThere) this.choose(cards.find(({ expirationDate }) => !isExpired(expirationDate)) ?? cards[0]);
  }

  /** Selects a card and unticks "save", which was meant for the card before. */
  private choose(card: PaymentCardDto | undefined): void {
    this.selectedCard.set(card);
    this.saveThisCard.set(false);
  }

  /** Asks what is due after a payment that may have gone through. For an appointment, the previous page does so. */
  private async lookAgain(): Promise<void> {
    if (this.isForAppointment) {
      this.recent.noteChange();
      if (this.isOnScreen()) await this.leave();
    } else {
      if (this.amountControl.pristine) this.amountControl.reset();
      this.info.refresh();
    }
  }

  /**
   * What is due now, in US dollars: a copay may have been paid at the desk meanwhile. Null: the appointment was
   * canceled or moved, and a toast has said so. If the practice doesn't answer, the amount on the page counts; if it
   * refuses, the payment stops, as the copay may be paid. Toward the balance, the patient pays any amount.
   */
  private findDue(amount: number): Observable<number | null> {
    const appointment = this.findAppointment();
    if (!appointment) return of(amount);
    return this.updates.findAgain(appointment).pipe(
      switchMap((found) => (found ? this.appointments.getPatientResponsibility(found) : of(null))),
      map((answer) => answer && (answer.patientResponsbility ?? 0)),
      catchError((failure: unknown) => {
        if (isRefusal(failure)) throw failure;
        return of(amount);
      }),
    );
  }

  /** The appointment as the list has it, if its id is still valid there. */
  private findAppointment() {
    return (
      this.appointment && (this.appointments.getAppointmentDetail(this.state?.appointmentCustomId) ?? this.appointment)
    );
  }

  private async askForCard(inputs: Record<string, unknown>): Promise<PaymentCardDto | undefined> {
    if (this.billingInfo.isLoading()) await this.whenBillingInfoIsThere();
    const result = await this.overlays.openModal<EditCardResult>(
      () => import('../cards/edit-card-component').then((m) => m.EditCardComponent),
      { ...this.billingInfo.value(), ...inputs },
      { cssClass: 'modal-fullscreen' },
    );
    return result?.card;
  }

  /** Waits until the addresses are loaded, or have failed to load. */
  private whenBillingInfoIsThere(): Promise<unknown> {
    const isThere$ = toObservable(this.billingInfo.isLoading, { injector: this.injector }).pipe(
      filter((isLoading) => !isLoading),
      takeUntilLeave(this.leaveRef),
      withLoader(),
    );
    return firstValueFrom(isThere$, { defaultValue: undefined });
  }

  private askForFeedback(): void {
    this.feedback
      .checkAndEmitFeedbackDisplay(FeedbackTypeEnum.PatientPortal, FeedbackAreaEnum.BillingPayment)
      .subscribe();
  }
}
