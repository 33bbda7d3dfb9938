/*
 * Holds the values, checks and default name of a card while it is entered or edited. `updateCard`
 * loads a card and decides whether the form is open or locked; the chosen source then decides
 * whose details `applySource` writes into the billing fields. A result from the processor's form
 * enters through `setCardDetails`, which may also propose a name, and `getModel` gives the card
 * back for saving. Addresses and zip codes on record are first rewritten into signs that the
 * fields accept.
 */
import { FormControl, FormGroup, type ValidationErrors, type ValidatorFn, Validators } from '@angular/forms';
import { maskitoTransform } from '@maskito/core';
import type { BillingDetailsDto } from '../../../api/portal/billing';
import type { PaymentCardDto } from '../../../api/portal/card';
import { isEmptyGuid } from '../../../base/helpers/guid';
import { requiredValidator } from '../../../shared/forms/control-validators';
import { EmailValidator } from '../../../shared/forms/email-validator';
import { RequiredWhenValidator } from '../../../shared/forms/required-when-validator';
import { textControl } from '../../../shared/forms/text-control';
import { BillingInformationSource, emptyBillingDetails } from './billing-information-source';
import type { CardTokenResult } from './card-token-result';
import {
  addressPattern,
  AddressValidator,
  CardNotExpiredValidator,
  cityPattern,
  CityValidator,
  ZipCodeValidator,
} from './card-validators';
import { zipMask } from './zip-mask';

const { maxLength, minLength } = Validators;

/**
 * Limits a typed name through the validator and a proposed one through the cut in
 * `setDefaultCardNickName`, so a proposal can't fail the form's own check.
 */
const maxLabelLength = 30;

type BillingInformation = BillingDetailsDto | null | undefined;

/** A card that isn't on file yet. */
export function isNewCard(card: Partial<PaymentCardDto> | null | undefined): boolean {
  // A card without an id counts as new too, as does no card at all.
  return isEmptyGuid(card?.id);
}

/** The form behind every screen that enters or changes a card. */
export class CardFormModel {
  /**
   * The card as last loaded, not as edited. It supplies the details for the `creditCard` source,
   * and its token decides whether an expiration date is required.
   */
  card: Partial<PaymentCardDto> | null | undefined;
  isCardNew = true;

  readonly controls;
  readonly formGroup;

  constructor(
    card: Partial<PaymentCardDto> | null | undefined,
    public patientBillingInformation: BillingInformation,
    public guarantorBillingInformation: BillingInformation,
    readonly showCardEntry: boolean,
    canEditSavedCard = false,
  ) {
    this.controls = {
      id: nullableControl<string>(),
      patientRid: nullableControl<number>(),
      // Null until the card gets a name; an empty text means that the patient has deleted the name.
      label: nullableControl<string>(...(showCardEntry ? [requiredValidator, maxLength(maxLabelLength)] : [])),
      token: textControl('', requiredValidator),
      expirationDate: textControl('', CardNotExpiredValidator.create(), minLength(4), maxLength(4)),
      last4Digits: textControl(''),
      includeInPortal: new FormControl(false, { nonNullable: true }),
      selectedForAutoCopayPlan: new FormControl(false, { nonNullable: true }),
      billingDetails: {
        /** Chooses whose details fill the fields below. `formGroup` leaves it out. */
        source: new FormControl<BillingInformationSource>(BillingInformationSource.patient, { nonNullable: true }),
        preferredName: nullableControl<string>(maxLength(20)),
        firstName: nullableControl<string>(maxLength(20), requiredValidator),
        lastName: nullableControl<string>(maxLength(30), requiredValidator),
        address: nullableControl<string>(maxLength(80), requiredValidator, AddressValidator.create()),
        address2: nullableControl<string>(maxLength(80), AddressValidator.create()),
        city: nullableControl<string>(maxLength(25), CityValidator.create()),
        state: nullableControl<string>(maxLength(2)),
        zipCode: nullableControl<string>(ZipCodeValidator.create(), requiredValidator),
        email: nullableControl<string>(EmailValidator.create(), maxLength(320)),
      },
    };
    // `source` is taken out so that it doesn't end up in the model. It therefore has to be enabled
    // and disabled apart from the group.
    const { source, ...billingDetails } = this.controls.billingDetails;
    // The group holds the same control objects as `controls`, so a value patched through one shows
    // in the other. The condition reads `this.card` at each validation and so follows a card
    // loaded later.
    this.formGroup = new FormGroup(
      { ...this.controls, billingDetails: new FormGroup(billingDetails) },
      RequiredWhenValidator.requiredWhen(
        () => Boolean(this.card?.token),
        this.controls.expirationDate,
        'Expiration date is required',
      ),
    );
    // Forced, because an undefined card would equal the still unset `this.card` and be skipped.
    // The subscription follows, so loading the first card doesn't fill the billing fields yet; the
    // call at the end does that once.
    this.updateCard(card, true, canEditSavedCard);
    source.valueChanges.subscribe(() => {
      this.applySource();
    });
    this.applySource();
  }

