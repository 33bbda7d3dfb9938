import { signal } from '@angular/core';
import { FormControl, FormGroup, type ValidatorFn, Validators } from '@angular/forms';
import { type InsuranceCompany, type InsuranceInformation, typedInsuranceFields } from '../../../api/portal/insurance';
import { isEmptyObject, isEmptyOrBlank } from '../../../base/helpers/emptiness';
import { requiredValidator } from '../../../shared/forms/control-validators';
import { RequiredOptionWhenValidator } from '../../../shared/forms/required-option-when-validator';
import { RowListFormModel } from '../../../shared/forms/row-list-form-model';
import { validationPatterns } from '../../../shared/forms/validation-patterns';
import type { CardSide, InsurancePhotoInfo } from '../insurance-photo-info';
import { InsuranceCompanyService } from './insurance-company-service';

const { maxLength, minLength, pattern } = Validators;

type Fields = Required<Omit<InsuranceInformation, 'updatedLocation'>>;
export type InsuranceRow = { [Name in keyof Fields]: FormControl<Fields[Name] | null> };

/** What `hasInsuranceUpdatePhotoOnly` compares besides the photos. */
const insuranceFieldsForPhotoUpdateCheck = typedInsuranceFields;

/** The patient's insurances, up to three, while they are edited. There is always a first one, perhaps blank. */
export class InsurancesFormModel extends RowListFormModel<InsuranceInformation, InsuranceRow> {
  readonly formGroup = new FormGroup({ insurances: this.array });
  readonly requiredInsuranceInformation = signal(false);
  /** For each insurance: whether to ask about missing photos. `InsuranceChecks` clears it after asking. */
  readonly shouldCheckForMissingPhotos = [false, false, false];
  private readonly insuranceCompanies = signal<readonly InsuranceCompany[] | undefined>(undefined);
  private subscriberRelationRequired = false;
  /** The record that each row was filled from. */
  private readonly originals = new WeakMap<FormGroup<InsuranceRow>, InsuranceInformation>();

  constructor(insurances?: readonly InsuranceInformation[] | null) {
    super();
    this.update(insurances);
  }

  /** An insurance with photos isn't empty, even without a name. */
  static isInsuranceEmpty(insurance: InsuranceInformation): boolean {
    const { insuranceOrder, insuranceType, insuranceState, ...rest } = insurance;
    return Object.values(rest).every(isEmptyOrBlank);
  }

  override update(insurances: readonly InsuranceInformation[] | null | undefined): void {
    const records = insurances?.length ? insurances : [{}];
    const kept = Math.min(this.array.length, records.length);
    super.update(records);
    this.shouldCheckForMissingPhotos.fill(false, 0, kept);
    this.array.controls.forEach((row, index) => this.originals.set(row, records[index] ?? {}));
  }

  override add(insurance: InsuranceInformation): void {
    super.add(insurance);
    this.shouldCheckForMissingPhotos[this.array.length - 1] = isEmptyObject(insurance);
  }

  override remove(index: number): void {
    if (index >= this.array.length) return;
    super.remove(index);
    this.shouldCheckForMissingPhotos.splice(index, 1);
    this.shouldCheckForMissingPhotos.push(false);
  }

  /** The filled insurances, numbered from 1. If none is filled, only the first one, as it is. */
  getModel(): InsuranceInformation[] {
    return this.getRowsToSave().map((row, index) => {
      const { insuranceState, ...insurance } = this.getInsurance(row);
      return { ...insurance, ...(insuranceState && { insuranceState }), insuranceOrder: index + 1 };
    });
  }

  /** For each insurance that has to be asked about, the first side of its card without a photo. */
  getListMissingPhotoDetails(): InsurancePhotoInfo[] {
    return this.getRowsToSave().flatMap((row) => {
      const order = this.array.controls.indexOf(row);
      const { frontPhotoId, backPhotoId } = row.value;
      if (!this.shouldCheckForMissingPhotos[order] || (frontPhotoId && backPhotoId)) return [];
      return this.getPhotoInfo(order, frontPhotoId ? 'Back' : 'Front');
    });
  }

