/*
 * Keeps the phone rows of a form in step with `PatientTelecom` entries and reads them back. The
 * constructor and every later `update` take the same path: remember the numbers on record, then
 * hand the entries to the base class, for which `buildRow` makes the controls. `getModel` goes the
 * other way and drops rows without a number.
 */
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { PhoneTypeEnum } from '../../api/portal/demographics-enums';
import type { PatientTelecom } from '../../api/portal/patient-demographics';
import { isEmptyOrBlank } from '../../base/helpers/emptiness';
import { predicateValidator, requiredValidator, unlessOnRecord } from '../forms/control-validators';
import { withoutCountryCode } from '../forms/country-code';
import { isNotChosen, RequiredOptionWhenValidator } from '../forms/required-option-when-validator';
import { RowListFormModel } from '../forms/row-list-form-model';
import { textControl } from '../forms/text-control';
import { validationPatterns } from '../forms/validation-patterns';

interface PhoneRow {
  phone: FormControl<string>;
  phoneExtension: FormControl<string>;
  phoneType: FormControl<PhoneTypeEnum>;
}

/** The patient's phone numbers. There is always at least one, and the first must be filled in. */
export class PhoneNumbersFormModel extends RowListFormModel<PatientTelecom, PhoneRow> {
  readonly formGroup = new FormGroup({ telecoms: this.array });
  /** Accepted as they are, since some are from abroad. */
  private numbersOnRecord: readonly string[] = [];

  constructor(telecoms?: readonly PatientTelecom[] | null) {
    super();
    this.update(telecoms);
  }

  /** `record` is what the practice has, in case the form shows newer answers. */
  override update(telecoms: readonly PatientTelecom[] | null | undefined, record = telecoms): void {
    // Must come before `super.update`: new controls validate as soon as they are built, and the
    // pattern check looks in this list. Both sides lose the country code, so they compare as equal
    // texts.
    this.numbersOnRecord = (record ?? []).map(({ phone }) => withoutCountryCode(phone));
    // Null, undefined and an empty list all give one blank row.
    super.update(telecoms?.length ? telecoms : [{}]);
  }

  /**
   * An extension or type without a number is lost here. Validity isn't checked.
   */
  getModel(): PatientTelecom[] {
    return this.array.value.filter(({ phone }) => phone);
  }

  protected override buildRow(telecom: PatientTelecom, isFirst: boolean): FormGroup<PhoneRow> {
    // The list is read at each check, not copied, so a later `update` counts for this validator
    // too.
    const phonePattern = unlessOnRecord(
      (number) => this.numbersOnRecord.includes(number),
      Validators.pattern(validationPatterns.usPhonePattern),
    );
    const phone = textControl(withoutCountryCode(telecom.phone), phonePattern, ...(isFirst ? [requiredValidator] : []));
    const phoneExtension = textControl(
      telecom.phoneExtension,
      Validators.pattern(validationPatterns.digitsOnlyPattern),
    );
    // A missing type becomes `None`, which `isNotChosen` can refuse. The first row needs a type
    // even while its number is blank.
    const phoneType = new FormControl(telecom.phoneType ?? PhoneTypeEnum.None, {
      nonNullable: true,
      validators: isFirst ? predicateValidator(isNotChosen, 'This field is required', 'required') : null,
    });
    // Sits on the group because a change in either control checks the group again: typing a number
    // into a second row makes its type required at once.
    const needsType = RequiredOptionWhenValidator.requiredWhen(() => !isEmptyOrBlank(phone.value), phoneType);
    return new FormGroup({ phone, phoneExtension, phoneType }, needsType);
  }
}