  get firstName(): string | null {
    return this.controls.billingDetails.firstName.value;
  }

  get lastName(): string | null {
    return this.controls.billingDetails.lastName.value;
  }

  get isCardNameUninitialized(): boolean {
    const { value } = this.controls.label;
    return value === null || value === 'New Card';
  }

  /**
   * Angular doesn't count a disabled group as valid, so a locked card on file gives false here,
   * however complete it is.
   */
  isValid(): boolean {
    return this.formGroup.valid;
  }

  /** @uncalled */
  isDirty(): boolean {
    return this.formGroup.dirty || this.controls.billingDetails.source.dirty;
  }

  /** @uncalled */
  getErrors(): ValidationErrors {
    return { ...this.formGroup.errors };
  }

  /** The card as entered; complete only if the form is valid. */
  getModel(): PaymentCardDto {
    // The raw value includes disabled controls, which a locked card needs. It is a fresh object,
    // so trimming the name in it leaves the field alone. A preferred name of blanks becomes an
    // empty text and a missing one stays null. An empty `id` or `patientRid` is left out
    // altogether.
    const { id, patientRid, ...card } = this.formGroup.getRawValue();
    const { preferredName } = card.billingDetails;
    card.billingDetails.preferredName = preferredName?.trim() ?? null;
    return { ...card, label: card.label ?? '', ...(id && { id }), ...(patientRid && { patientRid }) };
  }

  setCardDetails({ token, last4Digits, expirationDate }: CardTokenResult): void {
    // Must run before the patch, because a proposed name is recognized by the old digits. "Doe -
    // 1881" is cleared while the digits are still 1881; once 1111 is in place, the last line
    // proposes a name ending in " - 1111".
    if (this.hasProposedName()) this.controls.label.setValue(null);
    this.formGroup.patchValue({ token, last4Digits: last4Digits ?? '', expirationDate });
    this.controls.token.markAsDirty(); // the patient has entered it, in the processor's form
    this.setDefaultCardNickName();
  }

  setDefaultCardNickName(): void {
    if (!this.isCardNameUninitialized) return;
    // For the digits 1881 the ending has 7 characters, which leaves 23 of 30 for the last name.
    // Cutting the name and not the ending keeps the digits, by which `hasProposedName` finds it
    // again. `trimEnd` avoids a double blank where the cut falls after a word.
    const ending = ` - ${this.controls.last4Digits.value}`;
    const name = (this.lastName ?? '').slice(0, maxLabelLength - ending.length).trimEnd();
    this.controls.label.setValue(name + ending);
  }

  /** Takes an address that was loaded after the form had opened. */
  updateBillingDetails(details: BillingInformation, source: BillingInformationSource): void {
    // Details are kept even if their source isn't chosen at the moment, and show once it is. For
    // the other two sources nothing is stored.
    if (source === BillingInformationSource.patient) this.patientBillingInformation = details;
    if (source === BillingInformationSource.guarantor) this.guarantorBillingInformation = details;
    this.applySource();
  }

  updateCard(card: Partial<PaymentCardDto> | null | undefined, force = false, canEditSavedCard = false): void {
    // Loading the same object again would discard what the patient has entered, so only `force`
    // does it.
    if (!force && card === this.card) return;
    this.card = card;
    this.isCardNew = isNewCard(card);
    this.setEnabled(this.isCardNew || canEditSavedCard);
    // Comes after `this.card` is set: once the constructor has subscribed, this triggers
    // `applySource`, which reads the billing details of that card. The patch below therefore
    // leaves them out.
    this.controls.billingDetails.source.setValue(
      this.isCardNew ? BillingInformationSource.patient : BillingInformationSource.creditCard,
    );
    this.formGroup.patchValue({
      id: card?.id ?? null,
      patientRid: card?.patientRid ?? null,
      label: card?.label ?? null,
      token: card?.token ?? '',
      expirationDate: card?.expirationDate ?? '',
      last4Digits: card?.last4Digits ?? '',
      includeInPortal: card?.includeInPortal ?? false,
      selectedForAutoCopayPlan: card?.selectedForAutoCopayPlan ?? false,
    });
  }