  getPhotoInfo(order: number, side: CardSide): InsurancePhotoInfo {
    const { frontPhotoId, backPhotoId, insuranceName } = this.array.at(order).controls;
    const isFront = side === 'Front';
    const [control, otherControl] = isFront ? [frontPhotoId, backPhotoId] : [backPhotoId, frontPhotoId];
    return {
      order,
      side,
      control,
      otherSide: isFront ? 'Back' : 'Front',
      otherControl,
      otherSideUploaded: Boolean(otherControl.value),
      insuranceName: insuranceName.value,
      insurancesForm: this,
    };
  }

  /** Whether an insurance differs from its record only by a new photo in place of an old one. */
  hasInsuranceUpdatePhotoOnly(): boolean {
    return this.array.controls.some((row) => {
      const before = this.originals.get(row) ?? {};
      const now = row.getRawValue();
      const isReplaced = (['frontPhotoId', 'backPhotoId'] as const).some(
        (side) => before[side] && now[side] && before[side] !== now[side],
      );
      return (
        isReplaced && insuranceFieldsForPhotoUpdateCheck.every((name) => (before[name] ?? '') === (now[name] ?? ''))
      );
    });
  }

  setInsuranceCompanies(companies: readonly InsuranceCompany[]): void {
    this.insuranceCompanies.set(companies);
    this.updateRequiredFieldOfInsurances();
  }

  setRequiredInsuranceInformation(isRequired: boolean): void {
    if (isRequired === this.requiredInsuranceInformation()) return;
    this.requiredInsuranceInformation.set(isRequired);
    this.updateRequiredFieldOfInsurances();
  }

  /** A guarantor must say how the patient is related to them. */
  setSubscriberRelationRequirement(isRequired: boolean): void {
    if (isRequired === this.subscriberRelationRequired) return;
    this.subscriberRelationRequired = isRequired;
    this.updateRequiredFieldOfInsurances();
  }

  /** True if the practice doesn't know the company: the patient can enter its address. */
  shouldShowAddressFields(name: string | null): boolean {
    return !isEmptyOrBlank(name) && this.insuranceCompanies() !== undefined && !this.isOnList(name);
  }

  /** Also false until the list of companies is loaded. */
  isOnList(name: string | null): boolean {
    return !!InsuranceCompanyService.getInsuranceByName(this.insuranceCompanies(), name);
  }

  isDeclinedInsurance(name: string | null): boolean {
    return name?.replace(/\s/g, '').toLowerCase() === 'selfpay';
  }

  /** Keeps what was typed in fields that the record lacks. */
  protected override getUpdate(record: InsuranceInformation, isFirst: boolean): object {
    const { subscriberUid = null, frontPhotoId = null, backPhotoId = null } = record;
    // A record without a state means a blank one, since `getModel` leaves blank states out.
    const state = record.insuranceName ? { insuranceState: null } : {};
    const named = { ...state, ...record, subscriberUid, frontPhotoId, backPhotoId };
    const values = super.getUpdate(named, isFirst);
    return Object.fromEntries(Object.entries(values).filter(([name]) => name in named));
  }

