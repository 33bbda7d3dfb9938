/*
 * Binds the billing fields of one card to the form model that the parent passes in, and fetches
 * the details of a new card from the processor's form. The model is the only place where results
 * go: there are no outputs, and a card that comes back is written to it through setCardDetails.
 * Events of the model's form group become a signal, which the computed values read in order to
 * follow each edit. A single subscription holds the current entry at the processor, and a new one
 * replaces it.
 */
import { Component, computed, DestroyRef, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { cardOutline } from 'ionicons/icons';
import { finalize, Subscription, switchMap } from 'rxjs';
import { LoadingComponent } from '../../../base/feedback/loading-component';
import { tellFailure } from '../../../base/feedback/tell-failure';
import { ListOption } from '../../../base/helpers/list-option';
import { StorageHelper } from '../../../core/storage/storage-helper';
import { FormValidatorDirective } from '../../../shared/forms/form-validator-directive';
import { stateOptions } from '../../../shared/record/record-options';
import { FieldComponent } from '../../../shared/widgets/field-component';
import { InputMaskDirective } from '../../../shared/widgets/input-mask-directive';
import { SelectComponent } from '../../../shared/widgets/select-component';
import {
  billingInformationSourceOptions,
  isCreditCardOption,
  isGuarantorOption,
} from '../cards/billing-information-source';
import { CardEntryService } from '../cards/card-entry-service';
import type { CardFormModel } from '../cards/card-form-model';
import { ExpirationDateComponent } from '../cards/expiration-date-component';
import { zipMask } from '../cards/zip-mask';

/** The fields of a card and, for a new one, a button to the card processor's form. Content goes below that button. */
@Component({
  selector: 'kpt-card-fields',
  templateUrl: './card-fields-component.html',
  imports: [
    ExpirationDateComponent,
    FieldComponent,
    FormValidatorDirective,
    InputMaskDirective,
    IonButton,
    IonIcon,
    IonInput,
    LoadingComponent,
    ReactiveFormsModule,
    SelectComponent,
    TranslatePipe,
  ],
})
export class CardFieldsComponent {
  readonly form = input.required<CardFormModel>();

  private readonly translate = inject(TranslateService);
  private readonly cardEntry = inject(CardEntryService);
  private readonly destroyRef = inject(DestroyRef);
  /**
   * Edits inside a form group don't change the `form` signal, so the group's events are turned
   * into a signal of their own. switchMap leaves the former group when the parent binds another
   * model.
   */
  private readonly change = toSignal(toObservable(this.form).pipe(switchMap(({ formGroup }) => formGroup.events)));

  /**
   * Without the read of change(), the result could stay the same after an edit, since a computed
   * value is kept until a signal it has read changes.
   */
  protected readonly values = computed(() => {
    this.change();
    return this.form().getModel();
  });
  protected readonly billingSources = computed(() => {
    this.change(); // read, so that this runs again when the form changes: the addresses may come late
    const { guarantorBillingInformation, isCardNew } = this.form();
    return billingInformationSourceOptions().map((option) => {
      // The guarantor's address is missing while the model has none, the card's own while the card
      // is new. A new card without guarantor details thus has both marked.
      const isMissing =
        (isGuarantorOption(option) && !guarantorBillingInformation) || (isCreditCardOption(option) && isCardNew);
      return new ListOption(option.value, this.translate.instant(option.label) as string, isMissing);
    });
  });
  protected readonly stateData = stateOptions(inject(StorageHelper).read(StorageHelper.geographyDataKey));
  protected readonly zipMask = zipMask;

  /** Whether the processor's form is about to open. */
  protected readonly isDisplayingLightbox = signal(false);
  /**
   * Starts as an already closed subscription, so the first unsubscribe() needs no check.
   */
  private entry = Subscription.EMPTY;
  protected readonly icons = { cardOutline };

  /** Opens the processor's form, even if one seems to be open: the processor doesn't always tell when it is gone. */
  protected openCardDetailsForm(): void {
    // Must come before the flag is set: ending the former entry runs its finalize, which sets the
    // flag to false.
    this.entry.unsubscribe();
    this.isDisplayingLightbox.set(true);
    // Handed to the service and to finalize, so it may run twice for one entry. The second run
    // changes nothing.
    const uncover = () => {
      this.isDisplayingLightbox.set(false);
    };
    // Read once, so that the card reaches the model it was entered for even if the parent binds
    // another meanwhile.
    const form = this.form();
    // takeUntilDestroyed needs the DestroyRef here because a click handler runs outside the
    // injection context.
    this.entry = this.cardEntry
      .enter(form.firstName, form.lastName, uncover)
      .pipe(finalize(uncover), takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: (card) => {
          form.setCardDetails(card);
        },
        error: tellFailure,
      });
  }
}