  /** Makes a card on file editable, or undoes the changes and locks it. @uncalled */
  toggleSavedCardEdits(canEdit: boolean): void {
    if (this.isCardNew) return;
    if (canEdit) this.setEnabled(true);
    else this.updateCard(this.card, true);
  }

  /** Whether `setDefaultCardNickName` gave the name, perhaps in an earlier form: it ends with the card's digits. */
  private hasProposedName(): boolean {
    const { label, last4Digits } = this.controls;
    // `pristine` tells a proposal from a typed name that happens to end with the same digits.
    return label.pristine && !!label.value?.endsWith(` - ${last4Digits.value}`);
  }

  private setEnabled(isEnabled: boolean): void {
    for (const part of [this.formGroup, this.controls.billingDetails.source]) {
      if (isEnabled) part.enable();
      else part.disable();
    }
  }

  private applySource(): void {
    // A source without details gives undefined here, and each field then falls back to null. That
    // clears what the previous source had filled in.
    const details = {
      [BillingInformationSource.patient]: this.patientBillingInformation,
      [BillingInformationSource.guarantor]: this.guarantorBillingInformation,
      [BillingInformationSource.new]: emptyBillingDetails,
      [BillingInformationSource.creditCard]: this.card?.billingDetails,
    }[this.controls.billingDetails.source.value];
    this.formGroup.controls.billingDetails.patchValue({
      preferredName: details?.preferredName ?? null,
      firstName: details?.firstName ?? null,
      lastName: details?.lastName ?? null,
      address: toTakenText(details?.address, addressPattern),
      address2: toTakenText(details?.address2, addressPattern),
      city: toTakenText(details?.city, cityPattern),
      state: details?.state ?? null,
      zipCode: toShownZipCode(details?.zipCode),
      email: details?.email ?? null,
    });
  }
}

/** In signs that the field takes: practices also write "Cañon City", "St. Mary’s", "12–14 Elm St" and "12½ Elm St". */
function toTakenText(text: string | null | undefined, taken: RegExp): string | null {
  // The order matters. The blank has to go in before NFKD splits "½" into 1, a fraction slash and
  // 2, or "12½" would read "121/2". NFKD also parts "ñ" into "n" and a mark, which the next step
  // removes. The letter "đ" has no such parts and is replaced by hand.
  const plain = text
    ?.replace(/\d(?=\p{No})/gu, '$& ') // "12½" becomes "12 1/2"
    .normalize('NFKD')
    .replace(/\p{M}/gu, '')
    .replaceAll('đ', 'd')
    .replaceAll('Đ', 'D')
    .replaceAll('\u2044', '/') // the slash of a fraction
    .replace(/[‘’]/g, "'")
    .replace(/[‐-―]/g, '-');
  // `taken` is tried on one sign at a time, so it must match single signs and carry no `g` flag,
  // which would make `test` remember its position. In "Elm & Oak" the "&" becomes a blank, and the
  // three blanks shrink to one.
  return plain?.replace(/./gu, (sign) => (taken.test(sign) ? sign : ' ')).replace(/\s+/g, ' ') ?? null;
}

/** As the field's mask shows it: practices also write "K1A0B1" and "97301-1234". */
function toShownZipCode(zipCode: string | null | undefined): string | null {
  // Separators go first, so the mask alone sets them: "k1a-0b1" becomes "k1a0b1" and then "k1a
  // 0b1", and "97301-1234" ends as "97301". An empty text stays empty, and a missing code becomes
  // null.
  return (zipCode && maskitoTransform(zipCode.replace(/[^a-z\d]/gi, ''), zipMask)) ?? null;
}

/**
 * Starts as null, which lets the form tell a field without a value from one that was emptied.
 */
function nullableControl<T>(...validators: ValidatorFn[]): FormControl<T | null> {
  return new FormControl<T | null>(null, validators);
}