  protected override buildRow(insurance: InsuranceInformation): FormGroup<InsuranceRow> {
    const { fiveDigitsPattern, fourDigitsRunPattern } = validationPatterns;
    const carried = <T>(value: T | null | undefined) => new FormControl(value ?? null);
    const text = (value: string | null | undefined, ...rules: ValidatorFn[]) => new FormControl(value ?? '', rules);
    const requiredName: ValidatorFn = (name) => (this.requiredInsuranceInformation() ? requiredValidator(name) : null);

    const controls: InsuranceRow = {
      insuranceName: new FormControl(insurance.insuranceName ?? null, [requiredName, maxLength(40)]),
      insuranceAddress1: text(insurance.insuranceAddress1, maxLength(200)),
      insuranceAddress2: text(insurance.insuranceAddress2, maxLength(200)),
      insuranceCity: text(insurance.insuranceCity, maxLength(25)),
      insuranceState: new FormControl(insurance.insuranceState || null, [minLength(2), maxLength(2)]),
      insuranceZip: text(insurance.insuranceZip, pattern(fiveDigitsPattern)),
      insuranceZip4: text(insurance.insuranceZip4, pattern(fourDigitsRunPattern)),
      insuranceGroupNumber: new FormControl(insurance.insuranceGroupNumber ?? null, maxLength(20)),
      insuranceMemberId: text(insurance.insuranceMemberId, maxLength(20)),
      insuranceType: carried(insurance.insuranceType),
      insuranceOrder: new FormControl(insurance.insuranceOrder ?? 1),
      showAddressFields: new FormControl(false),
      hasDeclinedInsurance: new FormControl(false),
      frontPhotoId: carried(insurance.frontPhotoId),
      backPhotoId: carried(insurance.backPhotoId),
      acceptAssignment: new FormControl(insurance.acceptAssignment ?? true),
      autoBill: new FormControl(insurance.autoBill ?? true),
      medicareAsNonPrimaryPayerType: carried(insurance.medicareAsNonPrimaryPayerType),
      subscriberRelation: carried(insurance.subscriberRelation),
      subscriberUid: carried(insurance.subscriberUid),
      type: carried(insurance.type),
      usesCrossover: carried(insurance.usesCrossover),
    };
    const needsRelation = RequiredOptionWhenValidator.requiredWhen(
      () => this.subscriberRelationRequired,
      controls.subscriberRelation,
      'Relationship to Patient is required',
    );
    const row = new FormGroup(controls, needsRelation);
    this.followName(row);
    row.valueChanges.subscribe(() => {
      this.followName(row);
      const index = this.array.controls.indexOf(row);
      if (index >= 0) this.shouldCheckForMissingPhotos[index] = !controls.hasDeclinedInsurance.value;
    });
    return row;
  }

  /**
   * Adapts a row to the company's name: without one, only photos can be added. Invalid fields that aren't shown are
   * disabled, since the patient can't correct them. Emits no events, which would count as an edit.
   */
  private followName(row: FormGroup<InsuranceRow>): void {
    const quietly = { emitEvent: false };
    const { insuranceName, frontPhotoId, backPhotoId, showAddressFields, hasDeclinedInsurance, ...rest } = row.controls;
    const name = insuranceName.value;
    showAddressFields.setValue(this.shouldShowAddressFields(name), quietly);
    hasDeclinedInsurance.setValue(this.isDeclinedInsurance(name), quietly);

    for (const control of [showAddressFields, hasDeclinedInsurance, ...Object.values(rest)])
      control[isEmptyOrBlank(name) ? 'disable' : 'enable']({ ...quietly, onlySelf: true });
    row.updateValueAndValidity(quietly);

    const { insuranceAddress1, insuranceAddress2, insuranceCity, insuranceState, insuranceZip, insuranceZip4 } = rest;
    const address = [insuranceAddress1, insuranceAddress2, insuranceCity, insuranceState, insuranceZip, insuranceZip4];
    const hidden = hasDeclinedInsurance.value ? Object.values(rest) : showAddressFields.value ? [] : address;
    for (const control of hidden) if (control.invalid) control.disable(quietly);
  }

  /**
   * What a row holds, with what the record says of the same company in hidden fields. Where the record has lost the
   * company's name, these are all but the photos.
   */
  private getInsurance(row: FormGroup<InsuranceRow>): InsuranceInformation {
    const before = this.originals.get(row) ?? {};
    const now = row.getRawValue();
    const isSameCompany = (now.insuranceName || null) === (before.insuranceName || null);
    const known = [before.insuranceName, before.insuranceMemberId, before.insuranceGroupNumber];
    if (!isSameCompany || known.every(isEmptyOrBlank)) return row.value;
    const names = Object.keys(now) as (keyof InsuranceRow)[];
    const unchanged = names.filter((name) => now[name] === before[name]).map((name) => [name, now[name]]);
    return { ...(Object.fromEntries(unchanged) as InsuranceInformation), ...row.value };
  }

  /** Tells only the whole form's listeners, which enable "Next" and "Save": an event of a row would count as an edit. */
  private updateRequiredFieldOfInsurances(): void {
    for (const row of this.array.controls) {
      row.controls.insuranceName.updateValueAndValidity({ emitEvent: false });
      this.followName(row);
    }
    this.formGroup.updateValueAndValidity();
  }

  private getRowsToSave(): FormGroup<InsuranceRow>[] {
    const filled = this.array.controls.filter((row) => !InsurancesFormModel.isInsuranceEmpty(this.getInsurance(row)));
    return filled.length > 0 ? filled : this.array.controls.slice(0, 1);
  }
}
