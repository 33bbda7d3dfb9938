import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonModalToken } from '@ionic/angular/ion-modal-token';
import { TranslateService } from '@ngx-translate/core';
import { map, startWith, switchMap } from 'rxjs';
import type { BillingDetailsDto } from '../../../api/portal/billing';
import type { AutoCopayPlanDto, PaymentCardDto } from '../../../api/portal/card';
import { ModalHeaderComponent } from '../../../base/feedback/modal-header-component';
import { Overlays } from '../../../base/feedback/overlays';
import { exclusive } from '../../../base/helpers/exclusive';
import { askToDiscard } from '../../../shared/widgets/ask-to-discard';
import { BottomNavComponent } from '../../../shared/widgets/bottom-nav-component';
import { AutoPayToggleComponent } from '../auto-pay-toggle-component';
import { CardFieldsComponent } from '../parts/card-fields-component';
import { BillingInformationSource } from './billing-information-source';
import { CardFormModel } from './card-form-model';

/** What the modal is dismissed with: the card as entered, or none if the patient cancels. */
export interface EditCardResult {
  readonly card: PaymentCardDto | undefined;
}

/** Lets the patient enter or change a card. The page that opens this modal saves the card or pays with it. */
@Component({
  selector: 'kpt-edit-card',
  host: { class: 'ion-page' },
  imports: [AutoPayToggleComponent, BottomNavComponent, CardFieldsComponent, IonCard, IonContent, ModalHeaderComponent],
  template: `
    <kpt-modal-header [heading]="form().isCardNew ? 'billing.NEW_CARD' : 'billing.EDIT_CARD'" (closed)="cancel()" />
    <ion-content>
      <kpt-card-fields [form]="form()">
        @if (enableAutoCopay()) {
          <ion-card>
            <kpt-auto-pay-toggle
              [control]="form().controls.selectedForAutoCopayPlan"
              [autoCopayPlan]="autoCopayPlan()"
            />
          </ion-card>
        }
      </kpt-card-fields>
    </ion-content>
    <kpt-bottom-nav
      [primaryButtonOptions]="{ text: primaryButtonText(), enabled: isValid() }"
      (save)="save()"
      (cancel)="cancel()"
    />
  `,
})
export class EditCardComponent {
  readonly card = input<Partial<PaymentCardDto>>({});
  readonly patientBillingInformation = input<BillingDetailsDto | null>();
  readonly guarantorBillingInformation = input<BillingDetailsDto | null>();
  /** The card is a new one that was entered before and comes back for changes. */
  readonly updateNewCard = input(false);
  /** The card holds changes that couldn't be saved. */
  readonly isUnsaved = input(false);
  /** A key of the dictionary. */
  readonly primaryButtonText = input('app.SAVE');
  readonly enableAutoCopay = input(false);
  readonly autoCopayPlan = input<AutoCopayPlanDto | null>();
  /** The card on file that pays copays automatically so far. */
  readonly cardSelectedForAutoCopay = input<PaymentCardDto>();

  private readonly overlay = inject(IonModalToken);
  private readonly overlays = inject(Overlays);
  private readonly translate = inject(TranslateService);

  protected readonly form = computed(() => {
    const form = new CardFormModel(
      this.card(),
      this.patientBillingInformation(),
      this.guarantorBillingInformation(),
      true,
      true,
    );
    const { source } = form.controls.billingDetails;
    if (form.isCardNew && this.updateNewCard()) source.setValue(BillingInformationSource.creditCard);
    if (this.isUnsaved()) form.formGroup.markAsDirty();
    return form;
  });
  protected readonly isValid = toSignal(
    toObservable(this.form).pipe(
      switchMap((form) =>
        form.formGroup.statusChanges.pipe(
          startWith(null),
          map(() => form.isValid()),
        ),
      ),
    ),
    { initialValue: false },
  );

  constructor() {
    this.overlays.setWayOut(this.overlay, this.leave);
  }

  private readonly leave = exclusive(async () => {
    if (this.form().formGroup.dirty && !(await askToDiscard(this.overlays))) return;
    await this.close(undefined);
  });

  protected readonly save = exclusive(async () => {
    if (this.form().isValid() && (await this.checkReplacingAutoCopay())) await this.close(this.form().getModel());
  });

  protected cancel(): void {
    void this.close(undefined);
  }

  /** Asks before this card takes over the copays from another: only one can pay them. */
  private async checkReplacingAutoCopay(): Promise<boolean> {
    const [now, current] = [this.form().getModel(), this.cardSelectedForAutoCopay()];
    if (!this.enableAutoCopay() || !now.selectedForAutoCopayPlan || !current || current.id === this.card().id)
      return true;
    const answer = await this.overlays.askAlert({
      header: 'autoPayPostVisit.REPLACE_CARD',
      message: this.translate.instant('autoPayPostVisit.REPLACE_CARD_HINT', {
        existingCardName: current.label,
        existingLast4: current.last4Digits,
        newCardName: now.label,
        newLast4: now.last4Digits,
      }) as string,
      buttons: [
        { text: 'app.NO', role: 'cancel' },
        { text: 'app.YES', role: 'confirm' },
      ],
    });
    return answer === 'confirm';
  }

  private async close(card: PaymentCardDto | undefined): Promise<void> {
    await this.overlay.dismiss({ card } satisfies EditCardResult);
  }
}
